#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// Lets an upgraded card shrink from the middle of the screen into its place.
class GearUpgradedAnim : public Component {
    DESCRIBED_CLASS(GearUpgradedAnim, Component)

public:
    void OnFirstFrame() override { StartRoutine(Fly()); }

private:
    // Waits a frame, since the layout may still change the card's scale.
    Routine Fly() {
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

    Ref<RectTransform> _gearView;
    Ref<RectTransform> _gearRoot;  // the place where it ends
    float _startingScale = 2, _endingScale = 2;
    float _motionDuration = 0.25f;
    Curve _motionCurve, _scaleDownCurve;
};
DESCRIBE(GearUpgradedAnim, _gearView, _gearRoot, _startingScale, _endingScale, _motionDuration, _motionCurve,
         _scaleDownCurve)

}  // namespace ombrik
