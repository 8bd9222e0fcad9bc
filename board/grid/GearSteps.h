#pragma once

#include <cstdint>
#include <vector>

#include "board/grid/Cell.h"

namespace ombrik {

class BoardLayout;
class GearRotationModule;

// How a step of rotation goes through the gears of a board, as long as that doesn't change. What a step has to know of them lies
// close together in memory and gears far apart, so on a large board a step waits for each gear once, when it turns.
class GearSteps {
public:
    explicit GearSteps(const BoardLayout& layout);

    struct Turn {
        GearRotationModule* Gear;
        Cell Place;
        Cell Pusher;  // the neighbour from which the step came; for the first gear its own place
        bool IsRefused;
    };
    // All that a step from there reaches. A gear comes after all that it pushes, so the farthest is first. Good until the
    // next call.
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
