#pragma once

#include "modes/modules/CampaignModules.h"
#include "modes/modules/FightModules.h"

namespace ombrik {

class BossGameplayImplementationSettings;
class BossMode;
struct BossLevel;

// The modules that boss missions use instead of the campaign's.

// How strong the enemies are, and how much the boss himself bears, is written with each level.
class BossFightModeModule : public DefaultFightModeModule {
public:
    explicit BossFightModeModule(const BossMode& mode);
    std::vector<std::shared_ptr<FightDetail>> GetAllFights() override;
    GearPowerRange CalculateWavesPower(const IMode& mode,
                                       const std::vector<std::shared_ptr<FightDetail>>& fights) override;

protected:
    std::vector<int> GetStructureWaves() const override;

private:
    const BossLevel& LevelOfTier() const;

    const BossMode& _bossMode;
};

class BossCoinModeModule : public ICoinModeModule {
public:
    explicit BossCoinModeModule(const BossMode& mode) : _mode(mode) {}
    int GetStartingCoins() const override;

private:
    const BossMode& _mode;
};

class BossRewardModeModule : public IRewardModeModule {
public:
    BossRewardModeModule(const BossMode& mode, Ref<BossGameplayImplementationSettings> settings)
        : _bossMode(mode), _settings(std::move(settings)) {}
    std::string GetRewardedAdButtonId() const override { return "Boss"; }
    void GivePendingRewards(float fightPercent) override;  // a victory also leads to the boss's next level
    float GetRewardProgress() const override;
    bool IsCollectX2Activated() const override { return false; }
    bool IsMultipleRewardRvDailyActivated() const override { return true; }

private:
    const BossMode& _bossMode;
    Ref<BossGameplayImplementationSettings> _settings;
};

class BossAnalyticsModeModule : public DefaultAnalyticsModeModule {
public:
    std::string AnalyticsTrackingID() const override { return "boss"; }
    void SendEndGameNotification(bool isWin) override { Notify(isWin, true); }
    Json CollectExtraEventData() const override;
};

class BossGearDiscountModeModule : public IGearDiscountModeModule {
public:
    int ComputeExtraDiscountChance() const override;  // for players who keep losing
};

}  // namespace ombrik
