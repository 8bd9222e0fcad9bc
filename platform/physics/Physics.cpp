#include "platform/physics/Physics.h"

#include <algorithm>
#include <cmath>

#include "platform/draw/Renderer.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

struct SurfaceHit {
    float Distance;
    Vec2 Normal;
};

// Where a ray meets a circle from outside.
std::optional<SurfaceHit> Meet(Vec2 origin, Vec2 direction, Vec2 center, float radius) {
    const Vec2 toOrigin = origin - center;
    const float along = Dot(toOrigin, direction);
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
    const Vec2 point = origin + direction * (distance / approach) - from;
    const float part = Dot(point, line);
    if (part < 0 || part > Dot(line, line)) return std::nullopt;
    return SurfaceHit{distance / approach, normal};
}

std::optional<SurfaceHit> Meet(Vec2 origin, Vec2 direction, const Outline& outline) {
    if (outline.Contains(origin)) return SurfaceHit{0, -direction};
    std::optional<SurfaceHit> first;
    const auto take = [&](const std::optional<SurfaceHit>& hit) {
        if (hit && (!first || hit->Distance < first->Distance)) first = hit;
    };
    const auto& corners = outline.Corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        if (outline.Radius > 0) take(Meet(origin, direction, corners[i], outline.Radius));
        take(Meet(origin, direction, corners[i], corners[(i + 1) % corners.size()], outline.Radius));
    }
    return first;
}

bool IsOn(const Collider& collider, int layerMask) {
    return (layerMask >> collider.Owner()->Layer() & 1) != 0;
}

// The place among the siblings of each level, from the root.
std::vector<int> TreePlace(const SceneObject& object) {
    std::vector<int> place;
    for (const SceneObject* each = &object; each; each = each->Parent().Get())
        place.push_back(each->SiblingIndex());
    const auto scenes = Scenes::Loaded();
    place.push_back(static_cast<int>(std::ranges::find(scenes, object.GetScene()) - scenes.begin()));
    std::ranges::reverse(place);
    return place;
}

// Where something stands in the order of drawing, see Renderer: greater is nearer to the front.
struct DrawingPlace {
    int Order;
    float Nearness;
    std::vector<int> Tree;

    static DrawingPlace Of(const SceneObject& object, int order) {
        return {order, -object.Position().Z, TreePlace(object)};
    }
    auto operator<=>(const DrawingPlace&) const = default;
};

// Those of the groups that it is drawn in, the outermost first, and its own.
std::vector<DrawingPlace> DrawingPlaces(const SceneObject& object) {
    // What is seen of an object often lies below it.
    int order = std::numeric_limits<int>::min();
    for (const auto& renderer : object.GetComponentsInChildren<Renderer>())
        order = std::max(order, renderer->SortingOrder());
    std::vector<DrawingPlace> places{DrawingPlace::Of(object, std::max(order, 0))};
    for (const SceneObject* each = &object; each; each = each->Parent().Get()) {
        const auto group = each->GetComponent<SortingGroup>();
        if (group && group->IsActiveAndEnabled())
            places.push_back(DrawingPlace::Of(*each, group->SortingOrder()));
    }
    std::ranges::reverse(places);
    return places;
}

}  // namespace

std::optional<RayHit> Physics::RayCast(Vec2 origin, Vec2 direction, float length, int layerMask) {
    return CircleCast(origin, 0, direction, length, layerMask);
}

std::optional<RayHit> Physics::CircleCast(Vec2 origin, float radius, Vec2 direction, float length,
                                          int layerMask) {
    direction = direction.Normalized();
    std::optional<RayHit> first;
    for (Collider* collider : Collider::All()) {
        if (!IsOn(*collider, layerMask)) continue;
        // A thick ray meets a shape where a thin one meets a thicker shape.
        Outline outline = collider->WorldOutline();
        outline.Radius += radius;
        const auto hit = Meet(origin, direction, outline);
        if (!hit || hit->Distance > length || (first && hit->Distance >= first->Distance)) continue;
        first = RayHit{collider, origin + direction * hit->Distance - hit->Normal * radius, hit->Normal,
                       hit->Distance};
    }
    return first;
}

std::vector<Ref<Collider>> Physics::FindAllAt(Vec2 point, int layerMask) {
    struct Found {
        Collider* Hit;
        std::vector<DrawingPlace> Places;
    };
    std::vector<Found> found;
    for (Collider* collider : Collider::All()) {
        if (!IsOn(*collider, layerMask) || !collider->Contains(point)) continue;
        found.push_back({collider, DrawingPlaces(*collider->Owner())});
    }
    std::ranges::stable_sort(found, std::greater(), &Found::Places);
    std::vector<Ref<Collider>> colliders;
    for (const Found& each : found) colliders.push_back(each.Hit);
    return colliders;
}

}  // namespace ombrik
