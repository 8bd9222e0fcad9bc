#include "collection/spare/GearUpgradedAnim.h"

#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(GearUpgradedAnim, _gearView, _gearRoot, _startingScale, _endingScale, _motionDuration, _motionCurve,
         _scaleDownCurve)

void GearUpgradedAnim::OnFirstFrame() { StartRoutine(Fly()); }

// Waits a frame, since the layout may still change the card's scale.
Routine GearUpgradedAnim::Fly() {
    const auto card = _gearView->Owner();
    const auto put = [this, card](Ref<SceneObject> parent) {
        card->SetParent(parent, false);
        _gearView->SetAnchoredPosition({0, 0});
    };
    put(Owner());
    card->SetLocalScale(Vec3(1, 1, 1) * _startingScale);
    co_await wait::EndOfFrame();
    card->SetLocalScale(Vec3(1, 1, 1) * _startingScale);
    co_await TweenSequence()
        .Append(Tween::Move(card, _gearRoot->Owner()->Position(), _motionDuration).SetEase(_motionCurve))
        .Join(Tween::Scale(card, _endingScale, _motionDuration).SetEase(_scaleDownCurve));
    put(_gearRoot->Owner());
}

}  // namespace ombrik
