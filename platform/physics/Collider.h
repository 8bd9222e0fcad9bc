#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Rigidbody;

// Convex corners with a border of `Radius` around them: one corner with a border is a circle.
struct Outline {
    std::vector<Vec2> Corners;
    float Radius = 0;

    bool Contains(Vec2 point) const;
};

// The shape by which an object is found by rays and pointers, and by which bodies touch. It lies on the layer
// of its object, follows all that is done to it, and works while it is enabled and its object active.
//
// It belongs to the nearest Rigidbody at or above it; without one it stands still as far as others bump into
// it, and may be moved all the same.
class Collider : public Component {
    DESCRIBED_CLASS(Collider, Component)

public:
    bool Contains(Vec2 worldPoint) const { return WorldOutline().Contains(worldPoint); }
    Outline WorldOutline() const;
    Ref<Rigidbody> Body() const;  // null when there is none

    Vec2 Offset;             // from the object's position
    bool IsTrigger = false;  // touches others without pushing them

    void OnEnabled() override;
    void OnDisabled() override;

    // All that work, in the order in which they began to.
    static const std::vector<Collider*>& All();

protected:
    // Around the object's position, unscaled.
    virtual Outline LocalOutline() const = 0;
};

class BoxCollider : public Collider {
    DESCRIBED_CLASS(BoxCollider, Collider)

public:
    Vec2 Size{1, 1};

protected:
    Outline LocalOutline() const override;
};

class CircleCollider : public Collider {
    DESCRIBED_CLASS(CircleCollider, Collider)

public:
    float Radius = 0.5f;

protected:
    Outline LocalOutline() const override { return {{{0, 0}}, Radius}; }
};

class PolygonCollider : public Collider {
    DESCRIBED_CLASS(PolygonCollider, Collider)

public:
    std::vector<Vec2> Corners;  // three to eight, convex, in order

protected:
    Outline LocalOutline() const override { return {Corners, 0}; }
};

}  // namespace ombrik
