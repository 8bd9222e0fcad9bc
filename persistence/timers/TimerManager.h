#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"

namespace ombrik {

class TimerSave;

// Holds all live timers, ticks them once a second, and keeps those with a tag in the player's TimerSave. None ends before
// the network has told the time.
class TimerManager : public Service, public IUpdate {
    DESCRIBED_CLASS(TimerManager, Service)

public:
    std::shared_ptr<Timer> New(TimeSpan duration, const std::string& tag = {},
                               std::optional<DateTime> start = std::nullopt);
    std::shared_ptr<Timer> TryGet(const std::string& tag) const;  // the oldest one with that tag
    // Removes it without raising its events.
    void RemoveTimer(Timer& timer);
    bool RemoveTimer(const std::string& tag);

    // Whether a period, such as a day, may end now and take along what the player hasn't reached in it. Not while he has no
    // records, or watches a video for it.
    static bool MayEnd();

    // Replaces the live timers by the saved ones: at the start, and for another account.
    void LoadTimers();

    // For developers.
    void CheatClearAllTimers();
    void CheatProgressTimer(TimeSpan span);

    Task<> InitializeAsync() override;
    void Update(float deltaTime) override;

protected:
    virtual Ref<TimerSave> GetSave() const;  // null while the records are being replaced

private:
    static void LoadOldSaveToCurrentSave(TimerSave& save);
    std::shared_ptr<Timer> Add(const std::string& tag, DateTime endTime, TimeSpan timeLeft,
                               TimeSpan duration);
    void Store(const Timer& timer);

    Inject<NakamaManager> _nakamaManager;
    int _ids = 0;
    double _lastTime = 0;  // of the last tick, in real time since start-up
    std::vector<std::shared_ptr<Timer>> _timers;
};

}  // namespace ombrik
