/*
 * Makes one endless fight for each floor of the run and works out how strong its enemies are. A
 * fight gets its enemies and a list of rule components from the floor's data; the power is set on
 * the finished fights in a second step. That step also keeps its intermediate values, which the
 * developer text and the mode's hints after a defeat read later. Fights, stored values and the
 * list of next floors are matched by position, so their order must stay the same.
 */
#include "modes/tower/TowerFightModeModule.h"

#include <algorithm>

#include "common/utility/UsefulExtensions.h"
#include "framework/RemoteConfigService.h"
#include "items/NumberExtension.h"
#include "items/gears/GearService.h"
#include "modes/tower/TowerEnvironment.h"
#include "modes/tower/TowerMode.h"
#include "modes/tower/TowerModeService.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/flow/WaveImplementations.h"
#include "run/generation/FightGeneratorService.h"
#include "run/generation/ScriptableLevel.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

std::vector<std::shared_ptr<FightDetail>> TowerFightModeModule::GetAllFights() {
    std::vector<std::shared_ptr<FightDetail>> fights;
    // The number of fights made so far serves as the wave: floors 10, 11 and 12 become waves 0, 1
    // and 2.
    for (const int floor : GetTowerModeService()->GetNextFloorIndexes())
        fights.push_back(GenerateWave(static_cast<int>(fights.size()), floor));
    return fights;
}

std::unique_ptr<IWaveImplementation> TowerFightModeModule::GetWaveImplementation() const {
    return std::make_unique<TowerWaveImplementation>();
}

// The floor selects the tower's data for this fight, while the wave, its place in the run, selects
// the structure, the spawn modifier and the seed.
std::shared_ptr<FightDetail> TowerFightModeModule::GenerateWave(int wave, int floor) const {
    const auto service = GetTowerModeService();
    const auto& data = service->GetFloorData(floor);
    const auto level = _mode.GetLevelOn();
    const auto fight = std::make_shared<FightDetail>(data.CoinReward, wave);
    fight->IsEndless = true;
    // There must be a structure to pick from; without one the fight keeps its default.
    if (!level->allStructures.empty())
        fight->Structure = UsefulExtensions::GetClamped(level->allStructures, wave);
    fight->AddExtraFightRules(GetFightExtraRules(floor));

    // A local that is handed on by pointer below, so it has to stay alive until DrawEnemies
    // returns.
    const auto troops =
        FightGeneratorService::GenerateTroopDictionary(*service->GetTroopSetSo(data.TroopSetIndex));
    FightGeneratorService::DrawEnemies(
        *fight,
        {.LevelPercent = 1,
         .DifficultyProfile = level->difficultyProfile,
         .EnemySpawnModifier =
             _mode.GetDifficultySettings().GetEnemySpawnModifier(_mode.GetProgressionLevel(), wave),
         .Seed = FightGeneratorService::SeedOf(*level, wave),
         .TroopDictionary = &troops,
         .DefaultTroopCategory = TroopCategory::Grunt},
        GetRemoteConfiguration<WaveGenerationConfig>()->AllowElites);
    return fight;
}

std::vector<std::shared_ptr<const IFightComponent>> TowerFightModeModule::GetFightExtraRules(
    int floor) const {
    const auto service = GetTowerModeService();
    const auto& data = service->GetFloorData(floor);
    // May be null when the fights are made before the backdrop exists. The structure's offset is
    // then 0 instead of the move range.
    const auto tower = TowerEnvironmentHandler::Current();
    // The wave event component holds a plain pointer to the mode, so the mode must outlive these
    // rules. Through it each wave's result reaches UpdateProgression, which saves the progress.
    return {
        std::make_shared<FightSpawningComponent>(data.InitialDelay, data.DelayPerWave,
                                                 Vec2{data.DelayBetweenEnemyMin, data.DelayBetweenEnemyMax}),
        std::make_shared<FightEnemyPowerComponent>(data.InitialEnemyPowerPerWaveMultiplier,
                                                   data.EnemyPowerPerWaveIncrement),
        std::make_shared<StructureHealthMultiplierComponent>(data.PortalHealthMultiplier),
        // The player stays in place and the next floor moves to him, so the portal has to move with it.
        std::make_shared<StructureParentComponent>(
            [] {
                // Looked up again on each call instead of captured, so the structure gets the
                // backdrop of that moment, even if there was none when the rules were made.
                const auto tower = TowerEnvironmentHandler::Current();
                return tower ? tower->Root() : nullptr;
            },
            Vec3{0, tower ? tower->MoveRange() : 0, 0}),
        std::make_shared<FightShopComponent>(data.PremiumShop),
        std::make_shared<FightWaveEventComponent>(
            [mode = &_mode](CompletionStatus status, int wave) { mode->UpdateProgression(status, wave); }),
        std::make_shared<FightCameraTransitionComponent>(Vec3{1, 0, 0}, 0,
                                                         std::make_shared<TowerEnvironmentTransition>()),
        std::make_shared<FightCheckpointComponent>(data.IsCheckpoint),
        std::make_shared<EnemiesWaveSpawnComponent>(
            service->GetTroopSetSo(data.TroopSetIndex),
            service->GetCurrentChapterData().TroopSetEvolutionWaveSample, data.InitialNumberOfEnemiesPerWave,
            data.NumberOfEnemiesPerWaveIncrement),
    };
}

