#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "common/utility/Singleton.h"

namespace ombrik {

// For a component of a pooled object that has to begin anew each time.
class IPooledObject {
public:
    virtual ~IPooledObject() = default;
    virtual void OnObjectSpawn() = 0;
};

// Gives short-lived effects: damage numbers, bursts, health bars. An effect goes back to its pool by being
// deactivated, by itself or by its owner; nobody has to hand it back.
//
// There are pools with a tag, which the scene declares and which are filled at its start, and one for each
// template from which something was spawned. The place of the object that was spawned longest ago is used again, if
// that is inactive, and otherwise the pool grows. As in a PoolSystem an object lives once: the old one is destroyed.
class ResourceManager : public Singleton<ResourceManager> {
    DESCRIBED_CLASS(ResourceManager, Singleton<ResourceManager>)

public:
    struct Pool {
        DESCRIBED_RECORD(Pool)
        std::string Tag;
        Ref<SceneObject> Template;
        int Size = 0;
        Ref<SceneObject> Parent;  // of all objects that the pool makes; may be null
    };

    std::vector<Pool> Pools;  // those with a tag

    // An active object at that place in the world, below `parent` if there is one. Null, with a line in the
    // log, for a tag without a pool and while the scene goes away; null without a word for a null template.
    static Ref<SceneObject> SpawnFromPool(std::string_view tag, Vec3 position,
                                          const Ref<SceneObject>& parent = nullptr);
    static Ref<SceneObject> SpawnFromPool(const Ref<SceneObject>& of, Vec3 position,
                                          const Ref<SceneObject>& parent = nullptr);

    // Puts as many inactive copies of another template in the place of all objects of the pool, which ends them. What
    // the pool makes later is still of its own template. Raises a NotFoundError for a tag without a pool, as the next.
    void UpdatePool(std::string_view tag, const Ref<SceneObject>& of);
    // The one spawned longest ago first.
    std::vector<Ref<SceneObject>> GetObjectReferenceList(std::string_view tag);

    void OnCreated() override;

private:
    struct Entry {
        Ref<SceneObject> Object;
        bool HasLived = false;
    };
    using Queue = std::deque<Entry>;  // all objects of a pool, the one spawned longest ago first
    struct TaggedPool {
        Pool Declaration;
        Queue Objects;
    };

    static bool CanSpawn(std::string_view identifier);
    Queue& Find(std::string_view tag);
    Ref<SceneObject> Spawn(Queue& queue, const Ref<SceneObject>& of, const Ref<SceneObject>& parentOfNew,
                           Vec3 position, const Ref<SceneObject>& parent);
    Ref<SceneObject> Make(const Ref<SceneObject>& of, const Ref<SceneObject>& parent, Vec3 position) const;

    std::unordered_map<std::string, TaggedPool> _poolDictionary;
    std::unordered_map<Ref<SceneObject>, Queue> _dynamicPoolDictionary;  // by template
};

}  // namespace ombrik
