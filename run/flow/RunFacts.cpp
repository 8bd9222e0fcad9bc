/*
 * Collects a snapshot of the run for analytics. FactsOfRun asks the mode, the bookkeeping managers
 * and the blessings, and adds the gears by way of FactsOfBoard if there is a board. Nothing is
 * kept between calls, so each answer shows the moment of asking.
 */
#include "run/flow/RunFacts.h"

#include "actions/blessings/BlessingsService.h"
#include "battlefield/units/TroopController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearSpinnerController.h"
#include "board/grid/ScriptableGridData.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/pieces/ScoreGears.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "items/definitions/ScriptableGear.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

namespace {

// The class of the gear decides which of the later fields are filled. The others keep their
// defaults, such as a multiplier of 1 or no production at all.
BoardGearFacts FactsOf(GearController& gear) {
    BoardGearFacts facts{.Number = gear.InstanceId(),
                         .Id = gear.ScriptableGear ? gear.ScriptableGear->Id : ItemNames::UNDEFINED,
                         .Power = gear.Power(),
                         .MergeTier = gear.MergeModule().MergeTier(),
                         .IsSpinner = dynamic_cast<GearSpinnerController*>(&gear) != nullptr,
                         .IsConnected = gear.VariableStateModule().IsAttachedToSpinner()};
    // These tests don't exclude each other, so one gear can fill several fields.
    if (dynamic_cast<const GearSpawnerController*>(&gear))
        facts.ProductionRequirement = gear.GearData.ProductionRequirement;
    if (const auto* spawner = dynamic_cast<const GearTroopSpawnerController*>(&gear))
        facts.Production = spawner->ActualProductionOutput();
    if (const auto* multiplier = dynamic_cast<const MultiplierGearController*>(&gear))
        facts.Multiplier = multiplier->MultiplierData.MultiplierValue;
    // The bonus and the penalty depend on the name of the class, so renaming such a class silently
    // drops its number from the reports.
    const std::string& kind = gear.GetType().Name();
    const float addition = gear.GearData.ProductionAddition;
    if (kind.starts_with("GearProduction")) facts.ProductionBonus = addition;
    // The number keeps its sign: an addition of -1 is reported as a penalty of -1, not 1.
    if (kind == "GearNegativeOneController" || kind == "GearBreakableController")
        facts.ProductionPenalty = addition;
    return facts;
}

}  // namespace

std::vector<BoardGearFacts> FactsOfBoard(const GearGridController& board) {
    std::vector<BoardGearFacts> gears;
    board.ForEachGear([&](GearController& gear) {
        // Gears that aren't initialized yet are left out, so the list can be shorter than the
        // number of gears on the board.
        if (gear.IsInitialized()) gears.push_back(FactsOf(gear));
    });
    return gears;
}

// Needs a run in progress, since the mode and both managers are used without a check. The board
// may be missing; then Board and CustomLayout stay empty.
RunFacts FactsOfRun() {
    const auto mode = CurrentMode();
    const auto stats = GameWorldStatsManager::Instance();
    RunFacts facts{
        .MacroLevel = mode->GetProgressionLevel(),
        .FightIndex = GameProgressManager::Instance()->FightIndex(),
        .Coins = static_cast<double>(stats->Coins()),
        .TotalDamage = stats->GetTotalDamage(),
        .DamagePerSecond = stats->GetDamagePerSecond(),
        .DelayBeforeAttack = stats->GetAverageDelayBeforeAttack(),
        .FightDuration = stats->GetFightDuration(),
        .TroopsSpawned = static_cast<float>(stats->GetTotalTroopsSpawned()),
        .SpellsSpawned = stats->GetTotalSpellsSpawned(),
        .PlayerHealthLost = stats->DamageLastTurn(),
        .Blessings = BaseGameContext::Get<BlessingsService>()->GetActiveBlessingsAnalyticsString()};
    // A mode without this module adds nothing, and ModeProperties keeps its default.
    if (const auto module = mode->TryGetModuleOfType<IAnalyticsModeModule>())
        facts.ModeProperties = module->CollectExtraEventData();
    if (const auto board = GearGridController::Instance()) {
        facts.Board = FactsOfBoard(*board);
        if (const auto layout = board->CustomLevelGrid()) facts.CustomLayout = layout->Name();
    }
    return facts;
}

}  // namespace ombrik
