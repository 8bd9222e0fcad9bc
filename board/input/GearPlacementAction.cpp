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

// Effects that only last as long as their actions run need no DeapplyActions.
class GearPlacementAction : public AAction<GearPlacementActionData> {
public:
    using Live::Live;
    GearPlacementAction(const GearPlacementAction& original) : Live(original) {}
    void Cleanup() override {
        Clear();
        _connections.clear();
        _drag.clear();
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

    struct Hand {
        Ref<GearController> Gear;
        Ref<GearPeg> Place;  // where a drop would put it, or null
    };

    void Act() override {
        _gear = Get(_data->GearInput);
        const auto board = GearGridController::Instance();
        if (!_gear || !board) return;
        _connections.emplace_back(board->OnGearChangedOnBoard.Add([this](Ref<GearController>) {
            // Another gear that is dropped on this one moves it, too, and so does an interrupted run that goes on. On
            // its way it has no holder.
            const bool hasArrived = _gear && _gear->CurrentGearHolder();
            if (hasArrived && _gear->CurrentPeg() != _home)
                Settle();
            else
                BoardChanged();
        }));
        _connections.emplace_back(
            board->OnAnyGearDragStateChanged.Add([this](GearController& gear, bool hasBegun) {
                if (hasBegun) Follow(gear);
            }));
        if (const auto marks = _gear->Owner()->GetComponent<GearBoostPlacementController>())
            marks->AddPositions(_data->ToTarget);
        Settle();
    }

    // While a gear is dragged, everybody has the effects that a drop would give him.
    void Follow(GearController& gear) {
        GearPlacementModule& placement = gear.PlacementModule();
        _drag.clear();
        _drag.emplace_back(
            placement.onDrag.Add([this, held = Ref(&gear)](PlacementResult result, Ref<GearPeg> peg) {
                // In a merge the held gear is used up, while the other one goes on helping its neighbours.
                const bool lands = result == PlacementResult::Place || result == PlacementResult::Swap;
                _hand = {held, lands ? peg : nullptr};
                if (_gear) Hover(OwnPlace());
            }));
        // After a failed drop the gear is back on its peg.
        _drag.emplace_back(placement.onEndDrag.Add([this] {
            _hand = {};
            Settle();
        }));
    }

    // Where this gear stands, or would do so after the drop: it may have to make room.
    Ref<GearPeg> OwnPlace() const {
        if (_hand.Gear == _gear) return _hand.Place;
        const bool givesWay = _hand.Gear && _hand.Place && _hand.Place->GearDisplay() == _gear;
        return givesWay ? _hand.Gear->CurrentPeg() : _gear->CurrentPeg();
    }

    // The same for the gear on that peg.
    Ref<GearController> GearOn(const Ref<GearPeg>& peg) const {
        if (_hand.Gear && _hand.Place) {
            if (peg == _hand.Place) return _hand.Gear;
            if (peg == _hand.Gear->CurrentPeg()) return _hand.Place->GearDisplay();
        }
        return peg->GearDisplay();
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
        const auto isOther = [this](const AffectedCell& cell) {
            return cell.Peg && GearOn(cell.Peg) != cell.Gear;
        };
        for (AffectedCell& cell : _affected) {
            if (isOther(cell))
                RunActionsOnGearController(std::exchange(cell.Gear, nullptr), _data->DeapplyActions,
                                           "deapply");
        }
        for (AffectedCell& cell : _affected) {
            if (!isOther(cell)) continue;
            cell.Gear = GearOn(cell.Peg);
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
    Hand _hand;
    std::vector<ScopedConnection> _connections;
    std::vector<ScopedConnection> _drag;  // to the gear in the hand
};
ACTION_CLASS(GearPlacementAction, "Action - Gear placement", GearPlacementActionData, ToTarget, ApplyActions,
             DeapplyActions, GearInput, GearOutput)

}  // namespace ombrik
