/*
 * Computes what spawners would release per second if the board were laid out differently, and
 * shows the result on the gears. Gears are exchanged, sold or merged in a BoardLayout, so the pegs
 * themselves stay as they are. SpawnersOf does the calculation for both entry points:
 * ForecastSpawners returns its list, while ShowForecast picks the layout by the kind of drop,
 * gives each spawner its number and puts the total change on a label. The held gear and that label
 * are remembered between calls.
 */
#include "board/production/BoardForecast.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearMergeModule.h"
#include "board/pieces/BoostController.h"
#include "board/pieces/GearBoostController.h"
#include "board/pieces/ProgressGears.h"
#include "board/production/GearSpawnerController.h"
#include "board/production/ProductionChangeLabel.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

using Tell = std::function<void(GearSpawnerController& spawner, float production)>;

Ref<GearController> heldLast;         // by the player
Ref<ProductionChangeLabel> sumLabel;  // above that gear, and a part of it

// All boosts that a gear would have there: it carries only one of each kind.
float BoostAt(const GearGridController& board, const BoardLayout& layout, Cell cell,
              const GearSpawnerController& gear) {
    // This boost belongs to the place, so it is read from the target peg and not from what the
    // gear recorded where it stands now.
    float sum = board.AllPegs[cell]->ProductionBoost();
    std::vector<const Type*> carried;
    const auto carry = [&](const Ref<BoostController>& boost) {
        // Boosts are of one kind if they share a type, and the first one found wins: two of the
        // same type worth 0.5 each add 0.5, not 1.
        if (!boost || std::ranges::find(carried, &boost->GetType()) != carried.end()) return;
        carried.push_back(&boost->GetType());
        sum += boost->ProductionBoost();
    };
    // The recorded modifiers describe the present neighbourhood. Entries of pegs are skipped
    // because the target peg is already in the sum. Boosts whose giver is in the layout are left
    // to the loop over the sides, which checks whether the two would still touch.
    for (const auto& [source, value] : gear.ExternalProductionModifiers()) {
        const auto boost = source.As<BoostController>();
        if (!boost && !source.As<GearPeg>()) sum += value;
        if (boost && boost->Giver && !layout.Has(*boost->Giver)) carry(boost);
    }
    for (const Cell side : Cell::Sides) {
        const Cell next = cell + side;
        auto* const other = board.AllPegs.Contains(next) ? layout.GearAt(next) : nullptr;
        const auto* helper = other ? other->As<GearBoostController>() : nullptr;
        if (helper) carry(helper->BoostFor(gear));
    }
    return sum;
}

// While it lives, heavy gears turn or stand still as the strength of that layout would make them.
class HeavyGears {
public:
    // Settle returns what the destructor needs to put the gears back, so an instance must live as
    // long as the calculation.
    explicit HeavyGears(const BoardLayout& layout) : _all(GearHeavyController::Settle(layout)) {}
    ~HeavyGears() {
        for (const auto& each : _all) each.Gear->LetTurn(each.Turned);
    }
    // A copy would put the gears back a second time.
    HeavyGears(const HeavyGears&) = delete;

private:
    const std::vector<GearHeavyController::Standing> _all;
};

std::vector<SpawnerForecast> SpawnersOf(const GearGridController& board, const BoardLayout& layout) {
    std::vector<SpawnerForecast> spawners;
    // Has to come before the chains, so that they are built while the heavy gears are set for this
    // layout. Being declared first, it is also destroyed last.
    const HeavyGears heavyGears(layout);
    const GearChains chains(layout, GearSpawnerController::ChainsThatCount());
    // Cells start at 0, so a gear that was put at {-1, -1} gets no forecast.
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            auto* found = layout.GearAt({x, y});
            auto* const spawner = found ? found->As<GearSpawnerController>() : nullptr;
            if (!spawner) continue;
            // Follows RefreshExternalProductionMultiplier in the spawner: boosts of 0.5 and 0.25
            // give 1.75, and a negative total ends at 1.
            const float boost = 1 + BoostAt(board, layout, {x, y}, *spawner);
            spawners.push_back(
                {*spawner, *board.AllPegs[{x, y}],
                 spawner->Calculate(chains.At({x, y}), std::max(boost, 1.0f)).SpawnsPerSecond});
        }
    }
    return spawners;
}

void ForEachSpawner(const GearGridController& board, const BoardLayout& layout, const Tell& tell) {
    for (const auto& [spawner, peg, production] : SpawnersOf(board, layout)) {
        // SpawnersOf lists frozen gears too, but they release nothing now and so get no number.
        if (!spawner.LockModule().IsFrozen()) tell(spawner, production);
    }
}

