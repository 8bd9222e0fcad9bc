/*
 * Plays a list of steps as tweens on the component's own object, driven by one routine. IAnimate
 * sets the start states, waits out the delay and walks the list once per pass; Play turns a step
 * into tweens or a plain wait. What is in motion is kept in _tweens, and steps and passes wait
 * until IsMoving finds that list empty. Stopping the routine does not stop the tweens, so they are
 * ended separately: IAnimate kills the old ones, ForceDisable completes them.
 */
#include "common/components/UIAnimation.h"

#include <algorithm>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(AnimatedProperties, AnimationType, Duration, Ease, BlockNext, HasStartValue, StartVector, EndVector,
         StartValue, EndValue, IsRelative, LoopCount, LoopType, UseShortestRotation, PunchElasticity,
         PunchVibration, Power, NumberOfJumps)
DESCRIBE(UIAnimation, Animations, PlayOnActivation, StartDelay, LoopCount, IgnoreTimeScale, OnStart,
         OnComplete, TriggerAnimation, ForceDisable)

namespace {

using enum AnimationType;

// The one of the three numbers that a step for a single axis changes.
float& AxisOf(Vec3& vector, AnimationType type) {
    switch (type) {
        case RotationX:
        case ScaleX:
            return vector.X;
        case RotationY:
        case ScaleY:
            return vector.Y;
        // Stands for RotationZ and ScaleZ. The callers pass nothing but the single axis types of
        // rotation and scale.
        default:
            return vector.Z;
    }
}

// Works on a copy: {1, 2, 3} with ScaleY and 5 gives {1, 5, 3}, and the caller's vector stays as
// it is.
Vec3 Replaced(Vec3 vector, AnimationType type, float value) {
    AxisOf(vector, type) = value;
    return vector;
}

}  // namespace

void UIAnimation::OnEnabled() {
    if (PlayOnActivation) TriggerAnimation();
}

void UIAnimation::TriggerAnimation() {
    // Without this the earlier run would go on beside the new one, and both would add to _tweens.
    StopAllRoutines();
    StartRoutine(IAnimate());
}

void UIAnimation::ForceDisable() {
    // Comes before the tweens are completed, or a routine that waits for them would find nothing
    // moving and go on to its next step.
    StopAllRoutines();
    // The member is emptied before the loop starts, so whatever Complete sets off cannot change
    // the list that is being walked.
    for (const auto& running : std::exchange(_tweens, {})) running.Tween.Complete();
}

Routine UIAnimation::IAnimate() {
    for (const auto& running : std::exchange(_tweens, {})) running.Tween.Kill();
    // Start values are set before the delay, so that an object that fades in from 0 is not seen
    // while it waits. If two steps set the same thing, the later one's start holds until Play
    // comes to the first.
    for (const auto& step : Animations) {
        if (step.HasStartValue) InitStates(step);
    }
    for (double delay = StartDelay; delay > 0;) {
        // The current frame is taken off before the wait. A delay of 0.05 with frames of 0.02 s
        // goes to 0.03, 0.01 and -0.01, thus three waits; a delay of 0 waits for none.
        delay -= IgnoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
        co_await wait::NextFrame();
    }

    int passes = 0;
    // The list runs at least once, so a LoopCount of 0 does the same as 1.
    do {
        const auto firstFrame = Clock::FrameCount();
        ++passes;
        OnStart.Raise();
        // Walks a copy, because Animations may be changed by OnStart or while a step is waiting.
        // Such a change counts from the next pass.
        for (const auto& step : std::vector(Animations)) co_await Play(step);
        // Steps that did not block the next one can still be moving here. A tween with endless
        // loops keeps the pass from ever getting beyond this line.
        co_await wait::Until([this] { return !IsMoving(); });
        // Raised after each pass and not just after the last: three times for a LoopCount of 3
        // that runs through.
        OnComplete.Raise();
        // A list without anything that lasts must not hold up the game.
        if (Clock::FrameCount() == firstFrame) co_await wait::NextFrame();
    } while (LoopCount < 0 || passes < LoopCount);
}

