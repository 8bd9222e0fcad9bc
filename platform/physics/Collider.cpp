/*
 * Builds the outlines of colliders in the world and tests them against points and rays. A shape
 * gives its local corners and border, WorldOutline applies the offset and the object's transform,
 * and Outline answers from the result. Rays need a direction of length 1, since the circle test
 * leaves out the division by its square. Enabling and disabling a collider adds it to the physics
 * world and removes it.
 */
#include "platform/physics/Collider.h"

#include <algorithm>

#include "platform/core/Error.h"
#include "platform/data/Around.h"
#include "platform/data/Describe.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Collider, (_offset, "offset"), (_isTrigger, "trigger"))
DESCRIBE(BoxCollider, (_size, "size"))
DESCRIBE(CircleCollider, (_radius, "radius"))

namespace {

// `length` is squared. The clamp keeps the nearest point between the ends: for (5, 4) and a line
// from (0, 0) to (2, 0), it is (2, 0), at distance 5. A line of no length counts as its point.
float DistanceToLine(Vec2 point, Vec2 from, Vec2 to) {
    const Vec2 line = to - from;
    const float length = Dot(line, line);
    const float part = length > 0 ? std::clamp(Dot(point - from, line) / length, 0.0f, 1.0f) : 0;
    return Distance(point, from + line * part);
}

// Where a ray meets a circle from outside.
std::optional<SurfaceHit> Meet(Vec2 origin, Vec2 direction, Vec2 center, float radius) {
    const Vec2 toOrigin = origin - center;
    const float along = Dot(toOrigin, direction);
    // Negative when the ray passes by. From (0, 0) along (1, 0) to a circle of radius 2 at (5, 0)
    // it is 4, so the hit is at 5 - 2 = 3.
    const float inside = along * along - Dot(toOrigin, toOrigin) + radius * radius;
    if (inside < 0 || along > 0) return std::nullopt;
    const float distance = -along - std::sqrt(inside);
    if (distance < 0) return std::nullopt;
    return SurfaceHit{distance, (toOrigin + direction * distance) / radius};
}

// Where it meets a line between two points, with a border of `radius` on the side that the ray comes from.
std::optional<SurfaceHit> Meet(Vec2 origin, Vec2 direction, Vec2 from, Vec2 to, float radius) {
    const Vec2 line = to - from;
    Vec2 normal = Vec2{line.Y, -line.X}.Normalized();
    if (Dot(normal, direction) > 0) normal = -normal;
    const float approach = -Dot(normal, direction);
    if (approach < 1e-6f) return std::nullopt;
    const float distance = Dot(origin - from, normal) - radius;
    if (distance < 0) return std::nullopt;
    // `distance` is measured along the normal; dividing by `approach` gives the way along the ray.
    // At a height of 2 over the border, a direction of (0.6, -0.8) needs 2.5.
    const Vec2 point = origin + direction * (distance / approach) - from;
    const float part = Dot(point, line);
    if (part < 0 || part > Dot(line, line)) return std::nullopt;
    return SurfaceHit{distance / approach, normal};
}

}  // namespace

// An edge counts only if its ends lie on different sides of the point's height, which also keeps
// the division from being by zero. Without corners nothing is inside.
bool Outline::Contains(Vec2 point) const {
    bool isInside = false;
    for (std::size_t i = 0; i < Corners.size(); ++i) {
        const Vec2 a = Corners[i], b = Corners[(i + 1) % Corners.size()];
        if (Radius > 0 && DistanceToLine(point, a, b) <= Radius) return true;
        // Each edge that a line to the right of the point meets is a way in or out.
        if ((a.Y > point.Y) != (b.Y > point.Y) && point.X < Lerp(a.X, b.X, (point.Y - a.Y) / (b.Y - a.Y)))
            isInside = !isInside;
    }
    return isInside;
}

std::optional<SurfaceHit> Outline::Meet(Vec2 origin, Vec2 direction) const {
    // The tests below reject an origin behind the surface, so this case comes first.
    if (Contains(origin)) return SurfaceHit{0, -direction};
    std::optional<SurfaceHit> first;
    const auto take = [&](const std::optional<SurfaceHit>& hit) {
        if (hit && (!first || hit->Distance < first->Distance)) first = hit;
    };
    for (std::size_t i = 0; i < Corners.size(); ++i) {
        if (Radius > 0) take(ombrik::Meet(origin, direction, Corners[i], Radius));
        take(ombrik::Meet(origin, direction, Corners[i], Corners[(i + 1) % Corners.size()], Radius));
    }
    return first;
}

Rect Outline::Bounds() const { return Corners.empty() ? Rect() : Around(Corners, Radius); }

Outline Collider::WorldOutline() const {
    Outline outline = LocalOutline();
    const SceneObject& object = *Owner();
    for (Vec2& corner : outline.Corners) corner = Vec2::Of(object.ToWorld(corner + _offset));
    if (outline.Radius > 0) {
        // The border stays round, so the larger scale counts: 2 and -3 turn a radius of 0.5 into
        // 1.5.
        const Vec3 scale = object.Scale();
        outline.Radius *= std::max(std::abs(scale.X), std::abs(scale.Y));
    }
    return outline;
}

Ref<Rigidbody> Collider::Body() const { return Owner()->GetComponentInParent<Rigidbody>(); }

void Collider::SetOffset(Vec2 offset) { _offset = offset, NoteChange(); }
void Collider::SetTrigger(bool isTrigger) { _isTrigger = isTrigger, NoteChange(); }

void Collider::NoteChange() {
    // A disabled collider has been removed from the world and is added again by OnEnabled.
    if (IsActiveAndEnabled()) Owner()->WatchMoves();
}

void Collider::OnEnabled() { PhysicsWorld::Current().Add(*this); }
void Collider::OnDisabled() {
    ++_lives;
    PhysicsWorld::Current().Remove(*this);
}

Outline BoxCollider::LocalOutline() const {
    // The corners go round the box, since Outline joins each to the next as an edge.
    const Vec2 half = _size / 2;
    return {{{-half.X, -half.Y}, {half.X, -half.Y}, {half.X, half.Y}, {-half.X, half.Y}}, 0};
}

}  // namespace ombrik
