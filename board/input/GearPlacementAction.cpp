// What a gear does to those beside it.

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Action.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearBoostPlacementController.h"
#include "board/input/GearPlacementModule.h"
#include "framework/sequences/SequenceService.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class GearPlacementActionData : public AActionData {
    AUTHORED_CLASS(GearPlacementActionData, AActionData)
    std::vector<Cell> ToTarget;          // as seen from the gear
    ActionDataList ApplyActions;         // on each gear that comes to stand there
    ActionDataList DeapplyActions;       // when it doesn't any more
    GearControllerParameter GearInput;   // who has the effect
    GearControllerParameter GearOutput;  // on whom, in a blackboard of its own
};

// It begins when the gear is picked up: its neighbours are those of the cell under the finger, and later those of the cell where it
// was dropped. What the applied actions do as long as they run needs nothing to undo it.
class GearPlacementAction : public AAction<GearPlacementActionData> {
public:
    using Live::Live;
    GearPlacementAction(const GearPlacementAction& original) : Live(original) {}
    void Cleanup() override {
        Clear();
        _connections.clear();
        AActionBase::Cleanup();
    }

private:
    struct AffectedCell {
        Ref<GearPeg> Peg;
        Ref<GearController> Gear;  // when the effect was last applied there
    };
    struct AffectedGear {
        std::shared_ptr<ParametersContainer> Parameters;  // what was applied finds itself here again
        std::shared_ptr<ActionSequenceRunner> Runner;
    };

    void Act() override {
        _gear = Get(_data->GearInput);
        const auto board = GearGridController::Instance();
        if (!_gear || !board) return;
        GearPlacementModule& placement = _gear->PlacementModule();
        _connections.emplace_back(
            board->OnGearChangedOnBoard.Add([this](Ref<GearController>) { BoardChanged(); }));
        _connections.emplace_back(placement.onDrag.Add([this](PlacementResult result, Ref<GearPeg> peg) {
            const bool isAtHome = result != PlacementResult::Error && result != PlacementResult::Sell;
            Hover(isAtHome ? peg : nullptr);
        }));
        // A drop that fails has sent it back.
        _connections.emplace_back(
            placement.onEndDrag.Add([this] { Hover(_gear ? _gear->CurrentPeg() : nullptr); }));
        if (const auto marks = _gear->Owner()->GetComponent<GearBoostPlacementController>())
            marks->AddPositions(_data->ToTarget);
    }

    void Hover(const Ref<GearPeg>& peg) {
        const auto board = GearGridController::Instance();
        if (!peg || !board) return Clear();
        std::vector<AffectedCell> cells;
        for (const auto& target : board->GetOffsetPegs(*peg, _data->ToTarget)) {
            if (target) cells.push_back({target, nullptr});
        }
        const auto before = std::exchange(_affected, {});
        for (const AffectedCell& cell : before) {
            const auto kept = std::ranges::find(cells, cell.Peg, &AffectedCell::Peg);
            if (kept == cells.end())
                RunOn(cell.Gear, _data->DeapplyActions, "deapply");
            else
                kept->Gear = cell.Gear;
        }
        _affected = std::move(cells);
        BoardChanged();
    }

    // Gears that have gone from one of the cells to another one are let go first.
    void BoardChanged() {
        const auto isOther = [](const AffectedCell& cell) {
            return cell.Peg && cell.Peg->GearDisplay() != cell.Gear;
        };
        for (AffectedCell& cell : _affected) {
            if (isOther(cell)) RunOn(std::exchange(cell.Gear, nullptr), _data->DeapplyActions, "deapply");
        }
        for (AffectedCell& cell : _affected) {
            if (!isOther(cell)) continue;
            cell.Gear = cell.Peg->GearDisplay();
            RunOn(cell.Gear, _data->ApplyActions, "apply");
        }
    }

    void Clear() {
        for (const AffectedCell& cell : std::exchange(_affected, {}))
            RunOn(cell.Gear, _data->DeapplyActions, "clear");
    }

    // It takes the place of what still runs there, and of all that this has left in force.
    void RunOn(const Ref<GearController>& gear, const ActionDataList& actions, const char* name) {
        std::erase_if(_gears, [](const auto& each) { return !each.first; });  // sold or merged
        if (!gear || gear == _gear) return;
        const auto known =
            std::ranges::find(_gears, gear, &std::pair<Ref<GearController>, AffectedGear>::first);
        AffectedGear& affected =
            known != _gears.end() ? known->second : _gears.emplace_back(gear, AffectedGear()).second;
        if (const auto runner = std::exchange(affected.Runner, nullptr)) {
            Cancel(runner);
            runner->Cleanup();
        }
        if (actions.empty()) return;
        if (!affected.Parameters) affected.Parameters = std::make_shared<ParametersContainer>(*_parameters);
        affected.Parameters->SetParameter(_data->GearOutput, gear);
        const auto runner = std::make_shared<ActionSequenceRunner>(
            actions, LiveContext{_references, affected.Parameters}, name);
        affected.Runner = runner;
        Run(runner);
    }

    Ref<GearController> _gear;
    std::vector<AffectedCell> _affected;
    std::vector<std::pair<Ref<GearController>, AffectedGear>> _gears;
    std::vector<ScopedConnection> _connections;
};
ACTION_CLASS(GearPlacementAction, "Action - Gear placement", GearPlacementActionData, ToTarget, ApplyActions,
             DeapplyActions, GearInput, GearOutput)

}  // namespace ombrik
