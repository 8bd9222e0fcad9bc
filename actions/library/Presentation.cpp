// What makes the performer of an action seen and heard.

#include "actions/blackboard/ParameterForms.h"
#include "actions/runtime/Action.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/motion/Animator.h"

namespace ombrik {

// A strike: it swings, does what it does, and recovers.
class AnimatedActionData : public AActionData {
    AUTHORED_CLASS(AnimatedActionData, AActionData)

    float WindUpDuration = 0;
    float RecoveryDuration = 0;
    std::string AnimationTrigger;
    bool BlockMovement = false;
    ActionDataList Actions;
};

class AnimatedAction : public ACompositeAction<AnimatedActionData> {
    using Live::Live;
    const Children _actions = CreateChildren(_data->Actions);

    // However the action ends, the unit can walk again.
    struct StandStill {
        Ref<TroopMovementController> Movement;
        const void* Source;
        StandStill(const Ref<TroopController>& troop, const void* source)
            : Movement(troop ? troop->MovementController : nullptr), Source(source) {
            if (Movement) Movement->AddMovementBlocker(Source);
        }
        StandStill(const StandStill&) = delete;
        ~StandStill() {
            if (Movement) Movement->RemoveMovementBlocker(Source);
        }
    };

    Task<> Execute() override {
        const StandStill standStill(
            _data->BlockMovement ? _references.SourceView.As<TroopController>() : nullptr, this);
        if (const auto animator = _references.SourceView ? _references.SourceView->Animator() : nullptr;
            animator && !_data->AnimationTrigger.empty())
            animator->SetTrigger(_data->AnimationTrigger);
        co_await Wait(_data->WindUpDuration);
        co_await ExecuteActionsAsync(_actions);
        co_await Wait(_data->RecoveryDuration);
    }
};
ACTION_CLASS(AnimatedAction, "Action - AnimatedAction", AnimatedActionData, WindUpDuration, RecoveryDuration,
             AnimationTrigger, BlockMovement, Actions)

}  // namespace ombrik
