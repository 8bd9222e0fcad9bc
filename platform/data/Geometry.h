#pragma once

#include <cmath>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace ombrik {

class Json;
template <class T>
struct JsonForm;

// The small values of space and colour. They are plain data; x leads to the right, y up and z into the depth.
// The forms of `Lerp` go on beyond their ends when `t` lies outside 0 to 1.

inline float Lerp(float from, float to, float t) { return from + (to - from) * t; }

// In JSON [x, y] or [x, y, z].
struct Vec3 {
    float X = 0, Y = 0, Z = 0;

    float Length() const { return std::sqrt(X * X + Y * Y + Z * Z); }
    Vec3 Normalized() const;  // the zero vector stays as it is

    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    Vec3& operator-=(Vec3 b) { return *this = *this - b; }
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend Vec3 operator-(Vec3 a) { return {-a.X, -a.Y, -a.Z}; }
    friend Vec3 operator*(Vec3 a, float b) { return {a.X * b, a.Y * b, a.Z * b}; }
    friend Vec3 operator*(float a, Vec3 b) { return b * a; }
    friend Vec3 operator/(Vec3 a, float b) { return {a.X / b, a.Y / b, a.Z / b}; }
    bool operator==(const Vec3&) const = default;
};

inline Vec3 Vec3::Normalized() const {
    const float length = Length();
    return length > 0 ? *this / length : *this;
}
inline float Dot(Vec3 a, Vec3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
inline Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
}
inline float Distance(Vec3 a, Vec3 b) { return (b - a).Length(); }
inline Vec3 Lerp(Vec3 from, Vec3 to, float t) { return from + (to - from) * t; }

// Serves as a Vec3 of depth 0 too. In JSON [x, y].
struct Vec2 {
    float X = 0, Y = 0;

    static Vec2 Of(Vec3 a) { return {a.X, a.Y}; }  // drops the depth
    operator Vec3() const { return {X, Y, 0}; }

    float Length() const { return std::sqrt(X * X + Y * Y); }
    Vec2 Normalized() const;  // the zero vector stays as it is

    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend Vec2 operator-(Vec2 a) { return {-a.X, -a.Y}; }
    friend Vec2 operator*(Vec2 a, float b) { return {a.X * b, a.Y * b}; }
    friend Vec2 operator*(float a, Vec2 b) { return b * a; }
    friend Vec2 operator/(Vec2 a, float b) { return {a.X / b, a.Y / b}; }
    bool operator==(const Vec2&) const = default;
};

inline Vec2 Vec2::Normalized() const {
    const float length = Length();
    return length > 0 ? *this / length : *this;
}
inline float Dot(Vec2 a, Vec2 b) { return a.X * b.X + a.Y * b.Y; }
inline float Distance(Vec2 a, Vec2 b) { return (b - a).Length(); }
inline Vec2 Lerp(Vec2 from, Vec2 to, float t) { return from + (to - from) * t; }

// X and Y are its lower left corner. In JSON [x, y, width, height].
struct Rect {
    float X = 0, Y = 0, Width = 0, Height = 0;

    static Rect Between(Vec2 min, Vec2 max) { return {min.X, min.Y, max.X - min.X, max.Y - min.Y}; }

    Vec2 Min() const { return {X, Y}; }
    Vec2 Max() const { return {X + Width, Y + Height}; }
    Vec2 Size() const { return {Width, Height}; }
    Vec2 Center() const { return {X + Width / 2, Y + Height / 2}; }
    // Takes in the lower and the left edge, not the others, so that of two neighbours only one has a point.
    bool Contains(Vec2 point) const {
        return point.X >= X && point.X < X + Width && point.Y >= Y && point.Y < Y + Height;
    }
    // Touching is not enough.
    bool Overlaps(const Rect& other) const {
        return X < other.X + other.Width && other.X < X + Width && Y < other.Y + other.Height &&
               other.Y < Y + Height;
    }
    bool operator==(const Rect&) const = default;
};

// Channels from 0 to 1, not premultiplied. In JSON "#RRGGBB", "#RRGGBBAA" or the name of a colour.
struct Color {
    float R = 1, G = 1, B = 1, A = 1;

    // Raises a FormatError unless the text is one of the two forms above, or a name.
    static Color FromText(std::string_view text);
    // Says which names there are: the theme does.
    using Names = std::optional<Color> (*)(std::string_view name);
    static void SetNames(Names names);
    std::string ToText(bool withAlpha = true) const;

    Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    friend Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
    bool operator==(const Color&) const = default;
};

inline Color Lerp(Color from, Color to, float t) {
    return {Lerp(from.R, to.R, t), Lerp(from.G, to.G, t), Lerp(from.B, to.B, t), Lerp(from.A, to.A, t)};
}

// A rotation. `outer * inner` applies `inner` first. In JSON degrees: [x, y, z], or one number for a turn in
// the plane.
struct Quaternion {
    float X = 0, Y = 0, Z = 0, W = 1;

    // Degrees, applied about z, then x, then y. {0, 180, 0} looks to the left.
    static Quaternion FromEuler(Vec3 degrees);
    Vec3 ToEuler() const;  // each from 0 up to, but not including, 360
    // The shortest turn from one direction to another; no turn when one of them is the zero vector.
    static Quaternion Between(Vec3 from, Vec3 to);

    Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
    Vec3 Rotate(Vec3 v) const {
        const Vec3 axis{X, Y, Z};
        const Vec3 side = 2 * Cross(axis, v);
        return v + W * side + Cross(axis, side);
    }
    friend Quaternion operator*(Quaternion a, Quaternion b) {
        return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
                a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
    }
    bool operator==(const Quaternion&) const = default;
};

// At an even speed, the shorter way round.
Quaternion Slerp(Quaternion from, Quaternion to, float t);

// A value that follows a time, drawn by an author through a few keys.
struct Curve {
    struct Key {
        float Time = 0, Value = 0;
        // Without one the curve passes smoothly and never swings beyond its neighbours.
        std::optional<float> Slope = {};
        bool operator==(const Key&) const = default;
    };
    // By time; two keys at one time make a step or a corner.
    // In JSON [[time, value], [time, value, slope], ...].
    std::vector<Key> Keys;

    static Curve Linear(float startTime, float startValue, float endTime, float endValue) {
        return {{{startTime, startValue}, {endTime, endValue}}};
    }

    // Outside of the keys the value of the nearest one; 0 when there are none.
    float Evaluate(float time) const;
    bool operator==(const Curve&) const = default;
};

template <>
struct JsonForm<Vec2> {
    static Vec2 Read(const Json& json);
    static Json Write(const Vec2& value);
};
template <>
struct JsonForm<Vec3> {
    static Vec3 Read(const Json& json);
    static Json Write(const Vec3& value);
};
template <>
struct JsonForm<Rect> {
    static Rect Read(const Json& json);
    static Json Write(const Rect& value);
};
template <>
struct JsonForm<Color> {
    static Color Read(const Json& json);
    static Json Write(const Color& value);
};
template <>
struct JsonForm<Quaternion> {
    static Quaternion Read(const Json& json);
    static Json Write(const Quaternion& value);
};
template <>
struct JsonForm<Curve> {
    static Curve Read(const Json& json);
    static Json Write(const Curve& value);
};

}  // namespace ombrik
