#pragma once

#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/physics/ColliderTree.h"

class b2World;

namespace ombrik {

class Rigidbody;

// Moves the Rigidbodies and tells who touches whom, once each fixed step. It takes everything over from the scene
// before a step, and gives it back after it.
//
// Touching is found here, for pushing bodies, triggers and what code moves alike. The simulation only moves and
// pushes what is solid.
class PhysicsWorld {
public:
    PhysicsWorld();
    ~PhysicsWorld();

    void Add(Rigidbody& rigidbody);
    void Remove(Rigidbody& rigidbody);
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void BeginFrame();
    void Step();

    // As everything stands now.
    const ColliderTree& Colliders();

    static PhysicsWorld& Current();

private:
    struct Solid;
    struct Touch;
    class LayerFilter;

    void Simulate();
    static void Fly(Rigidbody& rigidbody);
    void TakePlace(Rigidbody& rigidbody);
    void TakeShape(Collider& collider);
    void TakeMotion(const Rigidbody& rigidbody);
    void GiveBack(Rigidbody& rigidbody);
    void Release(Rigidbody& rigidbody);
    void Drop(const Collider& collider);
    std::vector<Touch> FindTouches() const;
    static void Report(const std::vector<Touch>& touches);

    std::unique_ptr<LayerFilter> _filter;
    std::unique_ptr<b2World> _world;
    ColliderTree _colliders;
    std::map<int, Rigidbody*> _bodies;  // in the order in which they began
    int _lastNumber = 0;
    std::unordered_map<const Collider*, Solid> _solids;
    std::vector<Ref<Collider>> _newcomers;
};

}  // namespace ombrik