// The board after an exchange of the gear and whatever stands on that peg.
BoardLayout Exchanged(const GearGridController& board, GearController& gear, const GearPeg& peg) {
    BoardLayout layout(board.AllPegs);
    layout.Put(peg.Cell, &gear);
    // The gear from the peg moves to the old place, and an empty peg leaves that place empty. A
    // gear from outside the board has no old place, so the other one drops out of the layout.
    if (const auto from = gear.CurrentPeg(); from && from->Cell != peg.Cell)
        layout.Put(from->Cell, peg.GearDisplay().Get());
    return layout;
}

void ForEachSpawnerAfter(const GearGridController& board, GearController& held, PlacementResult drop,
                         const Ref<GearPeg>& peg, const Tell& tell) {
    // With a peg, whatever is not a merge counts as an exchange.
    if (peg && drop != PlacementResult::Merge)
        return ForEachSpawner(board, Exchanged(board, held, *peg), tell);
    BoardLayout layout(board.AllPegs);
    if (const auto from = held.CurrentPeg()) layout.Put(from->Cell, nullptr);
    // Off the grid it produces nothing, yet the layout still has it, so BoostAt no longer carries
    // on the boosts that it gave.
    if (drop == PlacementResult::Sell) layout.Put({-1, -1}, &held);  // takes its boosts along
    if (!peg) return ForEachSpawner(board, layout, tell);
    // Needs a gear on the peg. The merged gear is handed only to the callback, so the layout is
    // completed and calculated in there.
    held.MergeModule().TryOut(*peg->GearDisplay(), [&](GearController& merged) {
        layout.Put(peg->Cell, &merged);
        ForEachSpawner(board, layout, tell);
    });
}

// Adds numbers that are already rounded, as ShowForecast does for the time after the drop, so that
// both sums are comparable.
float SumOnBoard(const GearGridController& board) {
    float sum = 0;
    board.ForEachGear([&](GearController& gear) {
        const auto* spawner = gear.As<GearSpawnerController>();
        if (spawner && spawner->IsActiveProducer()) sum += spawner->RoundedDisplayValue();
    });
    return sum;
}

void ShowChange(const GearGridController& board, const GearController& held, const Ref<GearPeg>& peg,
                float change) {
    // The label hangs on the held gear, so another gear needs a new one.
    if (sumLabel && sumLabel->Owner()->Parent() != held.Owner()) Destroy(sumLabel->Owner());
    if (!sumLabel || sumLabel->Owner()->Parent() != held.Owner())
        sumLabel = Instantiate(Assets::Load<ProductionChangeLabel>("board/Forecast"), held.Owner());
    // The number stays below the board's frame, since the card of the gear lies above that.
    constexpr float frameTop = 3.55f, lift = 0.6f;
    // At scale 1 the label wants to be 0.4 + 1.1 = 1.5 above the gear. On a peg 1 above the
    // board's position the room is 3.55 - 1 - 0.6 = 1.95, so 1.5 stays; on a peg 3 above it, only
    // -0.05 is left and the label moves down onto the gear.
    const float room = peg ? board.Owner()->Position().Y + frameTop - peg->Owner()->Position().Y - lift : 2;
    sumLabel->Owner()->SetLocalPosition({0, std::min(0.4f + 1.1f * board.Scale(), room), 0});
    sumLabel->Keep(change);
}

}  // namespace

std::vector<SpawnerForecast> ForecastSpawners(const GearGridController& board, GearController& gear,
                                              const GearPeg& peg) {
    return SpawnersOf(board, Exchanged(board, gear, peg));
}

// The reference stays after the gear is let go, so its placement module has to tell whether it is
// still selected.
bool IsGearInHand() { return heldLast && heldLast->PlacementModule().Selected(); }

void ShowForecast(const GearGridController& board, GearController& held, PlacementResult drop,
                  const Ref<GearPeg>& peg) {
    heldLast = &held;
    const auto end = [](GearController& gear) {
        if (const auto spawner = gear.As<GearSpawnerController>()) spawner->ShowForecast({});
    };
    // Old forecasts end first, because the new drop may leave out spawners that had one. The held
    // gear is ended separately, as it may be off the board.
    board.ForEachGear(end);
    end(held);
    if (sumLabel) sumLabel->Hide();
    if (drop == PlacementResult::Error) return;
    const float before = SumOnBoard(board);
    float after = 0;
    ForEachSpawnerAfter(board, held, drop, peg, [&](GearSpawnerController& spawner, float production) {
        spawner.ShowForecast(production);
        after += spawner.RoundToDisplayPrecision(production);
    });
    // On its own peg the gear changes nothing. The same goes for a gear from outside that hovers
    // over no peg: both references are null then, and so equal.
    if (peg != held.CurrentPeg()) ShowChange(board, held, peg, after - before);
}

}  // namespace ombrik
