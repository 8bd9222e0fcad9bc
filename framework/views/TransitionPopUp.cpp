/*
 * Ties the completion of showing and hiding to animations: Show and Hide store the callback and
 * set an animator flag, and the matching AnimationCompleted method calls it later.
 */
#include "framework/views/TransitionPopUp.h"

#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(TransitionPopUp, _animator, _openAudioSource, _closeAudioSource, ShowAnimationCompleted,
         HideAnimationCompleted, PlayOpenSound, PlayCloseSound)

void TransitionPopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                           const Action& onShowCompleted) {
    // The completion callback is held back here; the base would call it at once, before the
    // animation has run.
    BasePopUp::Show(std::move(data), onShowStarted);
    _onShowCompleted = onShowCompleted;
    _animator->SetBool("Active", true);
}

void TransitionPopUp::Hide(const Action& onHideStarted, const Action& onHideCompleted) {
    // The base Hide is not called, as it would set the alpha to 0 before the closing animation
    // could be seen. IsVisible stays true until HideAnimationCompleted.
    if (onHideStarted) onHideStarted();
    _onHideCompleted = onHideCompleted;
    _animator->SetBool("Deactivate", true);
}

void TransitionPopUp::ShowAnimationCompleted() {
    // The member is emptied before the call, so a repeated signal does nothing.
    if (const Action completed = std::exchange(_onShowCompleted, nullptr)) completed();
}

void TransitionPopUp::PlayOpenSound() { _openAudioSource->Play(); }
void TransitionPopUp::PlayCloseSound() { _closeAudioSource->Play(); }

void TransitionPopUp::HideAnimationCompleted() {
    _isVisible = false;
    if (const Action completed = std::exchange(_onHideCompleted, nullptr)) completed();
}

}  // namespace ombrik
