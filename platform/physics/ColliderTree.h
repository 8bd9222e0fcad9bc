#pragma once

#include <box2d/b2_dynamic_tree.h>

#include <array>
#include <bit>
#include <vector>

#include "platform/core/NoticeList.h"
#include "platform/core/Ref.h"
#include "platform/physics/Collider.h"

namespace ombrik {

// What a shape has passed on its way to where it is.
Rect Swept(const Rect& bounds, Vec2 way);

// Finds the working colliders of some layers near a place without looking at the others. Before each question it
// takes over what has moved since the last one, and only that.
class ColliderTree {
public:
    static constexpr int LayerCount = 32;
    static bool IsOn(int layerMask, int layer) {
        return (static_cast<unsigned>(layerMask) >> layer & 1) != 0;
    }

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Refresh();

    // Those whose bounds may meet the area, in no particular order.
    template <class Visit>  // (Collider&)
    void FindIn(const Rect& area, int layerMask, Visit visit) const;
    // Those whose bounds a ray may meet. `visit` answers how far the rest of the way matters.
    template <class Visit>  // float (Collider&)
    void FindOnRay(Vec2 origin, Vec2 direction, float length, int layerMask, Visit visit) const;

    // Starts the way that the next fixed step looks at from where the collider is now.
    void StartWay(Collider& collider);

    // Those that have changed since the last call, for the simulation.
    std::vector<Collider*> TakeChanged() { return _changed.Take(); }

private:
    void RefreshBelow(SceneObject& object);
    void Refresh(Collider& collider);
    void PlaceInTree(Collider& collider);

    std::array<b2DynamicTree, LayerCount> _layers;
    std::vector<Ref<Collider>> _laidOut;  // moved by layouts, which don't report it
    NoticeList<Collider> _changed;
};

template <class Visit>
void ColliderTree::FindIn(const Rect& area, int layerMask, Visit visit) const {
    struct Visitor {
        const b2DynamicTree* Tree;
        Visit& Function;
        bool QueryCallback(int proxy) {
            Function(*static_cast<Collider*>(Tree->GetUserData(proxy)));
            return true;
        }
    };
    const b2AABB bounds{{area.X, area.Y}, {area.X + area.Width, area.Y + area.Height}};
    for (auto rest = static_cast<unsigned>(layerMask); rest != 0; rest &= rest - 1) {
        const int layer = std::countr_zero(rest);
        Visitor visitor{&_layers[layer], visit};
        _layers[layer].Query(&visitor, bounds);
    }
}

template <class Visit>
void ColliderTree::FindOnRay(Vec2 origin, Vec2 direction, float length, int layerMask, Visit visit) const {
    struct Visitor {
        const b2DynamicTree* Tree;
        Visit& Function;
        float& Length;
        float RayCastCallback(const b2RayCastInput&, int proxy) {
            Length = Function(*static_cast<Collider*>(Tree->GetUserData(proxy)));
            return Length;
        }
    };
    for (int layer = 0; layer < LayerCount && length > 0; ++layer) {
        if (!IsOn(layerMask, layer)) continue;
        Visitor visitor{&_layers[layer], visit, length};
        const Vec2 next = origin + direction;  // so that fractions are lengths
        _layers[layer].RayCast(&visitor, {{origin.X, origin.Y}, {next.X, next.Y}, length});
    }
}

}  // namespace ombrik
