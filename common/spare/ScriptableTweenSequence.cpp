/*
 * Turns an authored list of steps into one tween sequence for a given object. Each step becomes a
 * tween that either follows the sequence so far or runs beside the step before it. The sequence as
 * a whole then gets the additional delay and the callbacks that restore the object's size.
 */
#include "common/spare/ScriptableTweenSequence.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TweenWrapper, tweenType, joinType, delay, duration, curve, scaleValue, doRelativeScale, jumpHeight,
         rotationTarget)
DESCRIBE(ScriptableTweenSequence, _allTweens, _duration, _isSpeedBased)

TweenSequence ScriptableTweenSequence::GenerateSequence(const Ref<SceneObject>& movingObject,
                                                        Vec3 targetPosition, bool isLocal,
                                                        float speedMultiplier, float additionalDelay) const {
    TweenSequence sequence;
    for (const TweenWrapper& wrapper : _allTweens) {
        // The tweens are made now, before the sequence has played. Relative scales of 1.5 and 2 on
        // an object of size 1 therefore aim at 1.5 and 2, not at 3.
        const Tween tween = Generate(wrapper, movingObject, targetPosition, isLocal, speedMultiplier);
        if (wrapper.joinType == JoinType::Join)
            sequence.Join(tween);
        else
            sequence.Append(tween);
    }
    // The scale is copied before the movement changes it. The object may be gone when the callback
    // runs, hence the check.
    const auto restore = [movingObject, scale = movingObject->LocalScale()] {
        if (movingObject) movingObject->SetLocalScale(scale);
    };
    // Both endings are covered, so a sequence that is stopped halfway also gives the size back.
    sequence.SetDelay(additionalDelay).OnComplete(restore).OnKill(restore);
    return sequence;
}

Tween ScriptableTweenSequence::Generate(const TweenWrapper& wrapper, const Ref<SceneObject>& object,
                                        Vec3 target, bool isLocal, float speedMultiplier) const {
    // A multiplier of 4 shortens 2 seconds to 0.5; it must not be 0. A shared duration of 0 still
    // counts, since only negative ones defer to the step.
    const float seconds = (_duration < 0 ? wrapper.duration : _duration) / speedMultiplier;
    Tween tween;
    switch (wrapper.tweenType) {
        case TweenType::Move:
        case TweenType::Jump:
            tween =
                isLocal ? Tween::LocalMove(object, target, seconds) : Tween::Move(object, target, seconds);
            // A jump is the same move with a height added.
            if (wrapper.tweenType == TweenType::Jump) tween.AsJump(wrapper.jumpHeight);
            break;
        case TweenType::Scale:
            tween = wrapper.doRelativeScale
                        ? Tween::Scale(object, object->LocalScale() * wrapper.scaleValue, seconds)
                        : Tween::Scale(object, wrapper.scaleValue, seconds);
            break;
        case TweenType::Rotation:
            tween = isLocal ? Tween::LocalRotate(object, wrapper.rotationTarget, seconds)
                            : Tween::Rotate(object, wrapper.rotationTarget, seconds);
            break;
    }
    // This delay belongs to the single step and comes on top of the one for the whole sequence.
    tween.SetDelay(wrapper.delay).SetEase(wrapper.curve).SetSpeedBased(_isSpeedBased);
    return tween;
}

}  // namespace ombrik
