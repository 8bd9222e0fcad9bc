/*
 * Runs the campaign on a saved position: GameParams::SceneOn picks the chapter and
 * GameVariables::Level the level in it, both counted from 0. The getters work out chapter, level
 * and waves from that position on each call and keep nothing in the mode. OnWinFight moves the
 * position forward, through EnterNextChapter when a chapter is done, so whatever belongs to the
 * finished level has to be read before that.
 */
#include "modes/DefaultMode.h"

#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "modes/modules/CampaignModules.h"
#include "modes/modules/FightModules.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "run/analytics/AttributionLevelCompletionEvents.h"
#include "run/bookkeeping/ChapterRewardsManager.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/FtueLevelSetupSO.h"
#include "run/generation/FtueLevelSetupService.h"
#include "run/generation/ProgressService.h"
#include "run/generation/ScriptableLevel.h"

namespace ombrik {

void DefaultMode::CreateModule() {
    RegisterModule<ICheatWaveInfoModeModule>(std::make_unique<CheatWaveInfoModeModule>());
    RegisterModule<IFightModeModule>(std::make_unique<DefaultFightModeModule>(*this));
    RegisterHealthModule();
    RegisterModule<IAnalyticsModeModule>(std::make_unique<DefaultAnalyticsModeModule>());
    RegisterModule<IRewardModeModule>(std::make_unique<DefaultRewardModeModule>(*this));
    RegisterModule<IGearDiscountModeModule>(std::make_unique<GearDiscountModeModule>());
    RegisterModule<ICoinModeModule>(std::make_unique<DefaultCoinModeModule>(*this));
    RegisterLastModules();
}

int DefaultMode::GetProgressionLevel() const { return PlayerLevel(); }
int DefaultMode::GetChapterLevel() const { return GetData<GameVariables>()->Level; }
int DefaultMode::GetTotalLevels() const { return GetChapterSettings()->LevelCount(); }
int DefaultMode::GetNumberOfWave() const { return GetLevelOn()->FightCount(); }

// If an update has made the campaign shorter, players beyond its end get the last chapter and level.
Ref<ChapterSettings> DefaultMode::GetChapterSettings() const {
    const auto campaign = CurrentChaptersProgression();
    if (!campaign || campaign->Chapters.empty()) return nullptr;
    return UsefulExtensions::GetClamped(campaign->Chapters, GetData<GameParams>()->SceneOn);
}

Ref<ScriptableLevel> DefaultMode::GetLevelOn() const {
    // An active setup for the player's level takes precedence over the campaign; one without a
    // level of its own changes nothing here.
    const auto setup =
        BaseGameContext::Get<FtueLevelSetupService>()->TryGetActiveSetup(GetProgressionLevel());
    if (setup && setup->Level) return setup->Level;
    return UsefulExtensions::GetClamped(GetChapterSettings()->Levels, GetChapterLevel());
}

void DefaultMode::SaveExitStateInfos(GameState state) {
    const auto variables = GetData<GameVariables>();
    // After an exit, only the field of the mode that was left holds a state;
    // BossMode::SaveExitStateInfos does the reverse.
    variables->LastBossCombatState = -1;
    variables->LastCombatState = static_cast<int>(state);
    variables->Save();
}

void DefaultMode::OnWinFight() {
    ReportWonRun();
    const auto params = GetData<GameParams>();
    const auto variables = GetData<GameVariables>();
    ++params->AnalyticsTracking;
    AttributionLevelCompletionEvents::TrackIfMilestone(params->AnalyticsTracking);
    params->NumFails = 0;
    variables->FirstTutorial = true;
    // With 10 levels, a win at Level 9 makes it 10, which opens the next chapter at Level 0.
    // GetTotalLevels depends on SceneOn, so it has to be asked before EnterNextChapter changes
    // that.
    if (++variables->Level >= GetTotalLevels()) {
        EnterNextChapter();
        variables->Level = 0;
    }
    variables->Save();
    // EnterNextChapter changes GameParams too but saves only SharedData, so this save has to
    // follow it.
    params->Save();
}

// After the last chapter the campaign starts again.
void DefaultMode::EnterNextChapter() {
    ChapterRewardsManager::Instance()->IncrementRewards();
    const auto params = GetData<GameParams>();
    if (++params->SceneOn >= CurrentChaptersProgression()->TotalChapters()) {
        // With 5 chapters, finishing the one at SceneOn 4 makes it 5, so OverScene grows by 5 and
        // SceneOn returns to 0.
        params->OverScene += params->SceneOn;
        params->SceneOn = 0;
    }
    const auto shared = GetData<SharedData>();
    shared->Chapter = params->Chapter();
    shared->Save();
}

}  // namespace ombrik
