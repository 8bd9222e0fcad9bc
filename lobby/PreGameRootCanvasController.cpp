/*
 * Connects the parts of the lobby's home page with the services behind them. OnCreated does what
 * is needed once, above all giving the mission panel its mode, while OnOpen brings rewards, daily
 * chests and the fight button up to date whenever the page opens. LateUpdate passes the places of
 * the chests to the fire each frame, so that spells and chests don't overlap. The buttons'
 * handlers only announce a start or open the settings; the run itself is started by whoever
 * listens.
 */
#include "lobby/PreGameRootCanvasController.h"

#include "battlefield/stage/GameStateManager.h"
#include "common/haptics/HapticService.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/popups/Popup.h"
#include "items/ContextVariables.h"
#include "items/config/RunSettings.h"
#include "items/definitions/ScriptableTroop.h"
#include "lobby/MainMissionPanel.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "lobby/rewards/MenuRewardView.h"
#include "lobby/settings/UISettingsMenuController.h"
#include "platform/data/Describe.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/chests/DailyChestService.h"
#include "progression/chests/DailyChestView.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(PreGameRootCanvasController, _mainMissionPanel, _menuRewardView, _dailyChestView, _normalButtonFight,
         _eliteButtonFight, _eliteFightIcon, (_playerProfileRoot, Optional), OnStartPressed,
         OnSettingsButtonClicked)

void PreGameRootCanvasController::OnCreated() {
    // UpdateMainMissionPanel has no effect until the panel has got its mode here.
    _mainMissionPanel->Initialize(BaseGameContext::Get<GameplayService>()->GetMode(GameplayMode::Default));
    RefreshMenuRewardView();
    BaseGameContext::Get<BattlePassService>()->OnPhaseChanged.Add(
        this, &PreGameRootCanvasController::RefreshMenuRewardView);
    if (_playerProfileRoot) _playerProfileRoot->SetActive(GetRemoteConfiguration<ABLeaderboard>()->Activate);
}

// The lesson about daily chests reveals them. If that lesson is switched off, they are shown at once.
void PreGameRootCanvasController::OpenDailyChests() const {
    const auto chests = GetDailyChestService();
    // The unlock is stored only while the feature is enabled and not yet unlocked, and once the
    // lesson counts as completed.
    if (chests->IsFeatureEnabled() && !chests->IsFeatureEnableAndIsUnlockLevel() && !chests->IsUnlocked() &&
        TutorialHelpers::IsTutorialCompleted(TutorialId::DailyChest))
        GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
    // Comes after the unlock may have been stored, so that the view is set up from the new state.
    _dailyChestView->Initialize();
}

void PreGameRootCanvasController::OnOpen() {
    RefreshMenuRewardView();
    OpenDailyChests();
    SetupFightButton();
}

// Chests stand where the spells of the deck lie, unless the screen is tall or wide.
void PreGameRootCanvasController::LateUpdate() {
    const auto fire = PreGameFirePitCharacterManager::Instance();
    if (!fire) return;
    std::vector<Ref<RectTransform>> chests;
    // With an invisible view the list stays empty, which makes the fire show its spells again.
    if (_dailyChestView->Canvas()->Alpha() > 0) {
        for (const auto& slot : _dailyChestView->SlotViews())
            chests.push_back(RectTransform::Of(*slot->Owner()));
    }
    fire->HideSpellsBehind(chests);
}

void PreGameRootCanvasController::RefreshMenuRewardView() { _menuRewardView->Initialize(); }
void PreGameRootCanvasController::UpdateMainMissionPanel() { _mainMissionPanel->SetProgressBar(); }

void PreGameRootCanvasController::SetupFightButton() {
    // While daily chests are switched off, both buttons keep the state they already have.
    if (!GetDailyChestService()->IsFeatureEnabled()) return;
    // The result serves both as the flag for an elite fight and as the source of the icon; it is
    // null for a normal one, and then the icon is left untouched.
    const auto boss = GameProgressManager::Instance()->HasEliteFight();
    _normalButtonFight->SetActive(!boss);
    _eliteButtonFight->SetActive(bool(boss));
    if (boss) _eliteFightIcon->SetSprite(boss->HeadSprite);
}

void PreGameRootCanvasController::OnStartPressed() {
    // Checked before anything else, so a press outside the Pregame state causes neither haptics
    // nor an event.
    if (GameStateManager::Instance()->CurrentGameState() != GameState::Pregame) return;
    HapticService::Play(HapticIntensity::Soft);
    // Direct listeners of the page are told before the general notification goes out.
    OnPlayButtonPressed.Raise();
    GetNotificationService()->Notify(ContextVariables::MAIN_MENU_FIGHT_BUTTON_CLICKED);
}

void PreGameRootCanvasController::OnSettingsButtonClicked() {
    Popup::New<UISettingsMenuController>()
        .OnOpen([](UISettingsMenuController& popup) { popup.Activate(false); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
