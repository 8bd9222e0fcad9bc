/*
 * Answers questions about rays, circles and points in two stages: the ColliderTree names
 * candidates by their bounds, then the outline of each is tested exactly. A circle is handled by
 * growing the outline by its radius, which leaves just a thin ray or a point to test. RayCast and
 * FindAllAt are the cases with radius 0. FindAllAt also sorts by the order of drawing.
 */
#include "platform/physics/Physics.h"

#include <algorithm>

#include "platform/data/Around.h"
#include "platform/draw/Renderer.h"
#include "platform/physics/Collider.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// The place among the siblings of each level, from the root.
std::vector<int> TreePlace(const SceneObject& object) {
    // Sibling index 2 below a root with index 1 in the first loaded scene gives {0, 1, 2}. A
    // parent's place is the beginning of its child's, so the child compares as greater and lies in
    // front.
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
    // The comparison below goes through the members as they are declared, so their sequence is the
    // rule: a later one counts only when those before it are equal.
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
    std::optional<int> order;
    // Starts from the first renderer found, not from 0, so a lone order of -5 stays -5.
    for (const auto& renderer : object.GetComponentsInChildren<Renderer>())
        order = std::max(order.value_or(renderer->SortingOrder()), renderer->SortingOrder());
    std::vector<DrawingPlace> places{DrawingPlace::Of(object, order.value_or(0))};
    // A group on the object itself counts too. With the outermost first, groups decide before what
    // is in them: an object of order 0 in a group of order 3 lies in front of an ungrouped one of
    // order 2.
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
    // An endless length would make the end of the way infinite, or NaN with a direction of zero.
    constexpr float farAway = 1e6f;
    direction = direction.Normalized();
    length = std::min(length, farAway);
    std::optional<RayHit> first;
    const auto visit = [&](Collider& collider) {
        // A thick ray meets a shape where a thin one meets a thicker shape.
        Outline outline = collider.WorldOutline();
        outline.Radius += radius;
        const auto hit = outline.Meet(origin, direction);
        // At equal distance the smaller id wins, so the answer doesn't depend on the order in
        // which the tree visits.
        const bool isNearer =
            hit && hit->Distance <= length &&
            (!first || hit->Distance < first->Distance ||
             (hit->Distance == first->Distance && collider.InstanceId() < first->Collider->InstanceId()));
        if (!isNearer) return;
        length = hit->Distance;
        // The circle's center stops a radius before the surface. With radius 1, going right from 0
        // to a wall at 5, the distance is 4, the normal points left, and 4 + 1 gives the point 5.
        first = RayHit{&collider, origin + direction * length - hit->Normal * radius, hit->Normal, length};
    };
    const ColliderTree& colliders = PhysicsWorld::Current().Colliders();
    // A thick ray can meet shapes that its center line misses, and Box2D can't cast a ray without
    // a direction. Both look through a box around the whole way instead.
    if (radius > 0 || direction == Vec2()) {
        const Vec2 ends[] = {origin, origin + direction * length};
        colliders.FindIn(Around(ends, radius), layerMask, visit);
    } else {
        colliders.FindOnRay(origin, direction, length, layerMask, [&](Collider& collider) {
            visit(collider);
            // Box2D cuts the ray to the returned length, so what lies behind the nearest hit so
            // far is left out.
            return length;
        });
    }
    return first;
}

std::vector<Ref<Collider>> Physics::FindAllIn(Vec2 center, float radius, int layerMask) {
    std::vector<Ref<Collider>> found;
    const Rect area{center.X - radius, center.Y - radius, 2 * radius, 2 * radius};
    PhysicsWorld::Current().Colliders().FindIn(area, layerMask, [&](Collider& collider) {
        Outline outline = collider.WorldOutline();
        outline.Radius += radius;
        if (outline.Contains(center)) found.push_back(&collider);
    });
    std::ranges::sort(found, {}, &Ref<Collider>::TargetId);
    return found;
}

std::vector<Ref<Collider>> Physics::FindAllAt(Vec2 point, int layerMask) {
    struct Found {
        Ref<Collider> Hit;
        std::vector<DrawingPlace> Places;
    };
    std::vector<Found> found;
    for (const auto& collider : FindAllIn(point, 0, layerMask))
        found.push_back({collider, DrawingPlaces(*collider->Owner())});
    // Those with equal places keep the order by id from FindAllIn.
    std::ranges::stable_sort(found, std::greater(), &Found::Places);
    std::vector<Ref<Collider>> colliders;
    for (const Found& each : found) colliders.push_back(each.Hit);
    return colliders;
}

}  // namespace ombrik
