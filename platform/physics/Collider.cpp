#include "platform/physics/Collider.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Collider, (Offset, "offset"), (IsTrigger, "trigger"))
DESCRIBE(BoxCollider, (Size, "size"))
DESCRIBE(CircleCollider, (Radius, "radius"))
DESCRIBE(PolygonCollider, (Corners, "corners"))

namespace {

std::vector<Collider*> working;

float DistanceToLine(Vec2 point, Vec2 from, Vec2 to) {
    const Vec2 line = to - from;
    const float length = Dot(line, line);
    const float part = length > 0 ? std::clamp(Dot(point - from, line) / length, 0.0f, 1.0f) : 0;
    return Distance(point, from + line * part);
}

}  // namespace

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

Outline Collider::WorldOutline() const {
    Outline outline = LocalOutline();
    const SceneObject& object = *Owner();
    for (Vec2& corner : outline.Corners) corner = Vec2::Of(object.ToWorld(corner + Offset));
    if (outline.Radius > 0) {
        const Vec3 scale = object.Scale();
        outline.Radius *= std::max(std::abs(scale.X), std::abs(scale.Y));
    }
    return outline;
}

Ref<Rigidbody> Collider::Body() const { return Owner()->GetComponentInParent<Rigidbody>(); }

void Collider::OnEnabled() {
    working.push_back(this);
    PhysicsWorld::Current().Add(*this);
}
void Collider::OnDisabled() {
    std::erase(working, this);
    PhysicsWorld::Current().Remove(*this);
}
const std::vector<Collider*>& Collider::All() { return working; }

Outline BoxCollider::LocalOutline() const {
    const Vec2 half = Size / 2;
    return {{{-half.X, -half.Y}, {half.X, -half.Y}, {half.X, half.Y}, {-half.X, half.Y}}, 0};
}

}  // namespace ombrik
