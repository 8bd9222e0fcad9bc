#pragma once

#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Enumeration.h"
#include "platform/motion/Tween.h"

namespace ombrik {

DESCRIBED_ENUM(TweenType, Move, Scale, Jump, Rotation)
DESCRIBED_ENUM(JoinType, Append, Join)

struct TweenWrapper {
    DESCRIBED_RECORD(TweenWrapper)
    TweenType tweenType = TweenType::Move;
    JoinType joinType = JoinType::Append;
    float delay = 0;
    float duration = 1;
    Easing curve;
    float scaleValue = 1.5f;
    bool doRelativeScale = true;  // the target size is a part of the present one
    float jumpHeight = 1;
    Vec3 rotationTarget;  // degrees
};

// An authored movement to a place, for any object.
class ScriptableTweenSequence : public Asset {
    DESCRIBED_CLASS(ScriptableTweenSequence, Asset)

public:
    // Starts the movement. At its end the object has its former size.
    TweenSequence GenerateSequence(const Ref<SceneObject>& movingObject, Vec3 targetPosition, bool isLocal,
                                   float speedMultiplier = 1, float additionalDelay = 0) const;

private:
    Tween Generate(const TweenWrapper& wrapper, const Ref<SceneObject>& object, Vec3 target, bool isLocal,
                   float speedMultiplier) const;

    std::vector<TweenWrapper> _allTweens;
    float _duration = 1;  // of each tween; below 0 each has its own
    bool _isSpeedBased = false;
};

}  // namespace ombrik
