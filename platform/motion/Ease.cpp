/*
 * Maps the progress of a movement, from 0 to 1, to how much of the change is done.
 * Easing::Evaluate splits the enumeration value into a family and a form, and the curves of all
 * families are written once, in their "in" form, from which the other forms are mirrored. Flash
 * goes its own way, as it runs back and forth and may end at 0.
 */
#include "platform/motion/Ease.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Json.h"

namespace ombrik {

namespace {

constexpr float Pi = 3.14159265358979f;

// The order of both enumerations matters, because Evaluate casts numbers to them.
enum class Family { Sine, Quad, Cubic, Quart, Quint, Expo, Circ, Elastic, Back, Bounce, Flash };
enum class Form { In, Out, InOut };

// Four pieces of one parabola that meet at 1: at t = 1 / 2.75 the first gives 1, and the second
// 0.25 + 0.75.
float BounceOut(float t) {
    const auto hop = [t](float middle, float top) { return 7.5625f * (t - middle) * (t - middle) + top; };
    if (t < 1 / 2.75f) return hop(0, 0);
    if (t < 2 / 2.75f) return hop(1.5f / 2.75f, 0.75f);
    if (t < 2.5f / 2.75f) return hop(2.25f / 2.75f, 0.9375f);
    return hop(2.625f / 2.75f, 0.984375f);
}

// The "in" form; the others are made of it.
float EaseIn(Family family, float t, float overshoot) {
    switch (family) {
        case Family::Sine:
            return 1 - std::cos(t * Pi / 2);
        case Family::Quad:
            return t * t;
        case Family::Cubic:
            return t * t * t;
        case Family::Quart:
            return t * t * t * t;
        case Family::Quint:
            return t * t * t * t * t;
        case Family::Expo:
            return std::exp2(10 * (t - 1));
        case Family::Circ:
            // Rounding could push the difference just below 0, where the root would be NaN.
            return 1 - std::sqrt(std::max(0.0f, 1 - t * t));
        case Family::Elastic:
            return -std::exp2(10 * (t - 1)) * std::sin((t * 10 - 10.75f) * 2 * Pi / 3);
        case Family::Back:
            // Goes below 0 while t is less than overshoot / (overshoot + 1), and still reaches 1
            // at the end.
            return t * t * ((overshoot + 1) * t - overshoot);
        case Family::Bounce:
            return 1 - BounceOut(1 - t);
        case Family::Flash:
            break;
    }
    return t;
}

// "Out" is "in" turned around both axes. "InOut" puts the two at half size one after the other:
// Quad gives 0.125 at 0.25 and 0.875 at 0.75.
float EaseIn(Family family, Form form, float t, float overshoot) {
    switch (form) {
        case Form::In:
            return EaseIn(family, t, overshoot);
        case Form::Out:
            return 1 - EaseIn(family, 1 - t, overshoot);
        case Form::InOut:
            // In half the time the swing would look weaker.
            overshoot *= 1.525f;
            return t < 0.5f ? EaseIn(family, 2 * t, overshoot) / 2
                            : 1 - EaseIn(family, 2 - 2 * t, overshoot) / 2;
    }
    return t;
}

float Flash(Form form, float t, float runs) {
    runs = std::max(1.0f, std::round(runs));
    // The limit keeps t = 1 in the last run: with 3 runs it is run 2, fully done, not a run 3 that
    // has just begun. Odd runs go backwards, so an even count ends at 0.
    const float run = std::min(std::floor(t * runs), runs - 1);
    const float done = t * runs - run;
    const bool isForward = static_cast<int>(run) % 2 == 0;
    return EaseIn(Family::Quad, form, isForward ? done : 1 - done, 0);
}

}  // namespace

float Easing::Evaluate(float time) const {
    if (_ease == Ease::Linear) return time;
    if (_ease == Ease::Custom) return _curve.Keys.empty() ? (time < 1 ? 0 : 1) : _curve.Evaluate(time);
    // After Linear, the enumeration lists the three forms of each family.
    const int number = static_cast<int>(_ease) - 1;
    // A value of 6 gives number 5, hence family 1, Quad, and form 2, InOut.
    const auto family = static_cast<Family>(number / 3);
    const auto form = static_cast<Form>(number % 3);
    // Has to come before the limits below, which would force the end to 1. Here the overshoot is
    // the number of runs.
    if (family == Family::Flash) return Flash(form, time, _overshoot);
    // The ends are set exactly because some formulas miss them: Expo gives about 0.001 at 0.
    return time <= 0 ? 0 : time >= 1 ? 1 : EaseIn(family, form, time, _overshoot);
}

// A string names an ease; other JSON is read as the keys of a custom curve.
Easing JsonForm<Easing>::Read(const Json& json) {
    if (!json.IsString()) return JsonForm<Curve>::Read(json);
    const auto ease = EnumFromName<Ease>(json.AsString());
    if (!ease) throw JsonError("there is no easing \"" + json.AsString() + "\"");
    return *ease;
}

Json JsonForm<Easing>::Write(const Easing& value) {
    return value.Kind() == Ease::Custom ? JsonForm<Curve>::Write(value.Keys()) : Json(NameOf(value.Kind()));
}

}  // namespace ombrik
