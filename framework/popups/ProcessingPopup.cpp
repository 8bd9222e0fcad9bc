/*
 * Keeps a popup open until its countdown runs out or the function returned by Show is called,
 * whichever comes first.
 */
#include "framework/popups/ProcessingPopup.h"

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"

namespace ombrik {

DESCRIBE(ProcessingPopup, (anim, Optional), _timeOutTimer)

std::function<void()> ProcessingPopup::Show(float timeOutSeconds) {
    if (!PopupSystem::Current()) return [] {};
    const auto popup = Popup::New<ProcessingPopup>().OnOpen(
        [timeOutSeconds](ProcessingPopup& opened) { opened.Open(timeOutSeconds); });
    return [popup] {
        // Asked again, since the popup system may have gone since Show.
        if (PopupSystem::Current()) popup.Cancel();
    };
}

void ProcessingPopup::Update() {
    if (!IsOpen()) return;
    // Unscaled, so a slowed or stopped game time doesn't prolong the wait.
    _timeOutTimer -= float(Clock::UnscaledDeltaTime());
    if (_timeOutTimer <= 0) Close();
}

void ProcessingPopup::OnClose() {
    if (anim) anim->SetBool("Active", false);
}

}  // namespace ombrik
