#include "modes/boss/BossMode.h"

#include "modes/boss/BossModeService.h"
#include "modes/boss/BossModules.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "run/generation/ChapterSettings.h"

namespace ombrik {

DESCRIBE(BossGameplayImplementationSettings, BonusLevelCurveOverride)

namespace {

BossModeProgressionSubService& Progression() { return GetBossModeService()->ProgressionSubService(); }

}  // namespace

void BossMode::OnModeEnter(const IModeArgs* args) {
    if (const auto* bossArgs = dynamic_cast<const BossModeArgs*>(args))
        _currentMission = bossArgs->BossMission;
}

void BossMode::CreateModule() {
    RegisterModule<ICheatWaveInfoModeModule>(std::make_unique<CheatWaveInfoModeModule>());
    RegisterModule<IFightModeModule>(std::make_unique<BossFightModeModule>(*this));
    RegisterHealthModule();
    RegisterModule<IAnalyticsModeModule>(std::make_unique<BossAnalyticsModeModule>());
    RegisterModule<IRewardModeModule>(std::make_unique<BossRewardModeModule>(*this, _settings));
    RegisterModule<IGearDiscountModeModule>(std::make_unique<BossGearDiscountModeModule>());
    RegisterModule<ICoinModeModule>(std::make_unique<BossCoinModeModule>(*this));
    RegisterLastModules();
}

std::string BossMode::GetMission() const { return CurrentMission().LevelID; }
int BossMode::GetProgressionLevel() const { return Progression().GetLevelEquivalent(CurrentMission()); }
int BossMode::GetChapterLevel() const { return Progression().GetCurrentLevel(CurrentMission()); }
int BossMode::GetNumberOfWave() const { return Progression().GetBossLevel(CurrentMission()).NumberOfFights; }
Ref<ChapterSettings> BossMode::GetChapterSettings() const { return CurrentMission().ChapterSettings; }

// His boards take turns, so that neither the next level nor the same one of the next tier has that of the last time.
Ref<ScriptableLevel> BossMode::GetLevelOn() const {
    const auto& levels = GetChapterSettings()->Levels;
    const int level = Progression().GetLevelThroughTiers(CurrentMission());
    return levels.at(static_cast<std::size_t>(level) % levels.size());
}

void BossMode::SaveExitStateInfos(GameState state) {
    const auto variables = GetData<GameVariables>();
    variables->LastCombatState = -1;
    variables->LastBossCombatState = static_cast<int>(state);
}

void BossMode::OnWinFight() {
    ReportWonRun();
    Timer::New(Progression().GetLockDuration(CurrentMission()), GetChapterSettings()->ID);
    const auto params = GetData<GameParams>();
    params->NumFails = 0;
    params->Save();
}

std::optional<std::string> BossMode::ShouldShowFailHints(const Ref<LocalizationParameter>& parameter) const {
    return HintAfterDefeat(GetBossModeService()->GetRequiredPlayerPower(CurrentMission()), parameter);
}

}  // namespace ombrik