// The step is taken by value so that it lives in the routine itself across all the waits.
Routine UIAnimation::Play(AnimatedProperties step) {
    const auto changesTheSame = [&](const RunningTween& running) {
        return running.AnimationType == step.AnimationType;
    };
    // IsMoving goes first because it drops finished tweens, which would otherwise still match.
    // Only an equal type holds the step back, but then it waits until everything has come to rest.
    if (IsMoving() && std::ranges::any_of(_tweens, changesTheSame)) {
        co_await wait::Until([this] { return !IsMoving(); });
    }

    // These steps have no tween, and their goal is StartVector. So it is applied even if
    // HasStartValue is off.
    const bool isInstant = step.AnimationType == SetScale || step.AnimationType == SetPosition ||
                           step.AnimationType == SetRotation;
    // Must precede CreateTweens, which reads the object's current rotation for the steps that turn
    // a single axis.
    if (step.HasStartValue || isInstant) InitStates(step);
    const auto tweens = CreateTweens(step);
    // Covers the instant steps, Delay, and a Fade on an object with neither Image nor CanvasGroup.
    // They last for their Duration whatever BlockNext says.
    if (tweens.empty()) co_await Wait(step.Duration);
    for (const Tween& tween : tweens) {
        tween.SetEase(step.Ease).SetRelative(step.IsRelative).SetLoops(step.LoopCount, step.LoopType);
        tween.SetRealTime(IgnoreTimeScale);
        _tweens.push_back({step.AnimationType, tween});
    }
    // Waits for earlier steps too. If a fade of 2 s does not block and a scale of 0.3 s after it
    // does, the third step starts only when the fade is done.
    if (!tweens.empty() && step.BlockNext) co_await wait::Until([this] { return !IsMoving(); });
}

RoutineWait UIAnimation::Wait(float seconds) const {
    return IgnoreTimeScale ? wait::RealSeconds(seconds) : wait::Seconds(seconds);
}

// Finished tweens stay in the list until this is asked, so ask before reading _tweens.
bool UIAnimation::IsMoving() {
    std::erase_if(_tweens, [](const RunningTween& running) { return !running.Tween.IsActive(); });
    return !_tweens.empty();
}

void UIAnimation::InitStates(const AnimatedProperties& step) const {
    const auto object = Owner();
    const auto rect = object->GetComponent<RectTransform>();
    switch (step.AnimationType) {
        case Scale:
        case PunchScale:
        case SetScale:
            object->SetLocalScale(step.StartVector);
            break;
        case Position:
        case SetPosition:
            // On a canvas the anchored position counts and Z is dropped; other objects are placed
            // relative to their parent. The Position tween makes the same choice.
            if (rect)
                rect->SetAnchoredPosition(Vec2::Of(step.StartVector));
            else
                object->SetLocalPosition(step.StartVector);
            break;
        case Fade:
            // An object can have both, and then both are set, just as CreateTweens fades both.
            if (const auto image = object->GetComponent<Image>()) image->SetAlpha(step.StartValue);
            if (const auto group = object->GetComponent<CanvasGroup>()) group->SetAlpha(step.StartValue);
            break;
        case LocalRotate:
        case WorldRotate:
        case PunchRotation:
        case PunchPosition:
        case SetRotation:
            object->SetRotation(Quaternion::FromEuler(step.StartVector));
            break;
        case PositionX:
            if (rect) rect->SetAnchoredX(step.StartValue);
            break;
        case PositionY:
            if (rect)
                rect->SetAnchoredY(step.StartValue);
            else
                object->SetPosition({object->Position().X, step.StartValue, object->Position().Z});
            break;
        case PositionZ:
            if (!rect) object->SetPosition({object->Position().X, object->Position().Y, step.StartValue});
            break;
        case RotationX:
        case RotationY:
        case RotationZ:
            object->SetRotation(Quaternion::FromEuler(
                Replaced(object->Rotation().ToEuler(), step.AnimationType, step.StartValue)));
            break;
        case ScaleX:
        case ScaleY:
        case ScaleZ:
            // The other two axes keep the scale they have at this moment.
            object->SetLocalScale(Replaced(object->LocalScale(), step.AnimationType, step.StartValue));
            break;
        case Jump:
            object->SetLocalPosition(step.StartVector);
            break;
        // There is no default, which lets a compiler warn when a new type is not handled here.
        case Delay:
            break;
    }
}

