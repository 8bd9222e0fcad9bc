// Actions that animate the performer and play its sounds.

#include <set>

#include "actions/library/Attack.h"
#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopKinds.h"
#include "battlefield/units/TroopMovementController.h"
#include "common/components/AudioSourceVariable.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Suggestion.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

// Logs a trigger or flag that the animator doesn't have, or a flag that is used as a trigger: both would
// otherwise go unnoticed.
void TellOfSlip(const ActionReferences& references, const Ref<Animator>& animator, const std::string& name,
                bool isTrigger) {
    const auto& controller = animator->Controller();
    if (!controller) return;
    // The default value tells the kind: a string marks a trigger, anything else a flag. So a flag
    // with the right name doesn't pass as a trigger.
    const auto isOfKind = [&](const auto& known) { return known.second.IsString() == isTrigger; };
    for (const auto& known : controller->Parameters) {
        if (known.first == name && isOfKind(known)) return;
    }
    // Actions run again and again, so each message is logged once until the reset hook clears the
    // set.
    static std::set<std::string> told;
    static const ResetHook reset([] { told.clear(); });
    std::vector<std::string> names;
    for (const auto& known : controller->Parameters) {
        // Only names of the wanted kind are collected, so the suggestion is one that would work.
        if (isOfKind(known)) names.push_back(known.first);
    }
    const auto unit = references.SourceView.As<TroopController>();
    const std::string message =
        Format("{0}there is no {1} \"{2}\" in assets/{3}.json{4}",
               unit && unit->Troop ? Format("assets/{0}.json: ", unit->Troop->Path()) : "",
               isTrigger ? "trigger" : "flag", name, controller->Path(), DidYouMean(name, names));
    if (told.insert(message).second) Log::Error(message, animator.Get());
}

// Does nothing without a view, an animator or a name, so callers can pass an authored trigger that
// was left empty.
void SetTrigger(const ActionReferences& references, const std::string& trigger) {
    const auto animator = references.SourceView ? references.SourceView->Animator() : nullptr;
    if (!animator || trigger.empty()) return;
    // Set first and checked afterwards: the check only logs and never holds back the trigger.
    animator->SetTrigger(trigger);
    TellOfSlip(references, animator, trigger, true);
}

}  // namespace

// A strike: it swings, does what it does, and recovers.
class AnimatedActionData : public AActionData {
    AUTHORED_CLASS(AnimatedActionData, AActionData)

    float WindUpDuration = 0;
    // Seconds to wait after the actions are done, before the movement is freed.
    float RecoveryDuration = 0;
    std::string AnimationTrigger;
    bool BlockMovement = false;
    // Run between the two waits. The first one that can foresee its damage is booked before the
    // wind-up starts.
    ActionDataList Actions;
};

// Plays the trigger, waits, runs its children and waits again. Blocker and booking are local
// objects of the coroutine, so they are undone on each way out, including a cancellation.
class AnimatedAction : public ACompositeAction<AnimatedActionData> {
    using Live::Live;
    // Created together with the action, since the booking has to look through them before any of
    // them runs.
    const Children _actions = CreateChildren(_data->Actions);

    // Lets the unit stand still, and frees it however the action ends.
    struct StandStill {
        Ref<TroopMovementController> Movement;
        const void* Source;
        // Without a unit, which is also how a strike that doesn't block is expressed, neither this
        // nor the destructor does anything.
        StandStill(const Ref<TroopController>& troop, const void* source)
            : Movement(troop ? troop->MovementController : nullptr), Source(source) {
            if (Movement) Movement->AddMovementBlocker(Source);
        }
        // A copy would remove the blocker a second time, and too early.
        StandStill(const StandStill&) = delete;
        ~StandStill() {
            // The unit may have been destroyed during the strike.
            if (Movement) Movement->RemoveMovementBlocker(Source);
        }
    };

    // Books the damage of the first attack on its target, so that other units choose another one.
    struct Booking {
        std::shared_ptr<IForeseenAttack> Attack;
        // Stops at the first match: further attacks in the same strike are not booked.
        explicit Booking(const ActionList& actions) {
            for (std::size_t i = 0; i < actions.size() && !Attack; ++i)
                Attack = std::dynamic_pointer_cast<IForeseenAttack>(actions[i]);
            if (Attack) Attack->Book();
        }
        Booking(const Booking&) = delete;
        ~Booking() {
            // Given back when the strike ends, whether or not the attack was carried out, so a
            // cancelled strike doesn't keep others away from the target.
            if (Attack) Attack->ReleaseBooking();
        }
    };

    Task<> Execute() override {
        // Comes before the wind-up, as that is when other units could choose the same target.
        // Being declared first, it is released last, after the movement is free.
        const Booking booking(ListOf(_actions));
        // The blocker's key is this action, not the unit's action source as in SetMovementAction,
        // so neither of the two lifts the block of the other.
        const StandStill standStill(
            _data->BlockMovement ? _references.SourceView.As<TroopController>() : nullptr, this);
        SetTrigger(_references, _data->AnimationTrigger);
        co_await Wait(_data->WindUpDuration);
        co_await ExecuteActionsAsync(_actions);
        co_await Wait(_data->RecoveryDuration);
    }
};
ACTION_CLASS(AnimatedAction, "Action - AnimatedAction", AnimatedActionData, WindUpDuration, RecoveryDuration,
             AnimationTrigger, BlockMovement, Actions)

