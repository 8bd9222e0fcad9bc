// Provisional: the whole value library is on its way and replaces this file.
#pragma once
#include <cmath>
namespace ombrik {
struct Vec3 {
    float X = 0, Y = 0, Z = 0;
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    bool operator==(const Vec3&) const = default;
};
struct Quaternion {
    float X = 0, Y = 0, Z = 0, W = 1;
    static Quaternion FromEuler(Vec3 e) {
        float h = 3.14159265f / 360;
        float cy = std::cos(e.Y * h), sy = std::sin(e.Y * h);
        float cz = std::cos(e.Z * h), sz = std::sin(e.Z * h);
        return Quaternion{0, sy, 0, cy} * Quaternion{0, 0, sz, cz};
    }
    friend Quaternion operator*(Quaternion a, Quaternion b) {
        return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
                a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
    }
    Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
    Vec3 Rotate(Vec3 v) const {
        Quaternion r = *this * Quaternion{v.X, v.Y, v.Z, 0} * Inverse();
        return {r.X, r.Y, r.Z};
    }
};
}  // namespace ombrik
