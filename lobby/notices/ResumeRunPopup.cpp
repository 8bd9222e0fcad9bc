/*
 * Shows an interrupted run with its mode, progress and possible rewards, and passes the player's
 * choice to one of two callbacks. Only the wave numbers come from the save; the rest is read from
 * CurrentMode(), so the run's mode must be set before Initialize, as ResumeQuestion::Ask does.
 * Both choices are meant to end in Leave, which runs the callback and closes the popup.
 */
#include "lobby/notices/ResumeRunPopup.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassService.h"
#include "run/flow/Gameplay.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(ResumeRunPopup, _contextLabel, _missionLabel, _waveLabel, _progressIndicator, _rewardContainer,
         _rewardViewSize, _resumeButton, _endRunButton)

void ResumeRunPopup::Initialize(const ResumeRunSave& run, std::function<void()> onResume,
                                std::function<void()> onEndRun) {
    _onResume = std::move(onResume);
    _onEndRun = std::move(onEndRun);
    _resumeButton->Clicked.Add(this, &ResumeRunPopup::OnResumeClicked);
    _endRunButton->Clicked.Add(this, &ResumeRunPopup::OnEndRunClicked);
    SetupContext();
    SetupProgressIndicator(run.FightIndex, run.TotalWaves);
    // A new phase rebuilds the rewards while the popup is open. OnClose removes the handler.
    BaseGameContext::Get<BattlePassService>()->OnPhaseChanged.Add(this, &ResumeRunPopup::RefreshRewards);
    RefreshRewards();
}

void ResumeRunPopup::SetupContext() {
    const IMode& mode = *CurrentMode();
    // Writes both labels; the mission's translation takes the two numbers.
    const auto say = [this](const std::string& context, const char* missionKey, int number, int last) {
        _contextLabel->SetText(context);
        _missionLabel->SetText(Format(Localization::GetTranslation(missionKey), number, last));
    };
    if (mode.Kind() == GameplayMode::Tower) {
        // The indexes count from 0: if they run from 10 to 14, the label gets 11 and 15. The list
        // must not be empty.
        const auto floors = GetTowerModeService()->GetNextFloorIndexes();
        say(Localization::GetTranslation("l_tower"), "l_tower_floors", floors.front() + 1, floors.back() + 1);
    } else if (mode.Kind() == GameplayMode::Boss) {
        // The cast is to a reference, so it throws if a mode of the kind Boss isn't a BossMode.
        const auto& mission = dynamic_cast<const BossMode&>(mode).CurrentMission();
        const auto& progression = GetBossModeService()->ProgressionSubService();
        say(mission.GetLocalizedDisplayName(), "l_mission", progression.GetCurrentLevel(mission) + 1,
            progression.GetBossInfo(mission).NbLevelsPerHardcoreMode);
    } else {
        const int chapter = CurrentChaptersProgression()->RetrieveChapterValue(mode.GetProgressionLevel());
        say(Format("{0}. {1}", chapter + 1,
                   Localization::GetTranslation(mode.GetChapterSettings()->DisplayNameLocalizationKey)),
            "l_mission", mode.GetChapterLevel() + 1, mode.GetTotalLevels());
    }
}

void ResumeRunPopup::SetupProgressIndicator(int fightIndex, int totalWaves) {
    // The index counts from 0 and the wave from 1: index 3 of 10 is wave 4, and the bar shows 0.4.
    // An index past the end counts as the last wave, and a total of 0 as one wave, which also
    // avoids a division by zero.
    const int waves = std::max(1, totalWaves), wave = std::clamp(fightIndex, 0, waves - 1) + 1;
    const bool isTower = CurrentMode()->Kind() == GameplayMode::Tower;
    // The label counts floors from the bottom of the tower: with 10 below the run, wave 4 of 10
    // gives 14 and 20. The bar shows the run's own part only.
    const int below = isTower ? GetTowerModeService()->FloorsBelowRun() : 0;
    _waveLabel->SetText(
        Format(Localization::GetTranslation(isTower ? "I_floor" : "l_wave"), below + wave, below + waves));
    _progressIndicator->SetProgress(static_cast<float>(wave) / static_cast<float>(waves));
}

// Runs again at each change of phase, so the old views must go first or the rewards would appear
// twice. Without any reward the container is hidden.
void ResumeRunPopup::RefreshRewards() {
    _rewardViews.Release();
    AddRewards();
    _rewardContainer->SetActive(!_rewardViews.Items().empty());
}

// None for the tower, whose floors pay in its pass.
void ResumeRunPopup::AddRewards() {
    const IMode& mode = *CurrentMode();
    if (mode.Kind() == GameplayMode::Boss) {
        const auto& mission = dynamic_cast<const BossMode&>(mode).CurrentMission();
        for (const IReward& reward : GetBossModeService()->ProgressionSubService().GetNextRewards(mission))
            _rewardViews.Add(reward, _rewardContainer, _rewardViewSize);
    } else if (mode.Kind() == GameplayMode::Default) {
        for (const auto& drop :
             GetDataProvider()->Rewards().GetLevelPossibleDrops(mode.GetProgressionLevel()))
            _rewardViews.Add(*drop, _rewardContainer, _rewardViewSize);
    }
}

// Takes a Ref to the popup, because the popup may be gone by the time the player has answered.
// That is why self is tested again after the wait.
Task<> ResumeRunPopup::AskBeforeEnd(Ref<ResumeRunPopup> self) {
    const bool isMeant = co_await ConfirmationPopup::AskForLeave(
        Gameplay::QuestionBeforeLeaving(*CurrentMode()), Localization::GetTranslation("l_end_run"));
    if (isMeant && self) self->Leave(false, self->_onEndRun);
}

// The order matters. OnClose reports _didResume, so it is set first. The action comes before
// Close, because ResumeQuestion answers Later when the popup ends, and only the first answer
// counts.
void ResumeRunPopup::Leave(bool resumes, const std::function<void()>& action) {
    _didResume = resumes;
    if (action) action();
    Close();
}

// The service can outlive the popup, so the handler has to be removed here.
void ResumeRunPopup::OnClose() {
    Grindle::TrackCustomEventWithContext("resume_gameplay", Json::Members{{"resume", _didResume}});
    BaseGameContext::Get<BattlePassService>()->OnPhaseChanged.Remove(this, &ResumeRunPopup::RefreshRewards);
    _rewardViews.Release();
}

}  // namespace ombrik
