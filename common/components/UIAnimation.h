#pragma once

#include <vector>

#include "platform/motion/Tween.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

DESCRIBED_ENUM(AnimationType, Scale, Position, Fade, LocalRotate, PunchScale, PunchRotation, PunchPosition,
               PositionX, PositionY, PositionZ, RotationX, RotationY, RotationZ, ScaleX, ScaleY, ScaleZ,  //
               SetScale, SetPosition, SetRotation,  // at once; then the step only lasts
               Delay, Jump, WorldRotate)

// One step of a UIAnimation.
struct AnimatedProperties {
    DESCRIBED_RECORD(AnimatedProperties)

    ombrik::AnimationType AnimationType = ombrik::AnimationType::Scale;
    float Duration = 1;
    Easing Ease = ombrik::Ease::OutQuad;
    bool BlockNext = true;  // the next step waits until nothing moves any more

    // Steps that change one number (a fade, one axis) go from value to value, the others from vector to
    // vector.
    bool HasStartValue = true;  // otherwise it goes on from where things are
    Vec3 StartVector;
    Vec3 EndVector;
    float StartValue = 0;
    float EndValue = 0;
    bool IsRelative = false;  // the end is seen from the start

    int LoopCount = 1;  // -1: endless
    ombrik::LoopType LoopType = ombrik::LoopType::Restart;
    bool UseShortestRotation = false;
    float PunchElasticity = 1;
    int PunchVibration = 10;
    float Power = 1;  // height of a jump
    int NumberOfJumps = 1;
};

// Moves its object through a list of steps that content writes down:
//
//     "UIAnimation": {"animations": [
//         {"animationType": "Fade", "endValue": 1, "duration": 0.2, "blockNext": false},
//         {"animationType": "Scale", "endVector": [1, 1, 1], "duration": 0.3, "ease": "OutBack"}]}
//
// A step never runs together with another one that changes the same. What moves when the component is disabled
// goes to its end at once.
class UIAnimation : public Component {
    DESCRIBED_CLASS(UIAnimation, Component)

public:
    bool PlayOnActivation = true;
    float StartDelay = 0;
    int LoopCount = 1;  // of the whole list; -1: endless
    bool IgnoreTimeScale = false;
    std::vector<AnimatedProperties> Animations;
    AuthoredEvent<> OnStart;  // of each pass
    AuthoredEvent<> OnComplete;

    void TriggerAnimation();  // from the beginning
    void ForceDisable();      // as if the component was disabled
    // The same as a part of another routine.
    Routine IAnimate();

    void OnEnabled() override;
    void OnDisabled() override { ForceDisable(); }

private:
    struct RunningTween {
        ombrik::AnimationType AnimationType;
        ombrik::Tween Tween;
    };

    Routine Play(AnimatedProperties step);
    void InitStates(const AnimatedProperties& step) const;
    std::vector<Tween> CreateTweens(const AnimatedProperties& step) const;
    bool IsMoving();
    RoutineWait Wait(float seconds) const;

    std::vector<RunningTween> _tweens;
};

}  // namespace ombrik
