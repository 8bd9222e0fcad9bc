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
class UnitFigure;

// Opens the deck, and then returns to the boss.
class BossDisplayDeckButton : public DeckPopupButton {
    DESCRIBED_CLASS(BossDisplayDeckButton, DeckPopupButton)

protected:
    void CloseCallback() override;
};

// The page of one boss: who he is, his rewards, the player's progress, and the button that starts the fight.
class BossBattleDisplayController : public Component {
    DESCRIBED_CLASS(BossBattleDisplayController, Component)

public:
    void SetDisplay(const Ref<BossMissionSO>& mission);
    // The callback runs once the run has been set up.
    void SetOnBossBattleStartedCallback(std::function<void()> callback) {
        _onBossBattleStartedCallback = std::move(callback);
    }
    ScreenUIState State() const { return _screenUIState; }

    Event<Ref<BossMissionSO>> BossLevelChanged;  // also raised when the boss is unlocked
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
    Ref<BossChestMenuRewardView> _rewardView;  // the rewards of the next level
    Ref<BossMissionPanel> _missionPanel;
    Ref<ScrollableChestMissionPanel> _chestTrack;
    Ref<PowerPanelView> _powerPanelView;
    Ref<BossModeSpeechBubble> _speechBubble;
    Ref<BossHardModeSkullContainer> _hardMode;
    Ref<SceneObject> _comingSoonRoot, _topCurrencySection, _deckButton;
    Ref<Button> _playButton;  // used if the fight costs no tickets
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
