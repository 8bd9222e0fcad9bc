/*
 * Finds the gears that a step of rotation reaches, by a depth-first walk over arrays that the
 * constructor fills from the board. From starts with a fresh copy of the meshing sides and strikes
 * out each side as it is used, so it can be called repeatedly, but a changed board needs a new
 * object.
 */
#include "board/grid/GearSteps.h"

#include <bit>

#include "board/grid/GearChains.h"
#include "board/grid/GearRotationModule.h"

namespace ombrik {

namespace {

// Works because the sides are numbered in pairs: above 0 and below 1, left 2 and right 3.
constexpr int Opposite(int side) { return side ^ 1; }

GearRotationModule* RotationAt(const BoardLayout& layout, Cell cell) {
    const auto* gear = layout.GearAt(cell);
    return gear && gear->RotationModule().RotateWithNeighbors() ? &gear->RotationModule() : nullptr;
}

}  // namespace

GearSteps::GearSteps(const BoardLayout& layout) : _column(layout.Rows() + 2) {
    // The free rim lets the walk look at all four neighbours without checking bounds. A board of 3
    // columns and 2 rows takes 5 * 4 = 20 places, and its cell 0, 0 is place 5.
    const auto size = static_cast<std::size_t>((layout.Columns() + 2) * _column);
    _gears.resize(size);
    _meshing.resize(size);
    _turning.resize(size);
    _pushedFrom.resize(size);
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            const Cell cell{x, y};
            const int place = IndexOf(cell);
            auto* gear = RotationAt(layout, cell);
            _gears[place] = {gear, cell};
            for (int side = 0; gear && side < 4; ++side) {
                const Cell next = cell + Cell::Sides[side];
                const auto* neighbor = RotationAt(layout, next);
                if (!neighbor) continue;
                _meshing[place] |= 1 << side;
                if (gear->AcceptsMotion(cell, next) && neighbor->AcceptsMotion(next, cell))
                    _turning[place] |= 1 << side;
            }
        }
    }
}

// Marks the place as visited for its neighbours.
void GearSteps::Reach(int place) {
    const int neighbors[] = {place - 1, place + 1, place - _column, place + _column};
    for (int side = 0; side < 4; ++side) _open[neighbors[side]] &= ~(1 << Opposite(side));
}

const std::vector<GearSteps::Turn>& GearSteps::From(Cell start) {
    _turns.clear();
    const int first = IndexOf(start);
    if (!_gears[first].Gear) return _turns;
    _open = _meshing;
    Reach(first);
    const int ways[] = {-1, 1, -_column, _column};
    // Goes on as far as it can and uses _pushedFrom as the way back, which replaces recursion. In
    // a row A, B, C where all turn, a step from A lists C, then B, then A.
    for (int place = first;;) {
        const Standing& gear = _gears[place];
        if (_open[place]) {
            const int side = std::countr_zero(_open[place]);
            const int next = place + ways[side];
            if (_turning[place] >> side & 1) {
                Reach(next);
                _pushedFrom[next] = Opposite(side);
                place = next;
            } else {
                // Another neighbour may still push it.
                _open[place] &= ~(1 << side);
                // Reach isn't called for a refusal, so the same gear can be listed again, refused
                // or turning.
                _turns.push_back({_gears[next].Gear, _gears[next].Place, gear.Place, true});
            }
        } else if (place == first) {
            _turns.push_back({gear.Gear, start, start, false});
            return _turns;
        } else {
            const int pusher = place + ways[_pushedFrom[place]];
            _turns.push_back({gear.Gear, gear.Place, _gears[pusher].Place, false});
            place = pusher;
        }
    }
}

}  // namespace ombrik
