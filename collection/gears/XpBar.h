#pragma once

#include "framework/widgets/ViewRoot.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class RectTransform;
class Text;

// How far a gear is on its way to the next level: a bar that slides in from the left.
class XpBar : public Component, public IViewRoot {
    DESCRIBED_CLASS(XpBar, Component)

public:
    void Initialize(double experience, double needed);
    void SetFillamount(float fraction);
    Tween DoFillamount(float fraction, float seconds);
    void SetBarChangingAnimationState(bool isChanging);
    void SetFillingUpState(bool isFilling);  // false: the gear has no further level
    Ref<SceneObject> Root() const override;

    void OnCreated() override;

    Ref<Text> Xp;         // "30/120"
    Ref<Text> PendingXP;  // what is about to be added; may be null

private:
    Vec2 PlaceAt(float fraction) const;

    Ref<SceneObject> _root;  // these may be null
    Ref<SceneObject> _fillingUP, _maxedOut;
    Ref<Animator> _fillingAnimator;
    Ref<RectTransform> _fillbar;
    Vec2 _fillbarStartPosition;
};

}  // namespace ombrik
