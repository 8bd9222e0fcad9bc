#pragma once

#include <functional>

#include "framework/screens/Screen.h"
#include "liveops/instances/FeatureHandle.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class Button;
class FactionPanel;
class PowerPanelView;
class PurchaseButton;
class ScrollableChestMissionPanel;
class TicketTimerView;
class TowerDeckButton;
class TowerModeProgressionPanel;
class TowerPicture;
class UnitFigure;

// The page of the tower. While it is open the tower is the current mode, so that its next run is prepared. If
// the player leaves it without a run, the campaign is the current mode again.
class TowerModeScreen : public Screen, public IRedirectableScreen {
    DESCRIBED_CLASS(TowerModeScreen, Screen)

public:
    void SetOnTowerBattleStartedCallback(std::function<void()> callback) {
        _onTowerBattleStartedCallback = std::move(callback);
    }
    void CloseScreen();  // returns to the lobby's home page
    // Scrolls the picture up to the last chest, then calls `onComplete`.
    Tween ScrollEverything(std::function<void()> onComplete);
    // Claims what the tower's pass has for the player, and shows it. False if there is nothing.
    bool TryClaim();

    void Update() override;
    void OnRedirect() override {}

protected:
    void OnOpen() override;
    void OnClose() override;

private:
    void Initialize(FeatureStatus status);
    void SetActiveUI();
    void ShowTrack();
    void FillEnemies();
    void Introduce();
    void InitializePlayButton();
    void OnPlayPressedTicketMode(bool success);
    void OpenIncompleteDeck();
    void UpdateFundPill();
    void OpenTowerModeBattlePass();
    void OnPassClosed();
    void OnRewardsClaimed();
    static Task<> StartTowerModeAsync(Ref<TowerModeScreen> self);
    void StartMission();
    void GiveUpStart();  // gives the tickets back

    Ref<PurchaseButton> _playButton;
    Ref<Button> _backButton, _fundButton;
    Ref<SceneObject> _fundNotificationPill;  // shown if the tower's pass has rewards to claim
    Ref<TicketTimerView> _ticketTimerView;
    Ref<SceneObject> _wallet;  // the tickets, and the way to more
    Ref<TowerDeckButton> _towerDeckButton;
    Ref<ScrollableChestMissionPanel> _scrollableChestMissionPanel;
    std::vector<Ref<UnitFigure>> _enemies;
    Ref<PowerPanelView> _powerPanelView;
    Ref<TowerModeProgressionPanel> _towerModeProgressionPanel;
    Ref<FactionPanel> _factionPanel;
    Ref<TowerPicture> _picture;
    std::function<void()> _onTowerBattleStartedCallback;
    std::vector<ScopedConnection> _connections;  // while it is open
    bool _isStarting = false;                    // a run has been paid
};

}  // namespace ombrik
