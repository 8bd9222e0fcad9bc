#pragma once

#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

// How a movement spreads over its time: "in" begins gently, "out" ends gently.
DESCRIBED_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
               InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
               InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack,
               InOutBack, InBounce, OutBounce, InOutBounce, InFlash, OutFlash, InOutFlash, Custom)

// One of the standard easings or an authored curve. In JSON the name of the former, "OutBack", or the keys of
// the latter, [[0, 0], [1, 1]].
class Easing {
public:
    // `overshoot` says how far the back easings swing beyond their end, or how often the flash easings run:
    // each odd run leads to the end, each even one back to the start.
    Easing(Ease ease = Ease::OutQuad, float overshoot = 1.70158f) : _ease(ease), _overshoot(overshoot) {}
    Easing(Curve curve) : _ease(Ease::Custom), _curve(std::move(curve)) {}

    // The part of the way that is done after the part `time` of the duration, both usually from 0 to 1.
    // Without any keys a curve stays at 0 and jumps at the end.
    float Evaluate(float time) const;

    Ease Kind() const { return _ease; }
    const Curve& Keys() const { return _curve; }
    bool operator==(const Easing&) const = default;

private:
    Ease _ease;
    float _overshoot = 0;
    Curve _curve;
};

template <>
struct JsonForm<Easing> {
    static Easing Read(const Json& json);
    static Json Write(const Easing& value);
};

}  // namespace ombrik
