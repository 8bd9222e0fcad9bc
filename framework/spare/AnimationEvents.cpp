/*
 * Three components that turn calls by name or number into actions on objects. The first raises an
 * authored event looked up by its id, the second raises numbered events, removes or hides its
 * object and sets animator parameters, and the third enables an animator just for the time of a
 * triggered state. They share no state with each other.
 */
#include "framework/spare/AnimationEvents.h"

#include <algorithm>

#include "common/utility/UsefulExtensions.h"
#include "framework/popups/Popup.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(AnimatorEventComponent::Entry, Id, Event)
DESCRIBE(AnimatorEventComponent, _animatorEvents, TriggerEvent)
DESCRIBE(SimpleAnimationCallbackHandler, OnActivated, TriggerEvent0, TriggerEvent1, TriggerEvent2,
         TriggerEvent3, TriggerEvent4, TriggerEvent5, TriggerEvent6, Trigger0, Trigger1, Trigger2, Trigger3,
         Trigger4, Trigger5, Trigger6, _additionalCallbackObjects, (_anim, Optional), Destroy, DeactivateThis,
         ToggleAnimationBool, SetTrigger, SetBoolTrue, SetBoolFalse)
DESCRIBE(AnimatorHandler, _animator, SetTrigger)

void AnimatorEventComponent::TriggerEvent(const std::string& id) {
    // If two entries have the same id, the first one is raised.
    const auto found = std::ranges::find(_animatorEvents, id, &Entry::Id);
    if (found == _animatorEvents.end()) throw NotFoundError(Name() + " has no animator event " + id + ".");
    found->Event.Raise();
}

AuthoredEvent<>& SimpleAnimationCallbackHandler::TriggerEvent(int index) {
    AuthoredEvent<>* const events[] = {&TriggerEvent0, &TriggerEvent1, &TriggerEvent2, &TriggerEvent3,
                                       &TriggerEvent4, &TriggerEvent5, &TriggerEvent6};
    // Valid are 0 to 6. The size is signed, so a negative index compares correctly.
    if (index < 0 || index >= std::ssize(events))
        throw OutOfRangeError("There is no trigger event " + std::to_string(index) + ".");
    return *events[index];
}

void SimpleAnimationCallbackHandler::Destroy() {
    // Qualified, because the method of the same name hides the free function here.
    for (const auto& object : _additionalCallbackObjects) ombrik::Destroy(object);
    ombrik::Destroy(Owner());
}

void SimpleAnimationCallbackHandler::DeactivateThis() {
    UsefulExtensions::SetActive(_additionalCallbackObjects, false);
    Owner()->SetActive(false);
    // Comes last, when the object is already inactive; an object without a popup just stays so.
    if (const auto popup = Owner()->GetComponent<Popup>()) popup->Close();
}

void SimpleAnimationCallbackHandler::ToggleAnimationBool(const std::string& name) {
    // Works on _anim, which may be unset, and not on an animator looked up on the object.
    if (_anim)
        _anim->SetBool(name, !_anim->GetBool(name));
    else
        Log::Error("Did not assign the Animator on " + Name() + "!", this);
}

void SimpleAnimationCallbackHandler::SetTrigger(const std::string& name) {
    // Requires an Animator on this very object; _anim plays no part.
    Owner()->GetComponent<Animator>()->SetTrigger(name);
}

void SimpleAnimationCallbackHandler::SetBoolTrue(const std::string& name) {
    Owner()->GetComponent<Animator>()->SetBool(name, true);
}

void SimpleAnimationCallbackHandler::SetBoolFalse(const std::string& name) {
    Owner()->GetComponent<Animator>()->SetBool(name, false);
}

void AnimatorHandler::SetTrigger(const std::string& name) {
    // An earlier countdown may have left it disabled, so it is enabled before the trigger is set.
    _animator->SetEnabled(true);
    _animator->SetTrigger(name);
    // Otherwise the countdown of an earlier trigger would switch the animator off in the middle of
    // this one. While the component is inactive no new countdown starts, and the animator stays
    // on.
    StopAllRoutines();
    if (IsActiveAndEnabled()) StartRoutine(DisableLater());
}

Routine AnimatorHandler::DisableLater() {
    co_await wait::Seconds(_animator->CurrentLength());
    _animator->SetEnabled(false);
}

}  // namespace ombrik
