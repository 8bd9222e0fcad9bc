#pragma once

#include <memory>
#include <string>

#include "common/names/BlessingType.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "platform/content/Asset.h"

namespace ombrik {

class BlessingData;
class NotificationService;
class Sprite;
class Timer;
struct ProductReceivedInfo;

// How a blessing is shown.
class BlessingDefinition : public Asset {
    DESCRIBED_CLASS(BlessingDefinition, Asset)

public:
    std::string GetLocalizedName() const;

    std::string Id;
    Ref<Sprite> Icon;

private:
    std::string _nameLocKey, _heroBuildingNameLocKey;  // the second one where the player has a tower
};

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
    static constexpr BlessingType Types[] = {BlessingType::Speed, BlessingType::Currency,
                                             BlessingType::Health};

    static std::string GetAnalyticsName(BlessingType type);    // "speed"
    static std::string GetInGamePlacement(BlessingType type);  // of its video in a run
    static bool ForceDeactivateBlessings();                    // for developers
    static void SetForceDeactivateBlessings(bool isOn);

    const Ref<BlessingsSettings>& Settings() const { return _settings; }
    Ref<BlessingDefinition> GetBlessingDefinition(BlessingType type) const;
    BlessingData& GetBlessingData(BlessingType type) const;  // of the account that is loaded
    bool BlessingsEnabled() const;
    float GetBlessingIncreasePercentage(const BlessingData& data) const;
    // What a blessing makes of an amount, exactly: 13 of 10 with 30 %, and the amount itself while it doesn't run.
    double Increase(BlessingType type, double amount) const;
    float GetBlessingIncreaseMultiplier(BlessingType type) const {
        return static_cast<float>(Increase(type, 1));
    }
    bool IsBlessingClaimable(BlessingType type) const;
    bool IsMaxed(const BlessingData& data) const;
    bool HasActiveBlessings() const;
    std::shared_ptr<Timer> GetShortestActiveTimer() const;  // null when none of the running ones ends
    std::string GetActiveBlessingsAnalyticsString() const;  // "speed,health"

    void ActivateBlessing(BlessingData& data);  // starts it anew if it runs already
    void ActivateSpeedBlessing() { ActivateBlessing(GetBlessingData(BlessingType::Speed)); }
    void ActivateCoinBlessing() { ActivateBlessing(GetBlessingData(BlessingType::Currency)); }
    void ActivateHPBlessing() { ActivateBlessing(GetBlessingData(BlessingType::Health)); }
    void ActivateAllBlessings();  // those that aren't running
    void ResetBlessings();

    bool IsUnlimitedBlessingsEnabled() const;
    void OnBlessingsIAPBought();
    void UnBuyIAP();

    // Runs again when the player's records have been replaced, because their timers are replaced too.
    Task<> InitializeAsync() override;
    Task<> ShutdownAsync() override;

private:
    void FindTimers();
    void IncreaseBlessingSubLevel(BlessingData& data);
    void RefreshIAPAvailability();
    void PurchaseConcluded(ProductReceivedInfo product, bool succeeded);
    void CheckAllTimers();
    void BlessingTimerEnded(Timer& timer);
    void OnBlessingEnded(BlessingData& data);

    Inject<NotificationService> _notificationService;
    Ref<BlessingsSettings> _settings;
};

Ref<BlessingsService> GetBlessingsService();

}  // namespace ombrik
