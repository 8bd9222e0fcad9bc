#pragma once

#include <functional>

#include "lobby/DeckPopupButton.h"
#include "lobby/chests/ScrollableChestMissionPanel.h"

namespace ombrik {

class AudioSource;
class BossChestMenuRewardView;
class BossHardModeSkullContainer;
class BossMissionPanel;
class BossMissionSO;
class BossModeSpeechBubble;
class BossPreGameEnvironmentUpdater;
class CanvasGroup;
class Image;
class PowerPanelView;
class PurchaseButton;
class Timer;
class UnitFigure;

// Leads to the deck, and back to the boss.
class BossDisplayDeckButton : public DeckPopupButton {
    DESCRIBED_CLASS(BossDisplayDeckButton, DeckPopupButton)

protected:
    void CloseCallback() override;
};

// A boss on his page: who he is, what he pays, how far the player has come with him, and the way into the fight.
class BossBattleDisplayController : public Component {
    DESCRIBED_CLASS(BossBattleDisplayController, Component)

public:
    void SetDisplay(const Ref<BossMissionSO>& mission);
    // Called once everything is set up for the run.
    void SetOnBossBattleStartedCallback(std::function<void()> callback) {
        _onBossBattleStartedCallback = std::move(callback);
    }
    ScreenUIState State() const { return _screenUIState; }

    Event<Ref<BossMissionSO>> BossLevelChanged;  // also when his lock has opened
    Event<bool> PlayButtonPressed;               // whether a run begins

    void OnCreated() override;

private:
    ScreenUIState ComputeState() const;
    void Refresh();
    void RefreshMissionPanel() const;
    void RefreshPlayButtons();
    void FollowTimer();

    void OnPlayPressedTimerMode();
    void OnPlayPressedTicketMode(bool paid);
    static Task<> PlayTransition(Ref<BossBattleDisplayController> self);
    void StartMission();

    Ref<Text> _displayText, _lockedInfoText, _timerDisplay;
    Ref<UnitFigure> _figure;
    Ref<Image> _smallSprite, _displayBackground;
    Ref<BossChestMenuRewardView> _rewardView;  // what the next level pays
    Ref<BossMissionPanel> _missionPanel;
    Ref<ScrollableChestMissionPanel> _chestTrack;
    Ref<PowerPanelView> _powerPanelView;
    Ref<BossModeSpeechBubble> _speechBubble;
    Ref<BossHardModeSkullContainer> _hardMode;
    Ref<SceneObject> _comingSoonRoot, _topCurrencySection, _deckButton;
    Ref<Button> _playButton;  // without tickets
    Ref<Button> _lockedButton;
    Ref<PurchaseButton> _purchaseButton;
    Ref<CanvasGroup> _canvasGroup;
    Ref<AudioSource> _lockedPlaySource;
    Ref<BossPreGameEnvironmentUpdater> _bossPreGameEnvironmentUpdater;

    Ref<BossMissionSO> _bossMission;
    ScreenUIState _screenUIState = ScreenUIState::Unlocked;
    ScopedConnection _lockUpdate, _lockEnd;
    std::function<void()> _onBossBattleStartedCallback;
};

}  // namespace ombrik