// Creates the tweens only; Play gives them easing, loops and clock, the same way for each type. An
// empty list tells Play to wait for the duration instead.
std::vector<Tween> UIAnimation::CreateTweens(const AnimatedProperties& step) const {
    const auto object = Owner();
    const auto rect = object->GetComponent<RectTransform>();
    const Turn turn = step.UseShortestRotation ? Turn::Shortest : Turn::AsGiven;
    const float duration = step.Duration;
    switch (step.AnimationType) {
        case Scale:
            return {Tween::Scale(object, step.EndVector, duration)};
        case Position:
            if (!rect) return {Tween::LocalMove(object, step.EndVector, duration)};
            return {Tween::AnchoredMove(rect, Vec2::Of(step.EndVector), duration)};
        case Fade: {
            // Holds none, one or two tweens, depending on which of the components the object has.
            std::vector<Tween> fades;
            if (const auto image = object->GetComponent<Image>()) {
                fades.push_back(Tween::Fade(image, step.EndValue, duration));
            }
            if (const auto group = object->GetComponent<CanvasGroup>()) {
                fades.push_back(Tween::Fade(group, step.EndValue, duration));
            }
            return fades;
        }
        case LocalRotate:
            return {Tween::LocalRotate(object, step.EndVector, duration, turn)};
        case WorldRotate:
            return {Tween::Rotate(object, step.EndVector, duration, turn)};
        case PunchScale:
            return {Tween::Scale(object, step.EndVector, duration)
                        .AsPunch(step.PunchVibration, step.PunchElasticity)};
        case PunchRotation:
            return {Tween::LocalRotate(object, step.EndVector, duration)
                        .AsPunch(step.PunchVibration, step.PunchElasticity)};
        case PunchPosition:
            return {Tween::LocalMove(object, step.EndVector, duration)
                        .AsPunch(step.PunchVibration, step.PunchElasticity)};
        case PositionX:
            if (!rect) return {Tween::LocalMove(object, Axis::X, step.EndValue, duration)};
            return {Tween::AnchoredMove(rect, Axis::X, step.EndValue, duration)};
        case PositionY:
            if (!rect) return {Tween::LocalMove(object, Axis::Y, step.EndValue, duration)};
            return {Tween::AnchoredMove(rect, Axis::Y, step.EndValue, duration)};
        case PositionZ:
            return {Tween::LocalMove(object, Axis::Z, step.EndValue, duration)};
        case RotationX:
        case RotationY:
        case RotationZ: {
            const Vec3 end = Replaced(object->Rotation().ToEuler(), step.AnimationType, step.EndValue);
            return {Tween::LocalRotate(object, end, duration, turn)};
        }
        // Each axis has a type and a tween of its own, so a ScaleX that does not block can run
        // together with a ScaleY.
        case ScaleX:
            return {Tween::Scale(object, Axis::X, step.EndValue, duration)};
        case ScaleY:
            return {Tween::Scale(object, Axis::Y, step.EndValue, duration)};
        case ScaleZ:
            return {Tween::Scale(object, Axis::Z, step.EndValue, duration)};
        case Jump:
            return {
                Tween::LocalMove(object, step.EndVector, duration).AsJump(step.Power, step.NumberOfJumps)};
        // InitStates has already done the work of the Set steps, and a Delay has none.
        case SetScale:
        case SetPosition:
        case SetRotation:
        case Delay:
            return {};
    }
    // Reached only by a value outside the enumeration; it gives every path a result.
    return {};
}

}  // namespace ombrik
