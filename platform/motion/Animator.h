#pragma once

#include <memory>
#include <vector>

#include "platform/core/Event.h"
#include "platform/motion/AnimatorController.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Moves its object and those below by the states of an AnimatorController. Whatever waits for the events of
// its states may rely on them: they come in order, each once a pass, however long a frame takes, with or
// without a window. What it moves is moved without one too, unless content says "onlyLooks".
//
// Names that the controller does not have do nothing. Properties change only while a state runs: what others
// set after its end stays. A property that a state leaves alone goes back to what it was before the first
// state that changed it.
class Animator : public Component {
    DESCRIBED_CLASS(Animator, Component)

public:
    Animator();
    ~Animator() override;

    // A trigger is a flag that the transition that it opens takes back.
    void SetTrigger(AnimatorId parameter) { SetNumber(parameter, 1); }
    void ResetTrigger(AnimatorId parameter) { SetNumber(parameter, 0); }
    void SetBool(AnimatorId parameter, bool value) { SetNumber(parameter, value); }
    bool GetBool(AnimatorId parameter) const { return GetNumber(parameter) != 0; }
    void SetInteger(AnimatorId parameter, int value) { SetNumber(parameter, value); }
    void SetFloat(AnimatorId parameter, float value) { SetNumber(parameter, value); }
    float GetFloat(AnimatorId parameter) const { return static_cast<float>(GetNumber(parameter)); }

    // 0 freezes it. Disabling the component does so too, and then what code sets stays.
    void SetSpeed(float speed) {
        Wake();
        _speed = speed;
    }
    float Speed() const { return _speed; }
    // Otherwise it starts anew, with all parameters, when its object is activated again.
    void SetKeepsStateWhileInactive(bool keeps) { _keepsStateWhileInactive = keeps; }
    // No rule reads what it moves: without a display it then moves nothing, and only states and events go on.
    void SetOnlyLooks(bool isOnlyLooks) {
        Wake();
        _isOnlyLooks = isOnlyLooks;
    }

    // Goes to a state, also to the current one, at a part of its length: 1 is its end. Events up to there
    // are left out. Shows at the next step.
    void Play(AnimatorId state, float normalizedTime = 0);
    // One step now, of that many seconds. With 0 a trigger or state set just before shows at once.
    void Advance(double seconds);
    // Everything back to how it was before the first step, and the first state from its start.
    void Rebind();

    AnimatorId CurrentState() const;  // 0 when there is none
    float CurrentLength() const;      // in seconds, at speed 1
    // 1 when the state has run once; in a loop it goes on growing.
    float NormalizedTime() const;

    void SetController(Ref<AnimatorController> controller);
    const Ref<AnimatorController>& Controller() const { return _controller; }
    Event<> Moved;  // after each step that changed something

    void OnEnabled() override;
    void OnDisabled() override;
    // For the frame loop.
    static void StepAll();
    static void ShowBeginnings();

private:
    struct Machine;

    void SetNumber(AnimatorId parameter, double value);
    double GetNumber(AnimatorId parameter) const;
    const std::shared_ptr<Machine>& Prepared() const;
    bool IsSeen() const;  // what it moves counts
    // One that only waits isn't visited by the frame loop. Whoever looks at it or changes it wakes it.
    void Wake() const;
    void Rest();
    static void DropStopped();

    Ref<AnimatorController> _controller;
    float _speed = 1;
    bool _keepsStateWhileInactive = false;
    bool _isRealTime = false;  // the time scale does not touch it
    bool _isOnlyLooks = false;
    int _place = -1;                            // among those that run
    mutable std::shared_ptr<Machine> _machine;  // made at the first use
};

}  // namespace ombrik
