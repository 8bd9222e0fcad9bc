#pragma once

#include <memory>
#include <vector>

class b2Body;
class b2World;

namespace ombrik {

class Collider;
class Rigidbody;

// Runs the bodies of all Rigidbodies, once each fixed step. It holds no truth of its own: what the scene says
// is taken over before a step and given back after it.
class PhysicsWorld {
public:
    PhysicsWorld();
    ~PhysicsWorld();

    void Add(Rigidbody& rigidbody);
    void Remove(const Rigidbody& rigidbody);
    void Add(Collider& collider);
    void Remove(const Collider& collider);
    void Step();

    static PhysicsWorld& Current();

private:
    struct Body;
    struct Shape;

    b2Body* FindBodyOf(const Collider& collider) const;
    void TakePlace(const Body& body);
    void TakeShape(Shape& shape);
    void TakeMotion(const Body& body);
    void GiveBack(const Body& body);
    void ReportContacts();

    std::unique_ptr<b2World> _world;
    b2Body* _ground;  // holds the shapes that have no body
    std::vector<Body> _bodies;
    std::vector<Shape> _shapes;
};

}  // namespace ombrik