class AnimationSetTriggerActionData : public AActionData {
    AUTHORED_CLASS(AnimationSetTriggerActionData, AActionData)
    std::string TriggerName;
};
class AnimationSetTriggerAction : public AAction<AnimationSetTriggerActionData> {
    using Live::Live;
    void Act() override {
        // Unlike a strike, this runs for an instant and leaves no state behind, so it needs no
        // cleanup.
        if (!_references.IsSourceViewNull()) SetTrigger(_references, _data->TriggerName);
    }
};
ACTION_CLASS(AnimationSetTriggerAction, "Action - AnimationSetTrigger", AnimationSetTriggerActionData,
             TriggerName)

// Sets a flag of the animator. True goes back to false when the effect ends.
class AnimationSetBoolActionData : public AActionData {
    AUTHORED_CLASS(AnimationSetBoolActionData, AActionData)
    std::string BoolName;
    bool BoolValue = false;
};
class AnimationSetBoolAction : public AAction<AnimationSetBoolActionData> {
    using Live::Live;
    void Act() override {
        if (_references.IsSourceViewNull()) return;
        const auto animator = _references.SourceView->Animator();
        animator->SetBool(_data->BoolName, _data->BoolValue);
        // Logs a misspelled flag, or a trigger used as a flag; the call above has been made in any
        // case.
        TellOfSlip(_references, animator, _data->BoolName, false);
        // Setting a flag to false is not undone, so it stays false after the effect.
        if (!_data->BoolValue) return;
        OnCleanup([this, animator] {
            if (animator) animator->SetBool(_data->BoolName, false);
        });
    }
};
ACTION_CLASS(AnimationSetBoolAction, "Action - AnimationSetBool", AnimationSetBoolActionData, BoolName,
             BoolValue)

class AnimatorSetSpeedData : public AActionData {
    AUTHORED_CLASS(AnimatorSetSpeedData, AActionData)
    OptionalFloatParameter Speed;
};
class AnimatorSetSpeed : public AAction<AnimatorSetSpeedData> {
    using Live::Live;
    void Act() override {
        const auto animator = _references.SourceView->Animator();
        animator->SetSpeed(Get(_data->Speed));
        // Returns to the normal speed of 1, not to the speed found before. The animator may be
        // gone by then.
        OnCleanup([animator] {
            if (animator) animator->SetSpeed(1);
        });
    }
};
ACTION_CLASS(AnimatorSetSpeed, "Action - AnimatorSetSpeed", AnimatorSetSpeedData, Speed)

class AudioActionData : public AActionData {
    AUTHORED_CLASS(AudioActionData, AActionData)
    bool CanPlayBasicHit = true;
    BoolParameter HasCrit;
};
// A critical hit has its own sound, which comes first and doesn't depend on CanPlayBasicHit. That
// flag only silences the ordinary hit.
class AudioAction : public AAction<AudioActionData> {
    using Live::Live;
    void Act() override {
        const auto provider = _references.SourceView.As<IAttackAudioProvider>();
        if (!provider) return;
        Ref<AudioSourceVariable> sound;
        if (Get(_data->HasCrit))
            sound = provider->CriticalHitAttackSource();
        else if (_data->CanPlayBasicHit)
            sound = provider->BasicHitAttackSource();
        // Performers may lack either sound; then the action is silent.
        if (sound) sound->Play();
    }
};
ACTION_CLASS(AudioAction, "Action - AudioAction", AudioActionData, CanPlayBasicHit, HasCrit)

DESCRIBED_ENUM(ParticleAction, PLAY, STOP)

class ParticleSystemActionData : public AActionData {
    AUTHORED_CLASS(ParticleSystemActionData, AActionData)
    ParticleAction Action{};
    bool WithChildren = true;
    // Only used when stopping; playing ignores it.
    ParticleStop StopBehavior = ParticleStop::StopEmitting;
    ParticleSystemParameter ParticleSystemInput;
};
// Starts or stops an effect that another action has put on the blackboard. If there is none,
// nothing happens.
class ParticleSystemAction : public AAction<ParticleSystemActionData> {
    using Live::Live;
    void Act() override {
        const auto particles = Get(_data->ParticleSystemInput);
        if (!particles) return;
        if (_data->Action == ParticleAction::PLAY)
            particles->Play(_data->WithChildren);
        else
            particles->Stop(_data->WithChildren, _data->StopBehavior);
    }
};
ACTION_CLASS(ParticleSystemAction, "Action - particle system", ParticleSystemActionData, Action, WithChildren,
             StopBehavior, ParticleSystemInput)

}  // namespace ombrik
