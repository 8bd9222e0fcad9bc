#pragma once

#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "modes/modules/CampaignModules.h"
#include "modes/modules/RunModules.h"
#include "modes/tower/FactionPanel.h"
#include "platform/scene/SceneObject.h"
#include "run/hud/ATimerView.h"
#include "run/hud/FailGameCanvasController.h"
#include "run/hud/WinGameCanvasController.h"

namespace ombrik {

class TowerMode;

// The modules that the tower uses instead of the campaign's.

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

// The rewards of the run's floors. A lost run gives none.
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

// Names the floor to which the run leads. After a victory the player's progress has moved on already.
class TowerEndgameTitleModeModule : public IEndgameTitleModeModule {
public:
    void InitModule() override;
    std::string GetLocalizationKeyOverride() const override { return _isForTop ? "l_tower" : "l_checkpoint"; }

private:
    bool _isForTop = false;
};

class TowerModeReviveModeModule : public IReviveModeModule {
public:
    explicit TowerModeReviveModeModule(const TowerMode& mode) : _mode(mode) {}
    // None once the event is over, since the climb counts for nothing any more.
    ReviveOption GetReviveOption() const override;
    int GetPrice() const override;  // 0 if there is no table

private:
    const TowerMode& _mode;
};

// Shows a copy of a template on the battle screen while the mode is set. `Interface` is the module's interface.
template <class Interface, class View>
class UIInstantiationModeModule : public Interface {
public:
    explicit UIInstantiationModeModule(Ref<View> prefab) : _prefab(std::move(prefab)) {}
    ~UIInstantiationModeModule() override {
        if (_instance) Destroy(ObjectOf(*_instance));
    }

    void InitModule() override {
        const auto screen = UIManager::Instance()->GetScreen<GameplayScreen>();
        if (!_prefab || !screen || _instance) return;
        _instance = Instantiate(_prefab, screen->Owner());
        ObjectOf(*_instance)->SetAsFirstSibling();  // below what comes and goes over all counters
    }
    const Ref<View>& Instance() const { return _instance; }  // null without a template

private:
    static Ref<SceneObject> ObjectOf(SceneObject& object) { return &object; }
    static Ref<SceneObject> ObjectOf(Component& component) { return component.Owner(); }

    Ref<View> _prefab;
    Ref<View> _instance;
};

// Shows the time until the next sub-wave.
class EndlessWaveTimerUiModeModule
    : public UIInstantiationModeModule<IEndlessWaveTimerUiModeModule, ATimerView> {
public:
    using UIInstantiationModeModule::UIInstantiationModeModule;
    void InitModule() override;
};

// Shows which factions the tower favours, and highlights them when their units hit.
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

public:
    void Update() override;  // the event may end while the player thinks about a revive

protected:
    std::string WaveLocalizationKey() const override { return "l_floorProgress"; }
    int WavesBeforeRun() const override;
};

}  // namespace ombrik
