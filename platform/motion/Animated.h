#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <type_traits>

#include "platform/data/Geometry.h"

namespace ombrik {

// What tweens and animators change: up to four numbers. A single one stands for all components of a vector.
struct TweenValue {
    float X = 0, Y = 0, Z = 0, W = 0;
    int Components = 1;

    TweenValue() = default;
    TweenValue(float all) : X(all), Y(all), Z(all), W(all) {}
    TweenValue(Vec2 vector) : X(vector.X), Y(vector.Y), Components(2) {}
    TweenValue(Vec3 vector) : X(vector.X), Y(vector.Y), Z(vector.Z), Components(3) {}
    TweenValue(Color color) : X(color.R), Y(color.G), Z(color.B), W(color.A), Components(4) {}

    template <class T>
    T As() const {
        if constexpr (std::is_arithmetic_v<T>)
            return static_cast<T>(X);
        else if constexpr (std::is_same_v<T, Vec2>)
            return {X, Y};
        else if constexpr (std::is_same_v<T, Vec3>)
            return {X, Y, Z};
        else
            return T{X, Y, Z, W};
    }
};

// How something is read and changed that moves.
struct AnimatedProperty {
    std::function<TweenValue()> Read;
    std::function<void(const TweenValue&)> Write;
};

// A component with properties that an Animator can change, known by name: "color", "alpha", "fill". It may
// also take over those that every scene object has, such as "position". An object's components are all asked,
// and all that answer are changed.
class IAnimated {
public:
    virtual ~IAnimated() = default;
    // The functions are called only while the component exists.
    virtual std::optional<AnimatedProperty> FindAnimated(std::string_view property) = 0;
};

}  // namespace ombrik
