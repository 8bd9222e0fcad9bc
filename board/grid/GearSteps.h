#pragma once

#include <cstdint>
#include <vector>

#include "board/grid/Cell.h"

namespace ombrik {

class BoardLayout;
class GearRotationModule;

// Computes which gears a step of rotation reaches, until the board changes. All that this needs is copied
// into a few arrays: the gears themselves lie far apart in memory, which would be slow on a large board.
class GearSteps {
public:
    explicit GearSteps(const BoardLayout& layout);

    struct Turn {
        GearRotationModule* Gear;
        Cell Place;
        Cell Pusher;  // the neighbour from which the step came; for the first gear its own place
        bool IsRefused;
    };
    // All gears that a step from there reaches. A gear comes after all that it pushes, so the farthest is
    // first. The reference is valid until the next call.
    const std::vector<Turn>& From(Cell start);

private:
    int IndexOf(Cell cell) const { return (cell.X + 1) * _column + cell.Y + 1; }
    void Reach(int place);

    struct Standing {
        GearRotationModule* Gear = nullptr;  // null where nothing turns with its neighbours
        Cell Place;
    };
    // With a free place around the board. Sides are bits: above, below, left and right.
    int _column;
    std::vector<Standing> _gears;
    std::vector<std::uint8_t> _meshing, _turning;  // sides with a neighbour, and with one that turns along
    std::vector<std::uint8_t> _open;               // sides on which this step hasn't been yet
    std::vector<std::uint8_t> _pushedFrom;         // the side
    std::vector<Turn> _turns;
};

}  // namespace ombrik
