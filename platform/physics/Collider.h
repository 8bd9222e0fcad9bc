#pragma once

#include <boost/container/static_vector.hpp>

#include <optional>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Rigidbody;

struct SurfaceHit {
    float Distance;
    Vec2 Normal;  // away from the surface
};

// Convex corners with a border of `Radius` around them: one corner with a border is a circle.
struct Outline {
    static constexpr int MostCorners = 4;
    boost::container::static_vector<Vec2, MostCorners> Corners;
    float Radius = 0;

    bool Contains(Vec2 point) const;
    // Where a ray gets in; one from inside hits at once.
    std::optional<SurfaceHit> Meet(Vec2 origin, Vec2 direction) const;
    Rect Bounds() const;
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

    void SetOffset(Vec2 offset);  // from the object's position
    Vec2 Offset() const { return _offset; }
    void SetTrigger(bool isTrigger);  // a trigger touches others without pushing them
    bool IsTrigger() const { return _isTrigger; }

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    // Around the object's position, unscaled.
    virtual Outline LocalOutline() const = 0;
    void NoteChange();  // of the shape

private:
    friend class ColliderTree;
    friend class PhysicsWorld;
    friend class Rigidbody;

    Vec2 Way() const { return _start ? _bounds.Center() - *_start : Vec2(); }

    Vec2 _offset;
    bool _isTrigger = false;

    // The state that the physics last took over.
    Outline _outline;
    Rect _bounds;
    std::optional<Vec2> _start;  // its centre after the last fixed step
    Rigidbody* _body = nullptr;  // null while that doesn't work
    int _layer = 0;
    int _proxy = -1;
    int _placeAmongChanged = -1;  // index in the list of changed colliders, or -1
    int _lives = 0;               // how often it was disabled: tells one use of a pooled object from the next
};

class BoxCollider : public Collider {
    DESCRIBED_CLASS(BoxCollider, Collider)

public:
    void SetSize(Vec2 size) { _size = size, NoteChange(); }
    Vec2 Size() const { return _size; }

protected:
    Outline LocalOutline() const override;

private:
    Vec2 _size{1, 1};
};

class CircleCollider : public Collider {
    DESCRIBED_CLASS(CircleCollider, Collider)

public:
    void SetRadius(float radius) { _radius = radius, NoteChange(); }
    float Radius() const { return _radius; }

protected:
    Outline LocalOutline() const override { return {{{0, 0}}, _radius}; }

private:
    float _radius = 0.5f;
};

}  // namespace ombrik
