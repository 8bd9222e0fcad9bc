#pragma once

#include <string>
#include <vector>

#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;

// Lets an animation call operations of other objects: its events name an entry of this component.
class AnimatorEventComponent : public Component {
    DESCRIBED_CLASS(AnimatorEventComponent, Component)

public:
    struct Entry {
        DESCRIBED_RECORD(Entry)
        std::string Id;
        AuthoredEvent<> Event;
    };

    // Raises a NotFoundError for an unknown id.
    void TriggerEvent(const std::string& id);

private:
    std::vector<Entry> _animatorEvents;
};

// What animations and buttons can do to their object.
class SimpleAnimationCallbackHandler : public Component {
    DESCRIBED_CLASS(SimpleAnimationCallbackHandler, Component)

public:
    AuthoredEvent<> OnActivated;
    AuthoredEvent<> TriggerEvent0, TriggerEvent1, TriggerEvent2, TriggerEvent3, TriggerEvent4, TriggerEvent5,
        TriggerEvent6;
    AuthoredEvent<>& TriggerEvent(int index);  // raises an OutOfRangeError

    // For clips, which call operations by name.
    void Trigger0() { TriggerEvent0.Raise(); }
    void Trigger1() { TriggerEvent1.Raise(); }
    void Trigger2() { TriggerEvent2.Raise(); }
    void Trigger3() { TriggerEvent3.Raise(); }
    void Trigger4() { TriggerEvent4.Raise(); }
    void Trigger5() { TriggerEvent5.Raise(); }
    void Trigger6() { TriggerEvent6.Raise(); }

    // Both also act on the additional objects, before the object itself.
    void Destroy();
    void DeactivateThis();  // closes a popup properly

    void ToggleAnimationBool(const std::string& name);  // of the animator that content names
    void SetTrigger(const std::string& name);           // the others use the object's own animator
    void SetBoolTrue(const std::string& name);
    void SetBoolFalse(const std::string& name);

    void OnEnabled() override { OnActivated.Raise(); }

private:
    std::vector<Ref<SceneObject>> _additionalCallbackObjects;
    Ref<Animator> _anim;
};

// Keeps an animator switched off while nothing is to be seen of it.
class AnimatorHandler : public Component {
    DESCRIBED_CLASS(AnimatorHandler, Component)

public:
    // Switches the animator on and, after the length of the state that it is in now, off again.
    void SetTrigger(const std::string& name);

private:
    Routine DisableLater();

    Ref<Animator> _animator;
};

}  // namespace ombrik
