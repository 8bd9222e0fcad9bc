#include "lobby/notices/ResumeRunPopup.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/widgets/UIProgressBar.h"
#include "items/balancing/DataProvider.h"
#include "items/rewards/RewardProvider.h"
#include "items/views/RewardView.h"
#include "modes/boss/BossModeService.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassService.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "run/rules/GameplayService.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(ResumeRunPopup, _contextLabel, _missionLabel, _waveLabel, _progressIndicator, _rewardContainer,
         _rewardViewSize, _resumeButton, _endRunButton)

namespace {

std::shared_ptr<IMode> GetMode(bool isBoss) {
    return BaseGameContext::Get<GameplayService>()->GetMode(isBoss ? GameplayMode::Boss
                                                                   : GameplayMode::Default);
}

}  // namespace

void ResumeRunPopup::Initialize(const ResumeRunSave& run, std::function<void()> onResume,
                                std::function<void()> onEndRun) {
    _onResume = std::move(onResume);
    _onEndRun = std::move(onEndRun);
    _resumeButton->Clicked.Add(this, &ResumeRunPopup::OnResumeClicked);
    _endRunButton->Clicked.Add(this, &ResumeRunPopup::OnEndRunClicked);
    _isBossMode = run.GameplayMode == static_cast<int>(GameplayMode::Boss);
    SetupContext();
    SetupProgressIndicator(run.FightIndex, run.TotalWaves);
    BaseGameContext::Get<BattlePassService>()->OnPhaseChanged.Add(this, &ResumeRunPopup::RefreshRewards);
    RefreshRewards();
}

bool ResumeRunPopup::IsTower() const {
    const auto modes = BaseGameContext::Get<GameplayService>();
    return !_isBossMode && modes->GetCurrentMode() != modes->GetMode(GameplayMode::Default);
}

void ResumeRunPopup::SetupContext() {
    int level, count;
    if (IsTower()) {
        const auto tower = GetTowerModeService();
        const auto floors = tower->GetNextFloorIndexes();
        _contextLabel->SetText(Localization::GetTranslation("l_tower"));
        _missionLabel->SetText(
            Format(Localization::GetTranslation("l_tower_floors"), floors.front() + 1, floors.back() + 1));
        return;
    }
    if (_isBossMode) {
        const auto bosses = GetBossModeService();
        const auto mission = bosses->CurrentBossMission();
        if (!mission) return;
        const auto& progression = bosses->ProgressionSubService();
        _contextLabel->SetText(mission->GetLocalizedDisplayName());
        level = progression.GetCurrentLevel(*mission);
        count = progression.GetBossInfo(*mission).NbLevelsPerHardcoreMode;
    } else {
        const auto mode = GetMode(false);
        const int chapter = CurrentChaptersProgression()->RetrieveChapterValue(mode->GetProgressionLevel());
        _contextLabel->SetText(
            Format("{0}. {1}", chapter + 1,
                   Localization::GetTranslation(mode->GetChapterSettings()->DisplayNameLocalizationKey)));
        level = mode->GetChapterLevel();
        count = mode->GetTotalLevels();
    }
    _missionLabel->SetText(Format(Localization::GetTranslation("l_mission"), level + 1, count));
}

void ResumeRunPopup::SetupProgressIndicator(int fightIndex, int totalWaves) {
    const int waves = std::max(1, totalWaves), wave = std::clamp(fightIndex, 0, waves - 1) + 1;
    const int below = IsTower() ? GetTowerModeService()->FloorsBelowRun() : 0;
    _waveLabel->SetText(
        Format(Localization::GetTranslation(IsTower() ? "I_floor" : "l_wave"), below + wave, below + waves));
    _progressIndicator->SetProgress(static_cast<float>(wave) / static_cast<float>(waves));
}

void ResumeRunPopup::RefreshRewards() {
    _rewardViews.Release();
    AddRewards();
    _rewardContainer->SetActive(!_rewardViews.Items().empty());
}

void ResumeRunPopup::AddRewards() {
    if (_isBossMode) {
        const auto bosses = GetBossModeService();
        const auto mission = bosses->CurrentBossMission();
        if (!mission) return;
        for (const IReward& reward : bosses->ProgressionSubService().GetNextRewards(*mission))
            _rewardViews.Add(reward, _rewardContainer, _rewardViewSize);
        return;
    }
    if (IsTower()) return;  // its floors pay in its pass
    const int level = GetMode(false)->GetProgressionLevel();
    for (const auto& drop : GetDataProvider()->Rewards().GetLevelPossibleDrops(level))
        _rewardViews.Add(*drop, _rewardContainer, _rewardViewSize);
}

void ResumeRunPopup::Leave(bool resumes, const std::function<void()>& action) {
    _didResume = resumes;
    if (action) action();
    Close();
}

void ResumeRunPopup::OnClose() {
    Grindle::TrackCustomEventWithContext("resume_gameplay", Json::Members{{"resume", _didResume}});
    BaseGameContext::Get<BattlePassService>()->OnPhaseChanged.Remove(this, &ResumeRunPopup::RefreshRewards);
    _rewardViews.Release();
}

}  // namespace ombrik
