/*
 * Keeps one Box2D tree per layer, where colliders lie with their bounds stretched back over the
 * way they have come. Refresh takes in the objects that have moved, works out outline, bounds,
 * body and layer of their colliders anew, and notes them for the simulation. Trees and cached
 * values are as fresh as the last Refresh. StartWay sets the point from which the next way counts.
 */
#include "platform/physics/ColliderTree.h"

#include <algorithm>
#include <cmath>

#include "platform/physics/Rigidbody.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

bool IsLaidOut(const SceneObject& object) {
    for (const SceneObject* each = &object; each; each = each->Parent().Get()) {
        if (each->Placement()) return true;
    }
    return false;
}

// One sum is enough: an infinity or NaN in any part carries through, and opposite infinities add
// up to NaN.
bool IsFinite(const Rect& area) { return std::isfinite(area.X + area.Y + area.Width + area.Height); }

}  // namespace

// The bounds are those at the end of the way. With X from 10 to 12, a way.X of 3 gives 7 to 12,
// and one of -3 gives 10 to 15.
Rect Swept(const Rect& bounds, Vec2 way) {
    return Rect::Between({bounds.X - std::max(way.X, 0.0f), bounds.Y - std::max(way.Y, 0.0f)},
                         {bounds.Max().X - std::min(way.X, 0.0f), bounds.Max().Y - std::min(way.Y, 0.0f)});
}

void ColliderTree::Add(Collider& collider) { collider.Owner()->WatchMoves(); }

void ColliderTree::Remove(Collider& collider) {
    if (collider._proxy >= 0) _layers[collider._layer].DestroyProxy(std::exchange(collider._proxy, -1));
    if (collider._body) std::erase(collider._body->_colliders, &collider);
    _changed.Remove(collider._placeAmongChanged);
    collider._body = nullptr;
    collider._start.reset();
}

void ColliderTree::Refresh() {
    for (SceneObject* object : SceneObject::TakeMoved()) RefreshBelow(*object);
    if (_laidOut.empty()) return;
    std::erase(_laidOut, nullptr);
    for (const auto& collider : std::vector(_laidOut)) Refresh(*collider);
}

void ColliderTree::RefreshBelow(SceneObject& object) {
    for (const auto& component : object.Components()) {
        if (auto* collider = component->As<Collider>()) Refresh(*collider);
    }
    for (const auto& child : object.Children()) {
        if (child->IsWatched()) RefreshBelow(*child);
    }
}

void ColliderTree::Refresh(Collider& collider) {
    if (!collider.IsActiveAndEnabled()) return;
    const SceneObject& object = *collider.Owner();
    if (IsLaidOut(object) && std::ranges::find(_laidOut, &collider) == _laidOut.end())
        _laidOut.push_back(&collider);

    Rigidbody* body = collider.Body().Get();
    if (body && !body->IsActiveAndEnabled()) body = nullptr;
    if (body != collider._body) {
        if (collider._body) std::erase(collider._body->_colliders, &collider);
        if (body) body->_colliders.push_back(&collider);
        collider._body = body;
        // A way that began under another body doesn't count for this one.
        collider._start.reset();
    }

    collider._outline = collider.WorldOutline();
    collider._bounds = collider._outline.Bounds();
    // Wraps the layer into the array: 33 becomes 1.
    const int layer = object.Layer() & (LayerCount - 1);
    // A proxy number belongs to one tree, so it has to go before _layer changes.
    if (layer != collider._layer && collider._proxy >= 0)
        _layers[collider._layer].DestroyProxy(std::exchange(collider._proxy, -1));
    collider._layer = layer;
    PlaceInTree(collider);
    _changed.Add(collider, collider._placeAmongChanged);
}

void ColliderTree::PlaceInTree(Collider& collider) {
    b2DynamicTree& tree = _layers[collider._layer];
    // Without a finite place it leaves the tree. With _proxy at -1, TakeShape and FindTouches pass
    // it over too.
    if (!IsFinite(collider._bounds)) {
        if (collider._proxy >= 0) tree.DestroyProxy(std::exchange(collider._proxy, -1));
        return;
    }
    // A fast one is found along all of its way.
    const Rect area = Swept(collider._bounds, collider.Way());
    const b2AABB bounds{{area.X, area.Y}, {area.Max().X, area.Max().Y}};
    if (collider._proxy < 0)
        collider._proxy = tree.CreateProxy(bounds, &collider);
    else
        tree.MoveProxy(collider._proxy, bounds, {0, 0});
}

void ColliderTree::StartWay(Collider& collider) {
    // Read before _start changes, since that ends this way. A box 1 wide that came 5 far lies 6
    // wide in the tree and is shrunk; after a way of 0.5 it may stay 1.5 wide.
    const Vec2 way = collider.Way();
    const Rect& bounds = collider._bounds;
    collider._start = bounds.Center();
    // Long ways don't stay in the tree, short ones do no harm.
    if (std::abs(way.X) > bounds.Width || std::abs(way.Y) > bounds.Height) PlaceInTree(collider);
}

}  // namespace ombrik
