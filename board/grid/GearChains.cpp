#include "board/grid/GearChains.h"

#include <algorithm>

#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/GearSpinnerController.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

GearController* BoardLayout::GearAt(Cell cell) const {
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
            for (int side = 0; side < 4; ++side)
                standing.TurnsAlong[side] = rotation.AcceptsMotion({x, y}, Cell{x, y} + Cell::Sides[side]);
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
    _byCell[start] = &_chains.front();
    if (!board[start].Meshes) return;
    GearChain& chain = _chains.emplace_back();
    std::vector<Cell> cells{start};
    _byCell[start] = &chain;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Cell cell = cells[i];
        const Standing& gear = board[cell];
        chain.Gears.emplace_back(gear.Gear);
        chain.HasSpawner = chain.HasSpawner || gear.IsSpawner;
        for (int side = 0; side < 4; ++side) {
            const Cell next = cell + Cell::Sides[side];
            if (!board.Contains(next)) continue;
            const Standing& neighbor = board[next];
            if (neighbor.Spinner) {
                const auto contacts = std::ranges::count_if(Cell::Sides, [&](Cell offset) {
                    return board.Contains(next + offset) && board[next + offset].Gear;
                });
                chain.Contacts.push_back({neighbor.Spinner, gear.Gear, static_cast<int>(contacts)});
            }
            if (_byCell[next] || !neighbor.Meshes) continue;
            const bool turnsAlong = gear.TurnsAlong[side] && neighbor.TurnsAlong[side ^ 1];
            if (kind == ChainKind::Turning && !turnsAlong) continue;
            _byCell[next] = &chain;
            cells.push_back(next);
        }
    }
}

}  // namespace ombrik
