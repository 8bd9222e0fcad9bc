/*
 * Shows experience as text and as a bar that moves instead of stretching. OnCreated notes the
 * empty position, one bar width to the left, so it must run before PlaceAt is used. SetFillamount
 * jumps to a fraction, and DoFillamount glides there.
 */
#include "collection/gears/XpBar.h"

#include <algorithm>

#include "items/NumberExtension.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(XpBar, (_root, Optional), Xp, (PendingXP, Optional), _fillbar, (_fillingUP, Optional),
         (_maxedOut, Optional), (_fillingAnimator, Optional))

void XpBar::OnCreated() { _fillbarStartPosition = {-_fillbar->Size().X, _fillbar->AnchoredY()}; }

void XpBar::Initialize(double experience, double needed) {
    Xp->SetText(NumberExtension::Format(experience, 1) + "/" + NumberExtension::Format(needed, 1));
    // With nothing needed the bar is full, which also avoids dividing by zero.
    SetFillamount(needed > 0 ? static_cast<float>(experience / needed) : 1);
}

// For a bar 200 wide at height 0, empty is (-200, 0), and 30 of 120 gives 0.25 and (-150, 0).
// Fractions outside 0 to 1 are clamped, so the bar can't overshoot.
Vec2 XpBar::PlaceAt(float fraction) const {
    return Lerp(_fillbarStartPosition, Vec2(0, 0), std::clamp(fraction, 0.0f, 1.0f));
}

void XpBar::SetFillamount(float fraction) { _fillbar->SetAnchoredPosition(PlaceAt(fraction)); }

Tween XpBar::DoFillamount(float fraction, float seconds) {
    return Tween::AnchoredMove(_fillbar, PlaceAt(fraction), seconds);
}

void XpBar::SetBarChangingAnimationState(bool isChanging) {
    if (_fillingAnimator) _fillingAnimator->SetBool("Filling", isChanging);
}

void XpBar::SetFillingUpState(bool isFilling) {
    if (_fillingUP) _fillingUP->SetActive(isFilling);
    if (_maxedOut) _maxedOut->SetActive(!isFilling);
}

Ref<SceneObject> XpBar::Root() const { return _root ? _root : Owner(); }

}  // namespace ombrik
