/*
 * Lays out small boards from drawings in a workshop scene and returns as text what gears cost,
 * release and do in a fight, what abilities change, and what blessings change. One scene serves
 * for everything, so each part places its own drawing first, and undoes or waits out what it
 * started before the next one reads the board. The strength of units is read in one way
 * throughout, from a unit made for the purpose and destroyed at once. The scene must be open
 * before any of this is called.
 */
#include "playtest/seen/SeenGears.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>

#include "actions/blessings/BlessingsService.h"
#include "actions/perks/APerkSO.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/gear/GearController.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearStatModule.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/ItemNames.h"
#include "debug/scenes/Workshop.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableGear.h"
#include "items/definitions/ScriptableTroop.h"
#include "persistence/records/BlessingData.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/data/DateTime.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/Preferences.h"
#include "playtest/players/Hand.h"
#include "playtest/seen/BoardWords.h"
#include "playtest/seen/Rounded.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "trials/AbilityUses.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Steps the game frame by frame. Half a frame is taken off because the sum of frames is inexact:
// with frames of 0.1, eight of them add up to slightly less than 0.8, and a plain comparison would
// take a ninth.
void Wait(double seconds) {
    for (double passed = 0; passed < seconds - Hand::Frame / 2; passed += Hand::Frame)
        Engine::Step(Hand::Frame);
}

// A board without a run around it.
void OpenWorkshop() {
    // The time is fixed before the scene loads, so that nothing in it starts by another clock. It
    // stands still from then on, however many frames are stepped.
    constexpr int firstFrame = 400;            // whatever the start has to do
    Preferences::SetText("TimeServers", " ");  // asks no servers for the time
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(1'773'144'000); });
    Scenes::Load("Workshop");
    // Both must hold: the grid has to exist, and the start needs its frames even if the grid is
    // there sooner.
    while (!GearGridController::Instance() || Clock::FrameCount() < firstFrame) {
        tasks::FinishWork();
        Engine::Step(Hand::Frame);
    }
}

GearGridController& Board() { return *GearGridController::Instance(); }

// What a gear there would release, and how strong its units are.
std::string TellTroops(Cell cell) {
    // The cell must hold a gear that spawns troops. The callers name only cells where their
    // drawings have a Caveman.
    const auto spawner = Board().AllPegs[cell]->GearDisplay().As<GearTroopSpawnerController>();
    const auto unit =
        spawner->troop->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None, {});
    // Raised by hand, as the gear hasn't released this unit: whatever listens there can change the
    // unit before its stats are read.
    spawner->CharacterSpawned.Raise(*unit);
    const auto stat = [&](StatNames name) { return Rounded(unit->StatsModule->GetStatValue(name)); };
    const std::string text = fmt::format("{} with damage {}, health {}", TextsInWorld(*spawner->Owner()),
                                         stat(StatNames::DAMAGE), stat(StatNames::HEALTH));
    // Must not stay on the stage, where it would take part in the fight that follows.
    DestroyNow(unit->Owner());
    return text;
}

