#pragma once

#include "run/rules/IMode.h"

namespace ombrik {

// The campaign's small modules.

class DefaultCoinModeModule : public ICoinModeModule {
public:
    explicit DefaultCoinModeModule(const IMode& mode) : _mode(mode) {}
    int GetStartingCoins() const override;

private:
    const IMode& _mode;
};

class DefaultRewardModeModule : public IRewardModeModule {
public:
    explicit DefaultRewardModeModule(const IMode& mode) : _mode(mode) {}
    void GivePendingRewards(float fightPercent) override;
    float GetRewardProgress() const override { return 0.5f; }
    bool IsCollectX2Activated() const override { return true; }
    bool IsMultipleRewardRvDailyActivated() const override { return false; }

private:
    const IMode& _mode;
};

class DefaultAnalyticsModeModule : public IAnalyticsModeModule {
public:
    std::string AnalyticsTrackingID() const override { return "normal"; }
    void SendEndGameNotification(bool isWin) override { Notify(isWin, false); }

protected:
    static void Notify(bool isWin, bool isBossLevel);
};

class GearDiscountModeModule : public IGearDiscountModeModule {
public:
    int ComputeExtraDiscountChance() const override { return 0; }
};

// Explains to developers how the difficulty of the fight was computed.
class CheatWaveInfoModeModule : public ICheatWaveInfoModeModule {
public:
    std::string GenerateGameplayInfo() const override;
};

}  // namespace ombrik
