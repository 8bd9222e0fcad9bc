/*
 * Works out which gears of a layout belong to one chain and which spinners touch it. BoardLayout
 * lays its changes over the gears on the pegs, so chains can be worked out for an arrangement that
 * isn't on the board. The constructor first notes the gear, sides and spinner arms of each cell
 * and only then lets Collect spread from cells without a chain, because Collect and ContactOf look
 * at neighbours on all sides.
 */
#include "board/grid/GearChains.h"

#include <algorithm>

#include "board/grid/Angles.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/GearSpinnerController.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

namespace {

// Of the spinner on that cell with the gear on that side of it.
SpinnerContact ContactOf(const auto& board, Cell cell, int side) {
    const auto& spinner = board[cell];
    SpinnerContact contact{spinner.Spinner, board[cell + Cell::Sides[side]].Gear};
    contact.ArmWay = spinner.ArmWays[side];
    for (int other = 0; other < 4; ++other) {
        const Cell beside = cell + Cell::Sides[other];
        if (!board.Contains(beside) || !board[beside].Gear) continue;
        // Counts the gear itself too. With gears at arm ways 90, 180 and 360, the one at 180 gets
        // three contacts, one of them earlier.
        ++contact.SpinnerContacts;
        contact.EarlierContacts += spinner.ArmWays[other] < contact.ArmWay;
    }
    return contact;
}

}  // namespace

GearController* BoardLayout::GearAt(Cell cell) const {
    // The first change for a cell wins, and one with a null gear makes the cell empty.
    for (const auto& [changed, gear] : _changes) {
        if (changed == cell) return gear;
    }
    const auto peg = _pegs.Contains(cell) ? _pegs[cell] : nullptr;
    return peg ? peg->GearDisplay().Get() : nullptr;
}

bool BoardLayout::Has(const GearController& gear) const {
    const auto peg = gear.CurrentPeg();
    return (peg && GearAt(peg->Cell) == &gear) ||
           std::ranges::any_of(_changes, [&](const auto& change) { return change.second == &gear; });
}

float BoardLayout::RestingAngle(Cell cell) const { return _pegs[cell] ? _pegs[cell]->DefaultRotation() : 0; }

GearChains::GearChains(const BoardLayout& layout, ChainKind kind) : _byCell(layout.Columns(), layout.Rows()) {
    Grid<Standing> board(layout.Columns(), layout.Rows());
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            auto* gear = layout.GearAt({x, y});
            if (!gear) continue;
            const GearRotationModule& rotation = gear->RotationModule();
            Standing& standing = board[{x, y}];
            standing = {gear, gear->As<GearSpinnerController>(), rotation.RotateWithNeighbors(),
                        gear->As<GearSpawnerController>() != nullptr};
            for (int side = 0; side < 4; ++side) {
                standing.TurnsAlong[side] = rotation.AcceptsMotion({x, y}, Cell{x, y} + Cell::Sides[side]);
                if (!standing.Spinner) continue;
                const float angle = standing.Spinner->ArmAngle(Cell::Sides[side]);
                // The degrees from the resting angle up to the arm's angle, above 0 and up to 360:
                // from rest 0 to 270 it is 360 - 90 = 270. An arm that already points there needs
                // a full turn, not 0.
                standing.ArmWays[side] = 360 - WrapAngle(layout.RestingAngle({x, y}) - angle);
            }
        }
    }
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            if (!_byCell[{x, y}]) Collect(board, kind, {x, y});
        }
    }
}

GearChain& GearChains::At(Cell cell) const { return *_byCell[cell]; }

void GearChains::Collect(const Grid<Standing>& board, ChainKind kind, Cell start) {
    // Cells without a meshing gear share the first chain, which stays empty. The pointers last
    // only if _chains keeps its elements in place while it grows.
    _byCell[start] = &_chains.front();
    if (!board[start].Meshes) return;
    GearChain& chain = _chains.emplace_back();
    std::vector<Cell> cells{start};
    _byCell[start] = &chain;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        // A copy, because push_back below may move the elements of the vector.
        const Cell cell = cells[i];
        const Standing& gear = board[cell];
        chain.Gears.emplace_back(gear.Gear);
        chain.HasSpawner = chain.HasSpawner || gear.IsSpawner;
        for (int side = 0; side < 4; ++side) {
            const Cell next = cell + Cell::Sides[side];
            if (!board.Contains(next)) continue;
            const Standing& neighbor = board[next];
            // Stands before the tests for joining, so a spinner counts even if it doesn't turn
            // along or already has a chain. Seen from the spinner, the side is the opposite one.
            if (neighbor.Spinner) chain.Contacts.push_back(ContactOf(board, next, side ^ 1));
            if (_byCell[next] || !neighbor.Meshes) continue;
            const bool turnsAlong = gear.TurnsAlong[side] && neighbor.TurnsAlong[side ^ 1];
            if (kind == ChainKind::Turning && !turnsAlong) continue;
            // Marked when queued, not when visited, so that a cell reached from two sides joins
            // once.
            _byCell[next] = &chain;
            cells.push_back(next);
        }
    }
}

}  // namespace ombrik
