#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Collider;

struct RayHit {
    Ref<ombrik::Collider> Collider;
    Vec2 Point;   // on the surface that was hit
    Vec2 Normal;  // away from that surface
    float Distance;
};

// Questions about the colliders of the loaded scenes, as they are at this moment, whatever was moved just before.
// Their cost depends on what lies nearby. A layer mask has the bit 1 << layer of each layer that counts.
class Physics {
public:
    static constexpr int AllLayers = -1;
    static constexpr float Endless = std::numeric_limits<float>::infinity();
    static constexpr Vec2 Gravity{0, -9.81f};  // units a second, each second

    // The first collider on the way. One around the origin is hit at once.
    static std::optional<RayHit> RayCast(Vec2 origin, Vec2 direction, float length = Endless,
                                         int layerMask = AllLayers);
    static std::optional<RayHit> CircleCast(Vec2 origin, float radius, Vec2 direction, float length = Endless,
                                            int layerMask = AllLayers);
    // All that a circle touches, the oldest first.
    static std::vector<Ref<Collider>> FindAllIn(Vec2 center, float radius, int layerMask = AllLayers);
    // All at a point, the front-most first: in the order of drawing (see Renderer), backwards.
    static std::vector<Ref<Collider>> FindAllAt(Vec2 point, int layerMask = AllLayers);
};

}  // namespace ombrik
