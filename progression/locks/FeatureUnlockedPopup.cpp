/*
 * Shows the text and picture of a feature, then after a delay fades the background while the
 * picture jumps to the target and takes on its size. Activate runs all this as one coroutine,
 * calls onComplete and then closes the popup.
 */
#include "progression/locks/FeatureUnlockedPopup.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(FeatureUnlockedPopup, _text, _image, _backgroundImage, _jumpHeight, _jumpDuration, _jumpDelayBase)

Task<> FeatureUnlockedPopup::Activate(std::string text, Ref<Image> target, std::function<void()> onComplete,
                                      Ref<Sprite> sprite) {
    const Ref<FeatureUnlockedPopup> self(this);
    _text->SetText(text);
    if (target && !sprite) sprite = target->Sprite();
    if (!sprite) {
        Log::Error("End target image is null");
        // Reported even without a picture, so that the caller can still finish its unlocking.
        if (onComplete) onComplete();
        Close();
        co_return;
    }
    _image->SetSprite(sprite);
    _image->Owner()->SetActive(true);  // hidden before it had a picture

    // With the defaults, 1 + 0.5 = 1.5 passes before the flight, which takes 1, so 2.5 in all.
    const float delay = _jumpDelayBase + 0.5f;
    TweenSequence flight;
    flight.AppendInterval(delay);
    flight.Append(Tween::Fade(_backgroundImage, 0, _jumpDuration));
    if (target) {
        const auto picture = _image->Owner(), goal = target->Owner();
        // The jump follows the picture's scale: a height of 200 at scale 0.5 gives 100.
        flight.Join(Tween::Move(picture, goal->Position(), _jumpDuration)
                        .AsJump(_jumpHeight * picture->Scale().Y)
                        .SetEase(Ease::InOutQuad));
        flight.Join(Tween::To(RectTransform::Of(*picture), &RectTransform::Size, &RectTransform::SetSize,
                              RectTransform::Of(*goal)->Size(), _jumpDuration));
    }
    flight.BindTo(this);
    co_await flight.Done();
    if (onComplete) onComplete();
    // The popup may have been destroyed during the wait or by onComplete.
    if (self) self->Close();
}

}  // namespace ombrik
