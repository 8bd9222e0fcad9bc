#pragma once

#include <deque>
#include <optional>
#include <utility>
#include <vector>

#include "board/gear/GearController.h"
#include "board/grid/Grid.h"

namespace ombrik {

class GearPeg;
class GearSpinnerController;

// Which gear stands on which cell: as it is, or as it would be after a move.
class BoardLayout {
public:
    explicit BoardLayout(const Grid<Ref<GearPeg>>& pegs) : _pegs(pegs) {}

    // Null: nothing stands there.
    void Put(Cell cell, GearController* gear) { _changes.emplace_back(cell, gear); }
    GearController* GearAt(Cell cell) const;
    bool Has(const GearController& gear) const;
    float RestingAngle(Cell cell) const;  // of gears there, also of spinners at the start of a fight
    int Columns() const { return _pegs.Columns(); }
    int Rows() const { return _pegs.Rows(); }

private:
    const Grid<Ref<GearPeg>>& _pegs;
    std::vector<std::pair<Cell, GearController*>> _changes;
};

// A spinner and a gear beside it, which it pushes.
struct SpinnerContact {
    Ref<GearSpinnerController> Spinner;
    Ref<GearController> Gear;
    int SpinnerContacts = 0;  // how many gears that spinner pushes
    int EarlierContacts = 0;  // those of them that it pushes before this one, after the start of a fight
    float ArmWay = 0;         // from that start to this one, in degrees
};

// Gears that turn together.
struct GearChain {
    std::vector<Ref<GearController>> Gears;
    std::vector<SpinnerContact> Contacts;  // of spinners with these gears
    bool HasSpawner = false;
    // What production sums up over the chain, once somebody has asked.
    std::optional<float> RawOutput, EnergyPerTick, TicksPerSecond, RotationSpeed;
    std::vector<float> PushTimes;
};

// Turning ones respect locks and blocked sides, meshing ones are all gears that hang together.
enum class ChainKind { Turning, Meshing };

// All chains of a board, gathered in one pass. It asks each gear once, for they lie far apart in memory.
class GearChains {
public:
    GearChains(const BoardLayout& layout, ChainKind kind);
    GearChain& At(Cell cell) const;  // an empty one where nothing turns

private:
    struct Standing {
        GearController* Gear = nullptr;
        GearSpinnerController* Spinner = nullptr;  // the gear, if it is one
        bool Meshes = false, IsSpawner = false;
        bool TurnsAlong[4]{};  // with a neighbour on that side
        float ArmWays[4]{};    // of a spinner, from the start of a fight to that side
    };
    void Collect(const Grid<Standing>& board, ChainKind kind, Cell start);

    std::deque<GearChain> _chains{1};  // the first one is empty
    Grid<GearChain*> _byCell;
};

}  // namespace ombrik
