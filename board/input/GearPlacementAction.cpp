// The action by which a gear affects its neighbours.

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
    std::vector<Cell> ToTarget;          // relative to the gear
    ActionDataList ApplyActions;         // run for each gear that comes to one of these places
    ActionDataList DeapplyActions;       // run when it leaves
    GearControllerParameter GearInput;   // the gear that has the effect
    GearControllerParameter GearOutput;  // the affected gear, set in a blackboard of its own
};

// While the gear is dragged, its neighbours are those of the cell under the finger. Effects that only last as long as
// their actions run need no DeapplyActions.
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
        Ref<GearController> Gear;  // the gear to which the effect was last applied
    };
    struct AffectedGear {
        std::shared_ptr<ParametersContainer> Parameters;  // values with which DeapplyActions undo the effect
        std::shared_ptr<ActionSequenceRunner> Runner;
    };

    void Act() override {
        _gear = Get(_data->GearInput);
        const auto board = GearGridController::Instance();
        if (!_gear || !board) return;
        GearPlacementModule& placement = _gear->PlacementModule();
        _connections.emplace_back(board->OnGearChangedOnBoard.Add([this](Ref<GearController>) {
            // Another gear that is dropped on this one moves it, too, and so does an interrupted run that goes on. On
            // its way it has no holder.
            const bool hasArrived = _gear && _gear->CurrentGearHolder();
            if (hasArrived && _gear->CurrentPeg() != _home)
                Settle();
            else
                BoardChanged();
        }));
        _connections.emplace_back(placement.onDrag.Add([this](PlacementResult result, Ref<GearPeg> peg) {
            const bool isAtHome = result != PlacementResult::Error && result != PlacementResult::Sell;
            Hover(isAtHome ? peg : nullptr);
        }));
        // After a failed drop the gear is back on its peg.
        _connections.emplace_back(placement.onEndDrag.Add([this] { Settle(); }));
        if (const auto marks = _gear->Owner()->GetComponent<GearBoostPlacementController>())
            marks->AddPositions(_data->ToTarget);
        Settle();
    }

    void Settle() {
        _home = _gear ? _gear->CurrentPeg() : nullptr;
        Hover(_home);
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
                RunActionsOnGearController(cell.Gear, _data->DeapplyActions, "deapply");
            else
                kept->Gear = cell.Gear;
        }
        _affected = std::move(cells);
        BoardChanged();
    }

    // First releases all gears that have left, since one may have moved from one of the cells to another.
    void BoardChanged() {
        const auto isOther = [](const AffectedCell& cell) {
            return cell.Peg && cell.Peg->GearDisplay() != cell.Gear;
        };
        for (AffectedCell& cell : _affected) {
            if (isOther(cell))
                RunActionsOnGearController(std::exchange(cell.Gear, nullptr), _data->DeapplyActions,
                                           "deapply");
        }
        for (AffectedCell& cell : _affected) {
            if (!isOther(cell)) continue;
            cell.Gear = cell.Peg->GearDisplay();
            RunActionsOnGearController(cell.Gear, _data->ApplyActions, "apply");
        }
    }

    void Clear() {
        for (const AffectedCell& cell : std::exchange(_affected, {}))
            RunActionsOnGearController(cell.Gear, _data->DeapplyActions, "clear");
    }

    // Ends the actions that are still running for this gear, and undoes their effects. Then runs the new ones.
    void RunActionsOnGearController(const Ref<GearController>& gear, const ActionDataList& actions,
                                    const char* name) {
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
    Ref<GearPeg> _home;  // where it lies; null in the shop
    std::vector<AffectedCell> _affected;
    std::vector<std::pair<Ref<GearController>, AffectedGear>> _gears;
    std::vector<ScopedConnection> _connections;
};
ACTION_CLASS(GearPlacementAction, "Action - Gear placement", GearPlacementActionData, ToTarget, ApplyActions,
             DeapplyActions, GearInput, GearOutput)

}  // namespace ombrik
