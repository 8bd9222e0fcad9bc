#include "board/grid/GearChains.h"

#include <algorithm>

#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/grid/GearSpinnerController.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

namespace {

constexpr Cell Neighbors[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};

bool Meshes(const GearController* gear) { return gear && gear->RotationModule().RotateWithNeighbors(); }

}  // namespace

GearController* BoardLayout::GearAt(Cell cell) const {
    for (const auto& [changed, gear] : _changes) {
        if (changed == cell) return gear;
    }
    const auto peg = _pegs.Contains(cell) ? _pegs[cell] : nullptr;
    return peg ? peg->GearDisplay().Get() : nullptr;
}

std::vector<GearController*> BoardLayout::GearsBeside(Cell cell) const {
    std::vector<GearController*> gears;
    for (const Cell offset : Neighbors) {
        if (auto* gear = GearAt(cell + offset)) gears.push_back(gear);
    }
    return gears;
}

GearChains::GearChains(const BoardLayout& layout, ChainKind kind) : _byCell(layout.Columns(), layout.Rows()) {
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            if (!_byCell[{x, y}]) Collect(layout, kind, {x, y});
        }
    }
}

GearChain& GearChains::At(Cell cell) const { return *_byCell[cell]; }

void GearChains::Collect(const BoardLayout& layout, ChainKind kind, Cell start) {
    _byCell[start] = &_chains.front();
    if (!Meshes(layout.GearAt(start))) return;
    GearChain& chain = _chains.emplace_back();
    std::vector<Cell> cells{start};
    _byCell[start] = &chain;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const Cell cell = cells[i];
        GearController& gear = *layout.GearAt(cell);
        chain.Gears.emplace_back(&gear);
        chain.HasSpawner = chain.HasSpawner || gear.As<GearSpawnerController>();
        for (const Cell offset : Neighbors) {
            auto* neighbor = layout.GearAt(cell + offset);
            if (!neighbor) continue;
            if (auto* spinner = neighbor->As<GearSpinnerController>()) {
                const int contacts = static_cast<int>(layout.GearsBeside(cell + offset).size());
                chain.Contacts.push_back({spinner, &gear, contacts});
            }
            if (_byCell[cell + offset] || !Meshes(neighbor)) continue;
            const bool turnsAlong = gear.RotationModule().AcceptsMotion(cell, cell + offset) &&
                                    neighbor->RotationModule().AcceptsMotion(cell + offset, cell);
            if (kind == ChainKind::Turning && !turnsAlong) continue;
            _byCell[cell + offset] = &chain;
            cells.push_back(cell + offset);
        }
    }
}

}  // namespace ombrik
