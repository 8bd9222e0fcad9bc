// How steps of rotation move through the board, and which gears form a chain.

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/GearSpinnerController.h"
#include "board/pieces/SpecialPegs.h"
#include "board/production/GearSpawnerController.h"
#include "common/utility/MiscUtility.h"

namespace ombrik {

namespace {

// Gives null alike for a cell off the board, a missing peg and an empty one, so callers can probe
// neighbours without checking the edges.
Ref<GearPeg> PegWithGear(const Grid<Ref<GearPeg>>& pegs, Cell cell) {
    if (!pegs.Contains(cell)) return nullptr;
    const auto& peg = pegs[cell];
    return peg && peg->GearDisplay() ? peg : nullptr;
}

bool Meshes(const GearPeg& peg) {
    return peg.GearDisplay() && peg.GearDisplay()->RotationModule().RotateWithNeighbors();
}

}  // namespace

// Drives the neighbour at the offset, which turns the other way. Gives 0 if this peg has no gear
// or there is no peg at the offset.
int GearGridController::RotatePeg(GearPeg& peg, const Ref<GearPeg>& previousPeg, bool clockwise,
                                  Cell offset) {
    const Cell target = peg.Cell + offset;
    if (!peg.GearDisplay() || !AllPegs.Contains(target) || !AllPegs[target]) return 0;
    return RotatePeg(*AllPegs[target], previousPeg, !clockwise);
}

// Neighbouring gears turn in opposite directions. They only touch above, below and at the sides, so
// directions are spread over the board like the colours of a chessboard.
int GearGridController::RotatePeg(GearPeg& peg, const Ref<GearPeg>& previousPeg, bool clockwise) {
    // The plan is reused between steps until _state differs, so whatever alters the layout must
    // alter _state too, or gears would turn by an outdated plan.
    if (!_steps || _stateOfSteps != _state) {
        _steps = std::make_unique<GearSteps>(BoardLayout(AllPegs));
        _stateOfSteps = _state;
    }
    int turned = 0;
    for (const auto& [gear, place, pusher, isRefused] : _steps->From(peg.Cell)) {
        // From a start at (2, 3), the sum for (3, 3) differs by 1, so that gear turns against the
        // first, while (3, 4) differs by 2 and turns with it. To the left the remainder is -1,
        // which is why the test is against 0.
        const bool isLikeFirst = (place.X + place.Y - peg.Cell.X - peg.Cell.Y) % 2 == 0;
        const float rotation =
            isLikeFirst == clockwise ? -RotationDegreesPerTick() : RotationDegreesPerTick();
        if (isRefused) {
            gear->TryWiggle(rotation);
            continue;
        }
        ++turned;
        const bool isFirst = place == peg.Cell;
        const auto& from = isFirst ? previousPeg : AllPegs[pusher];
        // A gear that has already turned in this step may have changed the board: then this one is looked up anew.
        const bool isAsBefore = _stateOfSteps == _state;
        const auto standing = isAsBefore ? nullptr : PegWithGear(AllPegs, place);
        // Only addresses are compared, so gear isn't used before it is known to be still here. One
        // that has left gets no turn.
        if (!isAsBefore && !(standing && &standing->GearDisplay()->RotationModule() == gear)) continue;
        // While the plan holds, followers need no check. The first gear does, since previousPeg
        // comes from the caller, and after a change the others do too.
        gear->Rotate(rotation, from, (isAsBefore && !isFirst) || gear->ValidateRotation(from.Get()));
    }
    return turned;
}

std::vector<Ref<GearPeg>> GearGridController::CollectAllChainPegs(const GearPeg& startPeg) {
    std::vector<Ref<GearPeg>> chain;
    std::vector<Cell> open{startPeg.Cell};
    Grid<char> visited(NumberColumns(), NumberRows());
    while (!open.empty()) {
        const Cell cell = open.back();
        open.pop_back();
        const auto peg = PegWithGear(AllPegs, cell);
        // Several neighbours can push the same cell, so it is marked when taken and repeats are
        // dropped here. The peg test comes first because visited mustn't be read outside the
        // board.
        if (!peg || visited[cell] || !Meshes(*peg)) continue;
        visited[cell] = true;
        chain.push_back(peg);
        for (const Cell offset : {Cell::Right, Cell::Left, Cell::Below, Cell::Above})
            open.push_back(cell + offset);  // the last one is next
    }
    return chain;
}

// Each kind has its own cache, rebuilt when _state has moved on. Don't keep the reference over
// such a change, as the next call replaces the chains.
GearChain& GearGridController::ChainOf(const GearPeg& peg, ChainKind kind) {
    KnownChains& known = _chains[static_cast<int>(kind)];
    if (known.State != _state) {
        known.Chains = std::make_unique<GearChains>(BoardLayout(AllPegs), kind);
        known.State = _state;
    }
    return known.Chains->At(peg.Cell);
}

// Gives one contact for each pair of spinner and neighbour: a spinner with three neighbours yields
// three contacts, each with the count 3. If mustFindGear is given but touches no spinner, the
// result is empty.
std::vector<SpinnerContact> GearGridController::GetAllPegsAroundSpinners(
    const Ref<GearController>& mustFindGear) {
    std::vector<SpinnerContact> contacts;
    bool isFound = !mustFindGear;
    for (int y = 0; y < NumberRows(); ++y) {
        for (int x = 0; x < NumberColumns(); ++x) {
            const auto peg = PegWithGear(AllPegs, {x, y});
            auto* spinner = peg ? peg->GearDisplay()->As<GearSpinnerController>() : nullptr;
            if (!spinner) continue;
            const auto gears = GearGridControllerHelpers::GetAdjacentGears(AllPegs, *peg);
            for (const auto& gear : gears) {
                contacts.push_back({spinner, gear, static_cast<int>(gears.size())});
                isFound = isFound || gear == mustFindGear;
            }
        }
    }
    if (!isFound) contacts.clear();
    return contacts;
}

std::vector<Ref<GearController>> GearGridControllerHelpers::GetAdjacentGears(
    const Grid<Ref<GearPeg>>& allPegs, const GearPeg& peg) {
    std::vector<Ref<GearController>> gears;
    for (const Cell offset : {Cell::Below, Cell::Above, Cell::Right, Cell::Left}) {
        if (const auto neighbor = PegWithGear(allPegs, peg.Cell + offset))
            gears.push_back(neighbor->GearDisplay());
    }
    return gears;
}

// Appends to foundPositions and reports only on what this call added, so a list that already had
// entries can still give false.
bool GearGridControllerHelpers::TryGetAllAvailablePositions(const Grid<Ref<GearPeg>>& allPegs,
                                                            std::vector<Cell>& foundPositions) {
    const auto before = foundPositions.size();
    for (const auto& peg : allPegs) {
        if (peg && !peg->Locked() && !peg->GearDisplay() && GetAdjacentGears(allPegs, *peg).empty())
            foundPositions.push_back(peg->Cell);
    }
    return foundPositions.size() > before;
}

std::optional<Cell> GearGridControllerHelpers::TryPegIndexForDiamondGear(const Grid<Ref<GearPeg>>& allPegs) {
    std::vector<Cell> positions;
    if (!TryGetAllAvailablePositions(allPegs, positions)) return std::nullopt;
    // What costs diamonds must not fall with its peg.
    std::erase_if(positions, [&](Cell cell) { return allPegs[cell].As<FallingPegController>(); });
    // Falling pegs may have been the only free ones, so the list is tested again before one is
    // drawn at random.
    if (positions.empty()) return std::nullopt;
    return MiscUtility::GetRandom(positions);
}

}  // namespace ombrik
