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

// Holds all live timers, ticks them once a second, and keeps those with a tag in the player's TimerSave.
class TimerManager : public Service, public IUpdate {
    DESCRIBED_CLASS(TimerManager, Service)

public:
    std::shared_ptr<Timer> New(TimeSpan duration, const std::string& tag = {},
                               std::optional<DateTime> start = std::nullopt);
    std::shared_ptr<Timer> TryGet(const std::string& tag) const;  // the oldest one with that tag
    // Removes it without raising its events.
    void RemoveTimer(Timer& timer);
    bool RemoveTimer(const std::string& tag);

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
    void AddSaved();  // adds saved timers that are still running and not live yet
    std::shared_ptr<Timer> Add(const std::string& tag, DateTime endTime, TimeSpan timeLeft,
                               TimeSpan duration);
    void Store(const Timer& timer);

    Inject<NakamaManager> _nakamaManager;
    int _ids = 0;
    double _lastTime = 0;  // of the last tick, in real time since start-up
    std::vector<std::shared_ptr<Timer>> _timers;
};

}  // namespace ombrik
