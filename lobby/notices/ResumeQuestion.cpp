#include "lobby/notices/ResumeQuestion.h"

#include <algorithm>
#include <memory>

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/InfoPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/DefaultSceneTransition.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "items/rewards/RewardSystem.h"
#include "liveops/FeatureInstancesManager.h"
#include "lobby/MainMenu.h"
#include "lobby/MainMenuService.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/DataReader.h"
#include "persistence/local/LocalValues.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "run/flow/Gameplay.h"
#include "run/flow/InterruptedRun.h"
#include "run/flow/RunRecorder.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

namespace {

const ResumeRunSave& Waiting() { return GetSaveGameService()->ResumeRunSave; }
bool IsOf(GameplayMode mode) { return Waiting().GameplayMode == static_cast<int>(mode); }
Ref<GameplayService> Modes() { return BaseGameContext::Get<GameplayService>(); }

bool HasEventEnded() { return IsOf(GameplayMode::Tower) && !GetTowerModeService()->IsActive(); }

// Returns false, and leaves the mode as it was, if that boss or tower isn't there any more.
bool EnterMode() {
    if (HasEventEnded()) return false;
    const auto before = CurrentMode();
    if (IsOf(GameplayMode::Tower))
        Modes()->SetModeAsync(GetTowerModeService()->TowerModeInstanceHandle().Instance()->GetMode());
    else if (IsOf(GameplayMode::Boss))
        MainMenu::SetupBossModeForResume(Waiting().BossMissionLevelID.value_or(""));
    else
        Modes()->SetModeAsync(GameplayMode::Default);
    if (InterruptedRun::Fits(Waiting(), *CurrentMode())) return true;
    Modes()->SetModeAsync(before);
    return false;
}

// Whether the server has the event. What else it says of it may have been lost, or can't be read now.
bool IsTowerListed() {
    const auto events = NakamaManager::Instance()->FeatureInstancesManager()->GetLiveFeaturesDefinitions();
    const std::string own = Waiting().BossMissionLevelID.value_or("");
    return events.empty() || std::ranges::any_of(events, [&](const LiveFeatureDefinition& event) {
               return event.ID == own && !event.IsOver();
           });
}

bool IsWaitingForTower() {
    if (!ResumeQuestion::IsOpen() || !IsOf(GameplayMode::Tower) || GetTowerModeService()->IsActive())
        return false;
    const auto status = GetTowerModeService()->TowerModeInstanceHandle().Status();
    return status == FeatureStatus::Unknown || (status == FeatureStatus::Inactive && IsTowerListed());
}

// After a run of the tower or against a boss the lobby opens their page. It hides the battlefield until it closes, and then
// sets the campaign as the mode. The tower's page closes by itself when its event ends. Returns false if the run can't go on.
bool LeavePage() {
    const auto menu = GetOpenMainMenu();
    const bool isAtHome = !menu || menu->CurrentTab() == TabId::Root;
    if (isAtHome && !HasEventEnded() && InterruptedRun::Fits(Waiting(), *CurrentMode())) return true;
    if (!isAtHome) menu->SimulateClickOnTab(TabId::Root, true);
    return EnterMode();
}

void End(IMode& mode) {
    Gameplay::CountAsLeft(mode);
    // He may have wanted to play against a boss instead.
    if (const auto menu = GetOpenMainMenu()) TabsController::SetDefaultTabOverride(menu->CurrentTab());
    BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
}

// Ends once the player has seen it.
Task<> TellThatItIsOver(int tickets) {
    const TaskSource<> seen;
    Popup::New<InfoPopup>()
        .OnOpen([tickets](InfoPopup& popup) {
            std::string text = Localization::GetTranslation("l_run_over_info");
            if (tickets > 0) text += "\n" + Format(Localization::GetTranslation("l_tickets_back"), tickets);
            popup.SetTexts(Localization::GetTranslation("l_run_over"), text);
        })
        .OnEnd([seen] { seen.TrySetResult(); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
    return seen.Task();
}

// A run needs a whole deck, also one that goes on. If this one has a gap, the player is led there.
Task<bool> HasWholeDeck() {
    const TaskSource<> seen;
    const bool isLed = BaseGameContext::Get<MainMenuService>()->TryOpenIncompleteDeckPopup(
        GetMainMenuScreen(), [seen] { seen.TrySetResult(); });
    if (isLed) co_await seen.Task();
    co_return !isLed;
}

// A run that is won isn't a question any more: only its victory is still missing.
Task<ResumeAnswer> AskPlayer() {
    if (Waiting().IsWon()) co_return ResumeAnswer::GoesOn;
    const TaskSource<ResumeAnswer> answer;
    Popup::New<ResumeRunPopup>()
        .OnOpen([answer](ResumeRunPopup& popup) {
            popup.Initialize(
                Waiting(), [answer] { answer.TrySetResult(ResumeAnswer::GoesOn); },
                [answer] { answer.TrySetResult(ResumeAnswer::Ended); });
        })
        .OnEnd([answer] { answer.TrySetResult(ResumeAnswer::Later); })
        .SetBackdrop(BackdropUsage::BlockRaycast);
    co_return co_await answer.Task();
}

// Without the server nobody knows whether the tower is still there.
Task<bool> GiveUpTower() {
    const bool isGivenUp = co_await ConfirmationPopup::AskForLeave(
        Localization::GetTranslation("l_tower_offline"), Localization::GetTranslation("l_end_run"));
    if (isGivenUp) RunRecorder::Forget();
    co_return isGivenUp;
}

}  // namespace

bool ResumeQuestion::IsOpen() { return Waiting().HasPendingMatch; }

bool ResumeQuestion::HasJustPaid() {
    return !Waiting().GridGears && InterruptedRun::Fits(Waiting(), *CurrentMode());
}

Task<> ResumeQuestion::WaitForTower(double longestInSeconds) {
    const double end = Clock::UnscaledTime() + longestInSeconds;
    return tasks::Until([end] { return !IsWaitingForTower() || Clock::UnscaledTime() > end; });
}

Task<ResumeAnswer> ResumeQuestion::AskBeforeRun() {
    constexpr float longestWait = 8;
    if (IsWaitingForTower()) {
        const auto stopWaiting = ProcessingPopup::Show(longestWait);
        co_await WaitForTower(longestWait);
        stopWaiting();
        if (IsWaitingForTower()) co_return co_await GiveUpTower() ? ResumeAnswer::Gone : ResumeAnswer::Later;
    }
    co_return co_await Ask();
}

Task<ResumeAnswer> ResumeQuestion::Ask() {
    if (IsWaitingForTower()) co_return ResumeAnswer::Waiting;
    const auto before = CurrentMode();
    const auto lobby = GetMainMenuScreen();
    auto decision = ResumeAnswer::Gone;
    if (EnterMode()) {
        const auto own = CurrentMode();  // that of the run
        decision = co_await AskPlayer();
        if (decision == ResumeAnswer::GoesOn && !co_await HasWholeDeck()) decision = ResumeAnswer::Later;
        if (decision == ResumeAnswer::GoesOn && !LeavePage()) decision = ResumeAnswer::Gone;
        if (decision == ResumeAnswer::GoesOn)
            InterruptedRun::Choose();
        else if (decision == ResumeAnswer::Ended)
            End(*own);
        // A lobby that is loaded anew sets its mode by itself, and so does a page that has opened or closed meanwhile.
        else if (lobby && !NakamaManager::ReloadingGame() && CurrentMode() == own)
            Modes()->SetModeAsync(before);
    }
    if (decision == ResumeAnswer::Gone) {
        Log::Warning("The run that was interrupted can't go on any more.");
        co_await TellThatItIsOver(RunRecorder::GiveBack());
    }
    co_return decision;
}

void ResumeQuestion::PayChests() {
    if (!InterruptedRun::IsOwn(Waiting()) || !RunRecorder::IsPaid(Waiting())) return RunRecorder::Forget();
    // Another device's progress counts in place of this one's: the run pays nothing.
    if (LocalValues::GetInt(DataReader::HasLostKey) != 0) {
        RunRecorder::GiveBack();
        return;
    }
    const auto save = GetSaveGameService();
    const int gems = save->ResumeRunSave.ChestGems;
    int& chests = save->ResumeRunSave.Chests;
    if (chests <= 0) return;
    for (; chests > 0; --chests) {
        for (const RewardAmountPair& reward : GetDataProvider()->Rewards().GetEliteRewards(gems))
            GetItemService()->Reward().AddPending(reward.Reward, reward.Amount,
                                                  TransactionLocation::EliteEnemiesRewards);
    }
    save->ResumeRunSave.HasPaid = true;
    save->SaveLocalData();
}

}  // namespace ombrik
