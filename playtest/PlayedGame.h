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

// A limit for waiting until the game has started. Call Check in each round of the wait: it raises an Error after two
// minutes, of which those don't count in which a busy machine let the game stand still.
class StartPatience {
public:
    void Check() const;

private:
    using Watch = std::chrono::steady_clock;
    mutable Watch::time_point _lastRound = Watch::now();
    mutable Watch::duration _waited{};
};

// The whole game without a display, started in `Boot` as for players, and played by a Hand. The same account, seed and
// touches give the same run. A process can only have one.
class PlayedGame {
public:
    struct Settings {
        int Width = 720, Height = 1280;  // of the screen
        std::function<DateTime()> Now;   // of the device; if empty, its clock stands still
        bool HasLessons = true;          // whether new players get their lessons
        // Whether the disk and the server take their time, as on a device: for games that are killed meanwhile.
        bool HasRaces = false;
        // Empty: that of the device; "longest": each text in the language in which it is longest.
        std::string Language;
        double EnemyPower = 1;      // multiplies the power of all enemies
        std::string Sdk;            // replaces settings of ads and purchases, see LocalSdkSettings
        std::string RemoteItems;    // replaces remote values of the local SDK
        std::string ExpectedError;  // see Witness
        // If empty, looks don't move either, which is much faster.
        std::optional<ombrik::Photographer> Photographer;
        std::optional<SoundRecorder> Recorder;  // if set, looks move
    };
    // Starts the game. Raises an Error if it doesn't start.
    PlayedGame(const std::filesystem::path& dataFolder, int seed, Settings settings);
    // Runs `play`. If it raises an Error, a picture of the screen is saved, provided that pictures are taken.
    void Play(const std::function<void()>& play) const;
    // Puts the phone aside: the game is paused, and then gets a single frame for all that time.
    void Sleep(double seconds);

    ombrik::Hand Hand;
    ombrik::Witness Witness;
    std::optional<ombrik::Photographer> Photographer;
    std::optional<SoundRecorder> Recorder;
    std::function<void()> AfterFrame;  // may be empty

private:
    void WaitFor(const std::string& scene, int firstFrame);
    void Step();

    const bool _hasRaces;
};

}  // namespace ombrik
