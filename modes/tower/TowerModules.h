#pragma once

#include "modes/modules/CampaignModules.h"
#include "modes/modules/RunModules.h"
#include "modes/modules/UIInstantiationModeModule.h"
#include "modes/tower/FactionPanel.h"
#include "run/hud/ATimerView.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/WinGameCanvasController.h"

namespace ombrik {

// The modules in which the tower differs from the campaign.

class TowerPlayerHealthModeModule : public IPlayerHealthModeModule {
public:
    int GetPlayerHealth() const override;
};

class TowerCoinModeModule : public ICoinModeModule {
public:
    int GetStartingCoins() const override;
};

class TowerAnalyticsModeModule : public DefaultAnalyticsModeModule {
public:
    std::string AnalyticsTrackingID() const override { return "tower_mode"; }
};

// What the floors of the run gave. A lost run has nothing left of it.
class TowerRewardModeModule : public IRewardModeModule {
public:
    void GivePendingRewards(float fightPercent) override;
    float GetRewardProgress() const override { return 1; }
    bool IsCollectX2Activated() const override { return false; }
    bool IsMultipleRewardRvDailyActivated() const override { return true; }
};

class TowerProgressIndicatorModeModule : public ProgressIndicatorModeModule {
public:
    using ProgressIndicatorModeModule::ProgressIndicatorModeModule;
    std::string GetProgressText() const override;  // "Floor 13/15"
};

// Where the run leads to. A won one has moved the player on.
class TowerEndgameTitleModeModule : public IEndgameTitleModeModule {
public:
    void InitModule() override;
    std::string GetLocalizationKeyOverride() const override { return _isForTop ? "l_tower" : "l_checkpoint"; }

private:
    bool _isForTop = false;
};

class TowerModeReviveModeModule : public IReviveModeModule {
public:
    ReviveOption GetReviveOption() const override;
    int GetPrice() const override;  // 0 without a table
};

// Shows when the next sub-wave comes.
class EndlessWaveTimerUiModeModule
    : public UIInstantiationModeModule<IEndlessWaveTimerUiModeModule, ATimerView> {
public:
    using UIInstantiationModeModule::UIInstantiationModeModule;
    void InitModule() override;
};

// Shows which factions the tower favours, and who of them just hit.
class InGameFactionBonusUIModeModule
    : public UIInstantiationModeModule<IInGameFactionBonusUIModeModule, FactionPanel> {
public:
    using UIInstantiationModeModule::UIInstantiationModeModule;
    void InitModule() override;
};

class TowerWinPopup : public WinGameCanvasController {
    DESCRIBED_CLASS(TowerWinPopup, WinGameCanvasController)
};

class TowerLosePopup : public FailGameCanvasController {
    DESCRIBED_CLASS(TowerLosePopup, FailGameCanvasController)

protected:
    std::string WaveLocalizationKey() const override { return "l_floorProgress"; }
};

}  // namespace ombrik
