#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>

#include "platform/data/DateTime.h"
#include "playtest/SoundRecorder.h"
#include "playtest/Witness.h"
#include "playtest/players/Hand.h"
#include "playtest/walks/Photographer.h"

namespace ombrik {

// For whoever waits for the game to start: raises an Error when that takes longer than on the busiest machine.
class StartPatience {
public:
    void Check() const;

private:
    const std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

// The game as its players have it, without a display: it begins in `Boot`, and somebody's hand plays it. The same account, the
// same seed and the same touches give the same run. One for each process.
class PlayedGame {
public:
    struct Settings {
        int Width = 720, Height = 1280;  // of the screen
        std::function<DateTime()> Now;   // the device's clock; none: it stands still
        bool HasLessons = true;          // that new players get
        std::string
            Language;  // empty for that of the device; "longest" for each text in the one in which it is longest
        double EnemyPower = 1;                             // multiplies that of the campaign's levels
        std::string Sdk;                                   // laid over the settings of ads and purchases
        std::string RemoteItems;                           // laid over those of the local SDK
        std::optional<ombrik::Photographer> Photographer;  // none: nothing is drawn, which is much faster
        std::optional<SoundRecorder> Recorder;             // with one everything is drawn
    };
    // Raises an Error when the game doesn't start.
    PlayedGame(const std::filesystem::path& dataFolder, int seed, Settings settings);
    // Lets somebody play. An Error that ends it leaves a picture, if there are any.
    void Play(const std::function<void()>& play) const;

    ombrik::Hand Hand;
    ombrik::Witness Witness;
    std::optional<ombrik::Photographer> Photographer;
    std::optional<SoundRecorder> Recorder;
    std::function<void()> AfterFrame;  // may be empty

private:
    void WaitFor(const std::string& scene, int firstFrame);
    void Step();
};

}  // namespace ombrik