// Sets each fight's power between a minimum and a maximum, depending on how far the player's gear
// falls short. For example, a total of 1000 plus a floor value of 200 requires 1200. With 8 cards
// and a ratio of 2 the base is 75; factors of 0.8 and 1.5 give a minimum of 60 and a maximum of
// 90. A player with 1100 lacks 100, which against a threshold of 400 is a weakness of 0.25, so the
// power is 67.5.
GearPowerRange TowerFightModeModule::CalculateWavesPower(
    const IMode& mode, const std::vector<std::shared_ptr<FightDetail>>& fights) {
    // Returns before the stored values are cleared, so those of the last calculation remain.
    if (fights.empty()) return {};
    const auto& difficulty = _mode.GetDifficultySettings();
    const auto gears = GetGearService();
    const auto* deck = gears->Deckbuilding().CurrentDeck();
    // At least 1, because the required power is divided by it and there may be no deck, or an
    // empty one.
    const auto cards = static_cast<double>(std::max<std::size_t>(1, deck ? deck->GetDeck().size() : 0));
    const auto floors = GetTowerModeService()->GetNextFloorIndexes();
    // Cleared so that entry i belongs to fight i; TowerMode::ShouldShowFailHints looks values up
    // by fight index.
    _balancingValues.clear();
    for (int i = 0; i < std::ssize(fights); ++i) {
        // The call to at(i) throws if there are more fights than next floors, and so guards the
        // plain indexing below it.
        BalancingValues values{.Top8GearsPower = difficulty.GetTotalPower(),
                               .CurrentPlayerGearPower = gears->GetTotalPower(),
                               .FloorXMultiplier = difficulty.GetFightPowerMultiplier(0, floors.at(i)),
                               .FloorXMinPowerMultiplier = difficulty.GetMinimumGearPower(floors[i]),
                               .FloorXMaxPowerMultiplier = difficulty.GetMaximumGearPower(floors[i]),
                               .EnemyPowerRatio = difficulty.GetEnemyPowerRatio()};
        // FloorXMultiplier is an amount to add here, not a factor.
        values.FloorRequiredPower = values.Top8GearsPower + values.FloorXMultiplier;
        values.BaseEnemyPower = values.FloorRequiredPower / cards / values.EnemyPowerRatio;
        values.FloorXMinEnemyPower = values.FloorXMinPowerMultiplier * values.BaseEnemyPower;
        // Builds on the minimum, not on the base power, so a factor of 1 makes both ends equal.
        values.FloorXMaxEnemyPower = values.FloorXMaxPowerMultiplier * values.FloorXMinEnemyPower;
        const double missing = values.FloorRequiredPower - values.CurrentPlayerGearPower;
        // 0 when the player has the required power or more, and capped at 1 once the shortfall
        // reaches the threshold. Where the maximum is above the minimum, a weaker player meets
        // stronger enemies.
        const double weakness = missing <= 0 ? 0 : std::min(1.0, missing / difficulty.PowerThreshold());
        values.FinalFightPower =
            values.FloorXMinEnemyPower + (values.FloorXMaxEnemyPower - values.FloorXMinEnemyPower) * weakness;
        fights[i]->SetPower(values.FinalFightPower);
        _balancingValues.push_back(values);
    }
    // The returned range is for the mode's progression level, not for the single floors above.
    const int level = mode.GetProgressionLevel();
    return {difficulty.GetMinimumGearPower(level), difficulty.GetMaximumGearPower(level)};
}

// Leaves out floors that have been won.
std::string TowerCheatWaveInfoModeModule::GenerateGameplayInfo() const {
    // Relies on TowerMode registering a TowerFightModeModule as its fight module.
    const auto fights = CurrentMode()->TryGetModuleOfType<IFightModeModule>().As<TowerFightModeModule>();
    const auto& values = fights->BalancingValuesPerFloor();
    const auto floors = GetTowerModeService()->GetNextFloorIndexes();
    // The stored values date from the last calculation, but the floors are read now, so the
    // lengths can differ.
    const auto count = std::min(values.size(), floors.size());
    std::string info;
    const auto add = [&](const char* label, double value) {
        info += label + NumberExtension::Format(value, 1) + "\n";
    };
    for (std::size_t i = 0; i < count; ++i) {
        // Both lists are aligned at their ends: with 5 values and 3 floors, the first floor goes
        // with values[2].
        const BalancingValues& floor = values[values.size() - count + i];
        // Floors count from 0 in the data and from 1 in the text.
        info += Format("[\nFLOOR: {0}\n", floors[floors.size() - count + i] + 1);
        add("Snapshot: ", floor.Top8GearsPower);
        add("Player Gear Pw: ", floor.CurrentPlayerGearPower);
        add("Floor Req Pw: ", floor.FloorRequiredPower);
        // These bypass add, which formats with 1, to show four decimals.
        info += Format("Floor Inc: {0:F4}\n", floor.FloorXMultiplier) +
                Format("Floor Min Mul: {0:F4}\n", floor.FloorXMinPowerMultiplier) +
                Format("Floor Max Mul: {0:F4}\n", floor.FloorXMaxPowerMultiplier);
        add("E Pw Ratio:  ", floor.EnemyPowerRatio);
        add("Base E Pw:  ", floor.BaseEnemyPower);
        add("Floor E Min Pw:  ", floor.FloorXMinEnemyPower);
        add("Floor E Max Pw:  ", floor.FloorXMaxEnemyPower);
        add("Final Fight Pw: ", floor.FinalFightPower);
        info += "]\n  \n";
    }
    return info + "\n";
}

}  // namespace ombrik
