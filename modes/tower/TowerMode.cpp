/*
 * Defines the tower mode: which modules it runs with, which level it uses and how won and lost
 * waves change the save. Ordinary floors report through UpdateProgression, while the checkpoint at
 * the end of a run goes through OnWinFight or OnLoseFight; wins from both meet in OnWinWave. The
 * mode remembers the event it was created in, and once that is over, wins and losses no longer
 * touch the save. The service's save holds two marks: the best floor won, and the last checkpoint
 * won, from which the level is chosen.
 */
#include "modes/tower/TowerMode.h"

#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/views/DefaultSceneTransition.h"
#include "modes/modules/CampaignModules.h"
#include "modes/modules/EndGamePopupModeModule.h"
#include "modes/modules/PerkModeModule.h"
#include "modes/modules/RunModules.h"
#include "modes/tower/TowerFightModeModule.h"
#include "modes/tower/TowerModeService.h"
#include "modes/tower/TowerModules.h"
#include "progression/battlepass/BattlePassService.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/flow/RunRecorder.h"
#include "run/generation/ChapterSettings.h"
#include "run/shop/VideoGearOffers.h"

namespace ombrik {

namespace {

// Offers none once the event is over: another deal costs gems, and the climb counts for nothing.
class TowerPerkModeModule : public PerkModeModule {
public:
    TowerPerkModeModule(const TowerMode& mode, const TowerModeSettings& settings)
        : PerkModeModule("TowerModePerk", settings.PerksSet, settings.PerksSets, settings.PerksEnabled,
                         settings.PerksEnabledOnlyOnCheckpoint),
          _mode(mode) {}
    bool Enable() const override { return PerkModeModule::Enable() && !_mode.IsEventOver(); }

private:
    // The mode registers this module with itself, so the reference holds as long as the mode
    // outlives its modules.
    const TowerMode& _mode;
};

}  // namespace

// Kept for the whole life of the mode, so that IsEventOver can tell this event from a later one.
TowerMode::TowerMode() : _event(GetTowerModeService()->EventId()) {}

bool TowerMode::IsEventOver() const {
    const auto service = GetTowerModeService();
    // A new event may already be active when the player finishes a climb of the old one, so being
    // active is not enough; the id has to match too.
    return !service->IsActive() || service->EventId() != _event;
}

// Registers each module under the interface by which it is looked up. The fight and perk modules
// keep a reference to this mode, so it must stay in place while they exist. The fight module has
// to be a TowerFightModeModule, as ShouldShowFailHints and the developer text cast to it.
void TowerMode::CreateModule() {
    const auto service = GetTowerModeService();
    const auto& chapter = service->GetCurrentChapterData();
    const auto& settings = service->Settings();
    RegisterModule<ICheatWaveInfoModeModule>(std::make_unique<TowerCheatWaveInfoModeModule>());
    RegisterModule<IFactionStatsModifierModeModule>(
        std::make_unique<FactionStatsModifierModeModule>(chapter.FactionStatsModifiers));
    RegisterModule<IFightModeModule>(std::make_unique<TowerFightModeModule>(*this));
    RegisterModule<IPlayerHealthModeModule>(std::make_unique<TowerPlayerHealthModeModule>());
    RegisterModule<IAnalyticsModeModule>(std::make_unique<TowerAnalyticsModeModule>());
    RegisterModule<IRewardModeModule>(std::make_unique<TowerRewardModeModule>());
    RegisterModule<IGearDiscountModeModule>(std::make_unique<GearDiscountModeModule>());
    RegisterModule<ICoinModeModule>(std::make_unique<TowerCoinModeModule>());
    RegisterModule<IEndlessWaveTimerUiModeModule>(
        std::make_unique<EndlessWaveTimerUiModeModule>(settings.WaveTimerViewPrefab));
    RegisterModule<IInGameFactionBonusUIModeModule>(
        std::make_unique<InGameFactionBonusUIModeModule>(settings.FactionPanelPrefab));
    RegisterModule<IProgressIndicatorModeModule>(
        std::make_unique<TowerProgressIndicatorModeModule>("I_floor"));
    RegisterModule<IDeckLoaderModeModule>(
        std::make_unique<DeckLoaderModeModule>(IDeckLoaderModeModule::TOWER_DECK_INDEX));
    RegisterModule<IFreeRerollModeModule>(
        std::make_unique<FreeRerollModeModule>(chapter.FreeRerollsCount, true));
    RegisterModule<IAutoRerollModeModule>(std::make_unique<AutoRerollModeModule>(chapter.AutoReroll));
    RegisterModule<IEndgameTitleModeModule>(std::make_unique<TowerEndgameTitleModeModule>());
    RegisterModule<IPerkModeModule>(std::make_unique<TowerPerkModeModule>(*this, settings));
    RegisterModule<ISkillModeModule>(std::make_unique<SkillModeModule>(false));
    RegisterModule<IEndGamePopupModeModule>(
        std::make_unique<EndGamePopupModeModule<TowerLosePopup, TowerWinPopup>>());
    RegisterModule<IReviveModeModule>(std::make_unique<TowerModeReviveModeModule>(*this));
}

// The last checkpoint won, not the best floor: it stays put while ordinary floors are won, and is
// negative before the first checkpoint.
int TowerMode::GetProgressionLevel() const { return GetTowerModeService()->Save().CurrentFloor; }
int TowerMode::GetNumberOfWave() const {
    return static_cast<int>(GetTowerModeService()->GetNextFloorIndexes().size());
}
Ref<ChapterSettings> TowerMode::GetChapterSettings() const {
    return GetTowerModeService()->Settings().ChapterSettings;
}

// One for each way between two checkpoints.
Ref<ScriptableLevel> TowerMode::GetLevelOn() const {
    const auto service = GetTowerModeService();
    // A raw index of 1 gives way 2, the third level. Ways beyond the list are clamped into it.
    const int way = service->GetCheckpointRawIndex(service->Save().CurrentFloor) + 1;
    return UsefulExtensions::GetClamped(GetChapterSettings()->Levels, way);
}

// A climb that counts for nothing costs nothing, however it ends.
void TowerMode::SaveExitStateInfos(GameState) {
    if (IsEventOver()) RunRecorder::GiveBack();
}

void TowerMode::OnWinFight() {
    if (IsEventOver()) {
        // Restarts the game and leaves early, so a win after the event brings no reward, no
        // progress and no report.
        BaseGameContext::Instance()->RestartAsync(std::make_shared<DefaultSceneTransition>()).Forget();
        return;
    }
    // Fetched before OnWinWave, which moves CurrentFloor on. The last entry is the checkpoint that
    // ends this run.
    const auto floors = GetTowerModeService()->GetNextFloorIndexes();
    if (!floors.empty()) {
        const bool hasPass = bool(GetBattlePassService()->Get(BattlePassService::TOWER_BP_ID));
        // Added here only when there is no tower battle pass.
        if (!hasPass) GetTowerModeService()->AddTowerReward(floors.back());
        OnWinWave(floors.back());
    }
    ReportWonRun();
}

void TowerMode::OnLoseFight() {
    // Rewards gathered so far are lost with the run, but the floors and checkpoints already won
    // stay.
    if (!IsEventOver()) GetTowerModeService()->Save().ClearTowerRewards();
}

void TowerMode::UpdateProgression(CompletionStatus status, int waveIndex) {
    if (IsEventOver()) return;
    const auto service = GetTowerModeService();
    const auto floors = service->GetNextFloorIndexes();
    // The wave is a place in the run and is turned into a floor: with floors 5, 6 and 7, wave 1 is
    // floor 6. Waves outside the run are ignored.
    if (waveIndex < 0 || waveIndex >= std::ssize(floors)) return;
    const int floor = floors[waveIndex];
    if (service->GetFloorData(floor).IsCheckpoint) return;  // OnWinFight and OnLoseFight handle checkpoints
    switch (status) {
        case CompletionStatus::NONE:
            return;
        case CompletionStatus::SUCCESS:
            return OnWinWave(floor);
        case CompletionStatus::FAIL:
            return service->Save().ClearTowerRewards();
    }
    // Reached only by a value that is none of the three above.
    throw OutOfRangeError(Format("completionStatus: {0}", static_cast<int>(status)));
}

// Does nothing for floors that were won before.
void TowerMode::OnWinWave(int floor) {
    const auto service = GetTowerModeService();
    auto& save = service->Save();
    // A best floor of 0 can mean that nothing has been won yet, so the test below alone would drop
    // a win on floor 0. Until the first checkpoint is won, floor 0 is let through. Otherwise only
    // new floors count: with a best of 4, floor 4 returns and floor 5 goes on.
    const bool isFirstFloor = floor == 0 && save.CurrentFloor < 0 && save.BestFloorReached == 0;
    if (floor <= save.BestFloorReached && !isFirstFloor) return;
    save.BestFloorReached = floor;
    const bool isCheckpoint = service->GetFloorData(floor).IsCheckpoint;
    // Moves only at checkpoints: after checkpoint 5, winning floors 6 and 7 raises the best floor
    // to 7 and leaves this at 5.
    if (isCheckpoint) save.CurrentFloor = floor;
    save.Save();
    // Raised last, because listeners read the save: TowerCheckpointProgressProvider computes its
    // value from CurrentFloor.
    if (isCheckpoint) service->OnProgressChanged.Raise();
}

std::optional<std::string> TowerMode::ShouldShowFailHints(const Ref<LocalizationParameter>& parameter) const {
    const auto& floors =
        TryGetModuleOfType<IFightModeModule>().As<TowerFightModeModule>()->BalancingValuesPerFloor();
    // The index counts fights of this run, as the stored values do. A negative one turns into a
    // huge number in the cast, fails the size test and gives a required power of 0, as does a
    // fight without stored values.
    const auto floor = static_cast<std::size_t>(GameProgressManager::Instance()->FightIndex());
    return HintAfterDefeat(floor < floors.size() ? floors[floor].FloorRequiredPower : 0, parameter);
}

ABTestingGetAllGearsRVConfig& TowerMode::GetAllGearsRVConfig() const {
    return *GetRemoteConfiguration<ABTestingGetAllGearsTowerModeRVConfig>();
}

ABTestingGetBestGearRVConfig& TowerMode::GetBestGeasRVConfig() const {
    return *GetRemoteConfiguration<ABTestingGetBestGearTowerModeRVConfig>();
}

}  // namespace ombrik
