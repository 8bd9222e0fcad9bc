/*
 * Runs a test board with a shop and fights, steered by a plan in a file-level variable, so that it
 * can be set before the scene exists. The first frame hands out coins, enters the store phase and
 * fills the slots; with a board file it also seeds the shared random numbers and starts a routine
 * that places the drawn board. That routine can start a second one, which fights for 60 seconds of
 * Clock time, watches what the spawners release, and leaves a table in `outcome`.
 */
#include "debug/scenes/Workshop.h"

#include <fmt/format.h>

#include <cmath>
#include <deque>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopHelper.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/production/GearSpawnerController.h"
#include "common/names/ItemNamesHelper.h"
#include "common/utility/MiscUtility.h"
#include "debug/scenes/BattleText.h"
#include "debug/scenes/ReleaseCount.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Gear.h"
#include "items/gears/GearService.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/shop/GearStoreSlot.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {

DESCRIBE(Workshop, _coinsText, _spawner, Fight, Shop, Reroll)

namespace {

constexpr int StartCoins = 100;

Workshop::Plan plan;
std::string outcome;
// Both variables are static and outlive the scene, so this hook is what puts them back to their
// initial state.
const ResetHook reset([] {
    plan = {};
    outcome.clear();
});

// With --data the gears of that account are used, with their abilities.
std::shared_ptr<Gear> OwnOrNew(const ScriptableGear& kind) {
    // An owned gear is handed out as the same shared object, not as a copy.
    for (const auto& gear : GetGearService()->Inventory())
        if (gear->Id() == kind.Id) return gear;
    return kind.AsGear(1, 1);
}

}  // namespace

void Workshop::Prepare(Plan newPlan) { plan = std::move(newPlan); }
const std::string& Workshop::Outcome() { return outcome; }

void Workshop::OnFirstFrame() {
    // Seeded before Reroll, so that the first offers are already drawn from the plan's seed.
    if (!plan.BoardFile.empty()) Random::Shared().Seed(static_cast<std::uint64_t>(plan.Seed));
    const auto purse = GameWorldStatsManager::Instance();
    // Subscribed before the starting coins are collected, so that the text doesn't miss that
    // change.
    purse->OnCoinsChanged.Add(this, &Workshop::ShowCoins);
    purse->CollectCoins({}, StartCoins, CoinSource::GENERIC);
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Reroll();
    // IsMeasured is read in PlaceBoard, so without a board file it has no effect.
    if (!plan.BoardFile.empty()) StartRoutine(PlaceBoard());
}

Routine Workshop::PlaceBoard() {
    const auto grid = GearGridController::Instance();
    // The gears can only be placed on a grid that has been initialised; one more frame passes
    // before they are.
    co_await wait::Until([grid] { return grid->DidInitialize(); });
    co_await wait::NextFrame();
    BoardText::Place(*grid, plan.Board, plan.BoardFile);
    if (plan.IsMeasured) StartRoutine(Measure());
}

Routine Workshop::Measure() {
    // A deque doesn't move its elements when it grows at the end, so each count stays at its
    // address.
    std::deque<ReleaseCount> counts;
    co_await wait::Seconds(0.5);
    GearGridController::Instance()->ForEachGear([&](GearController& gear) {
        if (auto* spawner = gear.As<GearSpawnerController>()) counts.emplace_back(*spawner);
    });
    Fight();
    // Fight has sent the first wave. Whenever the enemy side is found empty, another one follows,
    // until the minute is over.
    for (const double start = Clock::Time(); Clock::Time() - start < 60;) {
        co_await wait::NextFrame();
        for (ReleaseCount& count : counts) count.Watch();
        // Spells are only released if there is an enemy.
        if (TroopHelper::GetAllyTroops(false).empty()) SendEnemies();
    }
    std::string report = "row  cell  gear                  promised  counted  possible\n";
    for (const ReleaseCount& count : counts) {
        const auto& spawner = count.Spawner();
        // A spawner that is gone or has left its peg by now gets no row.
        if (!spawner || !spawner->CurrentPeg()) continue;
        const Cell cell = spawner->CurrentPeg()->Cell;
        std::string name = NameOf(spawner->gearName);
        if (name.starts_with("Gear")) name.erase(0, 4);
        const auto [least, most] = count.Possible();
        // Rows and cells are printed from 1: X 0 and Y 2 become row 3, cell 1. The bounds are
        // narrowed to whole releases, so 2.3 and 4.7 give "3 to 4", and a negative lower bound
        // becomes 0.
        report += fmt::format(
            "{:>3}  {:>4}  {:<20}  {:>8.1f}  {:>7}  {}\n", cell.Y + 1, cell.X + 1, name, count.Promised(),
            count.Counted(),
            count.HasChanged()
                ? "(the board has changed)"
                : fmt::format("{} to {}", std::max(ToInt(std::ceil(least)), 0), ToInt(std::floor(most))));
    }
    outcome = std::move(report);
}

// The cast drops the fraction: 12.9 coins are shown as 12.
void Workshop::ShowCoins(float coins) { _coinsText->SetText(std::to_string(static_cast<int>(coins))); }

void Workshop::Fight() {
    const auto state = GameStateManager::Instance();
    // A second press during combat would otherwise send another wave.
    if (state->CurrentGameState() == GameState::Combat) return;
    state->SetGameState(GameState::Combat);
    SendEnemies();
}

// Sends one whole wave of the plan's battle, of which only the enemies are used. The position is
// asked for again for each unit, so a group of 8 makes 8 requests.
void Workshop::SendEnemies() {
    const auto side = TroopHelper::GetCharacterManager(false);
    for (const auto& units : BattleText::Parse(plan.Battle).Enemies) {
        for (int i = 0; i < units.Num; ++i)
            _spawner->Spawn(units, false, side->GetSpawnPositionAwayFromLast());
    }
}

void Workshop::Shop() {
    GameStateManager::Instance()->SetGameState(GameState::Store);
    TroopHelper::GetCharacterManager(false)->ClearNow(false);
    TroopHelper::GetCharacterManager(true)->OnFightFinished();
}

void Workshop::Reroll() {
    auto gears = Assets::LoadAll<ScriptableGear>("items");
    // Keeps the gears that have a controller, an entry in the balancing data and a cost other than
    // 0.
    std::erase_if(gears, [](const auto& gear) {
        const auto* numbers = GetDataProvider()->Gears().template TryGet<GearComponent>(gear->Id);
        return !gear->HasGearController() || !numbers || numbers->Cost == 0;  // some gears can't be bought
    });
    for (const auto& slot : PurchaseShopController::OpenShop()->Slots()) {
        if (const auto old = slot->GearDisplay()) {
            // The old gear is detached from its slot before its object is destroyed.
            old->SetCurrentGearHolder(nullptr);
            Destroy(old->Owner());
        }
        // Not created inside the slot, which is inactive while a gear is sold: objects in it wouldn't be initialised.
        const auto kind = MiscUtility::GetRandom(gears);
        kind->InstantiateGear(OwnOrNew(*kind), nullptr)->SetCurrentGearHolder(slot);
    }
}

}  // namespace ombrik
