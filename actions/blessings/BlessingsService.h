#pragma once

#include "common/names/BlessingType.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "platform/content/Asset.h"

namespace ombrik {

class BlessingData;
class NotificationService;
class Timer;

class BlessingsSettings : public Asset {
    DESCRIBED_CLASS(BlessingsSettings, Asset)

public:
    int LevelToUnlock = 1;
    int SubLevelsPerLevel = 5, MaxBoostLevels = 10;
    float StartingBoostPercentage = 50, BoostPercentagePerLevel = 5;
    float BoostDurationMinutes = 20;
};

// Three boosts that run for some minutes, each stronger the more often it was started. Who has bought the
// unlimited ones has them always.
class BlessingsService : public Service, public IShutdown {
    DESCRIBED_CLASS(BlessingsService, Service)

public:
    static constexpr const char* UnlimitedProduct = "com.ombrik.unlimitedblessings";

    bool BlessingsEnabled() const;
    float GetBlessingIncreasePercentage(const BlessingData& data) const;
    float GetBlessingIncreaseMultiplier(BlessingType type) const;  // 1 while it doesn't run
    void ActivateBlessing(BlessingData& data);                     // also one that runs: it begins anew

    // Again when the records have been exchanged, with the timers that belong to them.
    Task<> InitializeAsync() override;
    Task<> ShutdownAsync() override;

private:
    bool IsMaxed(const BlessingData& data) const;
    void IncreaseBlessingSubLevel(BlessingData& data);
    void RefreshIAPAvailability();
    void CheckAllTimers();
    void BlessingTimerEnded(Timer& timer);
    void OnBlessingEnded(BlessingData& data);

    Inject<NotificationService> _notificationService;
    Ref<BlessingsSettings> _settings;
};

}  // namespace ombrik