// What the gear in the middle costs and promises, and what it does in a fight.
std::string TellMiddle(const std::string& drawing) {
    // The same seed for each gear, so that the numbers don't depend on which gears came before.
    Random::Shared().Seed(1);
    BoardText::Place(Board(), drawing);
    Wait(0.5);
    // Column 2 of row 0, the third word of the drawing's first line.
    const auto gear = Board().AllPegs[{2, 0}]->GearDisplay();
    const auto& purchase = gear->PurchaseModule();
    std::string text = fmt::format("sold for {}", purchase.SellValue());
    if (purchase.Cost() > 0) text = fmt::format("costs {}, ", purchase.Cost()) + text;
    if (const std::string numbers = TextsInWorld(*gear->Owner()); !numbers.empty())
        text += ", shows " + numbers;
    // Only the drawing for gears that aren't collected has a second row, with a Caveman in column
    // 2. He is read before the counting starts, so the unit made for it isn't counted below.
    if (Board().NumberRows() > 1) text += ", a Caveman beside it " + TellTroops({2, 1});
    int released = 0;
    std::map<std::string, int> called;
    // Declared after the counters that the listeners write to, so that they are cut off before
    // those are gone. They are connected before the fight, or its first releases would be missed.
    ScopedConnection releases, arrivals;
    if (const auto spawner = gear.As<GearSpawnerController>())
        releases = spawner->OnObjectSpawned.Add(
            [&](GearSpawnerController&, const Ref<SceneObject>&) { ++released; });
    // Counts all units on the player's side by kind, also those of the gears around, while the
    // other counter takes only what the middle gear releases.
    arrivals = TroopHelper::GetCharacterManager(true)->OnCharacterSpawned.Add(
        [&](const TroopController& unit) { ++called[unit.Troop->Asset::Name()]; });
    const int coins = GameWorldStatsManager::Instance()->Coins();
    const auto workshop = Scenes::FindFirst<Workshop>();
    workshop->Fight();
    double damage = 0;
    // Enough health that enemies should outlast the fight, as one that is gone can't be asked what
    // it lost. One left with 9,400 of 10,000 adds 600.
    for (const auto& enemy : TroopHelper::GetAllyTroops(false)) enemy->HealthController->Initialize(10'000);
    Wait(8);
    for (const auto& enemy : TroopHelper::GetAllyTroops(false))
        if (enemy) damage += enemy->HealthController->MaxHealth() - enemy->HealthController->Health();
    // What the gear releases after the fight no longer counts, while arrivals are counted until
    // the end.
    releases = {};
    if (released > 0) text += fmt::format(", releases {}", released);
    if (damage > 0) text += fmt::format(", damage {}", Rounded(damage));
    workshop->Shop();
    Wait(4);  // until all units are gone
    for (const auto& [kind, number] : called) text += fmt::format(", {} {}", number, kind);
    // From before the fight until after the return to the shop, so coins paid on that return are
    // included.
    if (const int earned = GameWorldStatsManager::Instance()->Coins() - coins; earned != 0)
        text += fmt::format(", coins {:+}", earned);
    // The reference is empty by now if the fight or the return has used up the gear.
    return text + (gear ? "" : ", gone") + "\n";
}

// What an ability changes that helps no unit: the price of its gear, its luck, and what the board promises.
std::string TellHelp(const GearPerkSO& ability) {
    // The ability is given to the Caveman in the middle. The ones above and beside him show
    // whether it reaches further.
    BoardText::Place(Board(),
                     "Spinner ProductionTwo Caveman ProductionTwo Spinner\n"
                     "ProductionTwo Caveman Caveman Caveman ProductionTwo\n"
                     "Spinner ProductionTwo Caveman ProductionTwo Spinner");
    Wait(0.5);
    const auto gear = Board().AllPegs[{2, 1}]->GearDisplay();
    const auto look = [&] {
        std::vector<std::string> facts{fmt::format("costs {}", gear->PurchaseModule().Cost()),
                                       fmt::format("luck {} %", gear->Luck())};
        for (const auto& [name, cell] :
             {std::pair("itself", Cell{2, 1}), {"above", {2, 0}}, {"beside", {1, 1}}})
            facts.push_back(fmt::format("{} {}", name, TellTroops(cell)));
        return facts;
    };
    const auto usual = look();
    std::string text = fmt::format("{}\n  without it: {}\n", ability.GetTitle(0), fmt::join(usual, ", "));
    // Each level is applied, read and taken back, so that it is compared with the bare board and
    // not with the level before.
    for (int level = 0; level < std::ssize(ability.Levels); ++level) {
        const auto parameters = ability.CreateParameters();
        parameters->SetParameter(SkillSystemData().Gear, gear);
        const auto actions = std::make_shared<ActionSequenceRunner>(
            ability.GetActions(level), LiveContext{{gear, gear, &gear->StatsModule()}, parameters},
            ability.Name());
        Run(actions);
        Wait(0.5);
        auto changed = look();
        // Keeps only facts that read differently: with "costs 3" before and "costs 2" now, just
        // the latter stays. As the stats are rounded to two digits, damage going from 10.2 to 10.4
        // reads 10 both times and isn't told.
        std::erase_if(changed,
                      [&](const std::string& fact) { return std::ranges::find(usual, fact) != usual.end(); });
        text += fmt::format("  {}: {}\n", ability.GetDescription(level), fmt::join(changed, ", "));
        // Undone before the wait, which gives the board time to settle before the next level is
        // read.
        Cancel(actions);
        actions->Cleanup();
        Wait(0.5);
    }
    return text;
}

// Reads the same Caveman and the player's hearts under one blessing at a time. The wait at the
// start of each look lets the new blessing take hold and the former one wear off.
std::string TellBlessings() {
    BoardText::Place(Board(), "Spinner ProductionTwo Caveman Spinner");
    const auto look = [] {
        Wait(0.5);
        return fmt::format("{}, {} hearts", TellTroops({2, 0}),
                           GameWorldStatsManager::Instance()->MaxHealth());
    };
    std::string text = "Without a blessing: " + look() + "\n";
    for (const BlessingType type : BlessingsService::Types) {
        BlessingData& blessing = GetBlessingsService()->GetBlessingData(type);
        GetBlessingsService()->ActivateBlessing(blessing);
        text += fmt::format("{}: {}\n",
                            GetBlessingsService()->GetBlessingDefinition(type)->GetLocalizedName(), look());
        // Ends the blessing by its timer, or it would still count when the next one is read.
        blessing.Timer->Complete();
    }
    return text;
}

}  // namespace

// The data folder is set before the workshop opens, so that what the game stores goes to the
// temporary folder.
std::string TellGears() {
    const TemporaryFolder home;
    Files::SetDataFolder(home / "player");
    OpenWorkshop();
    std::string text;
    for (const auto& kind : Assets::LoadAll<ScriptableGear>("items")) {
        const std::string name = WordFor(kind->Id);
        if (!kind->HasGearController() || kind->Path().starts_with("items/EnemyGears")) continue;
        const auto row = [](const std::string& gear) {
            return "Spinner ProductionFive " + gear + " Spinner";
        };
        text += name + ": ";
        // A collected gear is told twice, alone and as "*2". Any other is told once, with a
        // Caveman in the row below who shows what it does for its neighbours.
        if (kind->IsCollected())
            text += TellMiddle(row(name)) + "  merged: " + TellMiddle(row(name + "*2"));
        else  // it may help others
            text += TellMiddle(row(name) + "\n. . Caveman .");
    }
    for (const auto& ability : Assets::LoadAll<GearPerkSO>("items/Abilities"))
        if (IsForShops(ability->Id) || IsForBoards(ability->Id)) text += TellHelp(*ability);
    return text + TellBlessings();
}

}  // namespace ombrik
