#pragma once

#include <memory>
#include <vector>

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class Pool;

// Keeps copies of templates ready for objects that come and go often, projectiles above all. Each template has a
// pool, and a copy knows its pool, so whoever gives it back needs only the copy:
//
//     const auto arrow = PoolSystem::Spawn(arrowTemplate, position, rotation);
//     PoolSystem::Despawn(arrow);
//
// A copy is created and enabled when it is handed out. Giving it back ends its life as Destroy does, with all that
// was bound to it, and each time there is a new one. The running scene holds one PoolSystem; without it all of
// this raises a NullReferenceError.
class PoolSystem : public Component {
    DESCRIBED_CLASS(PoolSystem, Component)

public:
    // A template, given by itself or by one of its components.
    class Template {
    public:
        Template(const Ref<SceneObject>& object) : Object(object) {}
        template <class C>
        Template(const Ref<C>& component) : Object(component->Owner()) {}
        Ref<SceneObject> Object;
    };

    // Makes the template's pool with so many copies. That there is one already is an error in the log.
    static void CreatePool(const Template& of, int initialSize);

    // A copy at that place in the world, made if none waits. Without a parent it goes to the active scene.
    // Given a component of a template, these return the same component of the copy.
    template <class T>
    static Ref<T> Spawn(const Ref<T>& of, Vec3 position, Quaternion rotation,
                        Ref<SceneObject> parent = nullptr) {
        const Ref<SceneObject> copy = SpawnObject(of, position, rotation, parent);
        if constexpr (std::is_same_v<T, SceneObject>)
            return copy;
        else
            return copy->template GetComponent<T>();
    }
    // At the place of the parent, or without one at that of the template.
    template <class T>
    static Ref<T> Spawn(const Ref<T>& of, Ref<SceneObject> parent = nullptr) {
        const SceneObject& place = parent ? *parent : *Template(of).Object;
        return Spawn(of, place.Position(), place.Rotation(), parent);
    }

    // Gives a copy back, now or after so many seconds of game time. Harmless when it has come back already, and for
    // null. An object that is from no pool is destroyed instead.
    static void Despawn(const Ref<SceneObject>& copy);
    static void Despawn(const Ref<SceneObject>& copy, double delay);
    // By a component of the copy. Here one that is from no pool stays as it is, with an error in the log, or
    // with a delay is destroyed at once.
    static void Despawn(const Ref<Component>& component);
    static void Despawn(const Ref<Component>& component, double delay);

    // For one template or all: gives all copies back; destroys those that wait; both. A template without a
    // pool is ignored.
    static void DespawnAll(const Template& of);
    static void DespawnAll();
    static void Clear(const Template& of);
    static void Clear();
    static void ClearAll(const Template& of);
    static void ClearAll();
    // Forgets a template's pool. Copies that are out can still be given back to it.
    static void DeletePool(const Template& of);

    void OnCreated() override;
    void Update() override;

private:
    static Ref<SceneObject> SpawnObject(const Template& of, Vec3 position, Quaternion rotation,
                                        const Ref<SceneObject>& parent);
    std::shared_ptr<Pool> Find(const Template& of) const;
    std::shared_ptr<Pool> Add(const Template& of, int initialSize);

    static Ref<PoolSystem> _instance;  // the one that was created last
    std::vector<std::shared_ptr<Pool>> _pools;
};

}  // namespace ombrik
