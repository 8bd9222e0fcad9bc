/*
 * Keeps a queue of objects for each tag and for each template, and reuses a place in it once its
 * object is inactive. OnCreated fills the tagged queues; those by template start empty at the
 * first spawn. Both forms of SpawnFromPool check that the manager and its scene still exist and
 * then meet in Spawn, which looks only at the front of the queue and puts the object it hands out
 * at the back. That keeps the queue in order of spawning.
 */
#include "common/pooling/ResourceManager.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Scene.h"

namespace ombrik {

DESCRIBE(ResourceManager::Pool, Tag, Template, Size, Parent)
DESCRIBE(ResourceManager, Pools)

void ResourceManager::OnCreated() {
    Singleton::OnCreated();
    for (const Pool& pool : Pools) {
        // When a tag is declared twice, the first declaration stays and the second makes no
        // objects.
        const auto [entry, isNew] = _poolDictionary.try_emplace(pool.Tag, TaggedPool{pool, {}});
        if (!isNew) {
            Log::Error(Format("The pool {0} is declared twice.", pool.Tag), this);
            continue;
        }
        for (int i = 0; i < pool.Size; ++i) {
            const auto object = Make(pool.Template, pool.Parent, pool.Template->Position());
            object->SetActive(false);
            // HasLived stays false, which lets the first spawn use this object instead of
            // destroying it.
            entry->second.Objects.push_back({object});
        }
    }
}

Ref<SceneObject> ResourceManager::SpawnFromPool(std::string_view tag, Vec3 position,
                                                const Ref<SceneObject>& parent) {
    if (!CanSpawn(tag)) return nullptr;
    const auto manager = Instance();
    const auto pool = manager->_poolDictionary.find(std::string(tag));
    if (pool == manager->_poolDictionary.end()) {
        Log::Information(Format("Pool does not exist {0}", tag));
        return nullptr;
    }
    // Bound by reference, so that Spawn changes the queue in the dictionary and not a copy.
    auto& [declaration, objects] = pool->second;
    return manager->Spawn(objects, declaration.Template, declaration.Parent, position, parent);
}

Ref<SceneObject> ResourceManager::SpawnFromPool(const Ref<SceneObject>& of, Vec3 position,
                                                const Ref<SceneObject>& parent) {
    if (!of || !CanSpawn(of->Name())) return nullptr;
    // The index operator adds an empty queue for a new template. References into an unordered_map
    // outlast insertions, so this one still holds if the object's components spawn from other
    // templates meanwhile.
    return Instance()->Spawn(Instance()->_dynamicPoolDictionary[of], of, nullptr, position, parent);
}

bool ResourceManager::CanSpawn(std::string_view identifier) {
    const auto manager = Instance();
    if (!manager) {
        Log::Warning(Format("ResourceManager has been destroyed, cannot spawn from pool: {0}", identifier));
        return false;
    }
    if (!manager->Owner()->GetScene()->IsLoaded()) {
        Log::Warning(
            Format("ResourceManager scene is being unloaded, cannot spawn from pool: {0}", identifier));
        return false;
    }
    return true;
}

Ref<SceneObject> ResourceManager::Spawn(Queue& queue, const Ref<SceneObject>& of,
                                        const Ref<SceneObject>& parentOfNew, Vec3 position,
                                        const Ref<SceneObject>& parent) {
    while (!queue.empty() && !queue.front().Object) queue.pop_front();
    Ref<SceneObject> object;
    // Only the front is examined. With A, B and C queued, A still active and B inactive, D is made
    // and the queue grows to A, B, C, D. Were A inactive after a life, it would be destroyed and
    // the queue would become B, C, D.
    if (!queue.empty() && !queue.front().Object->IsActive()) {
        const Entry free = queue.front();
        queue.pop_front();
        if (free.HasLived)
            Destroy(free.Object);
        else
            object = free.Object;
    }
    if (!object) object = Make(of, parentOfNew, position);
    // Queued before it is activated, since its components may spawn others.
    queue.push_back({object, true});
    if (parent) object->SetParent(parent);
    object->SetPosition(position);
    object->SetActive(true);
    // Comes after activation, so the component begins anew with its place and parent set.
    if (const auto pooled = object->GetComponent<IPooledObject>()) pooled->OnObjectSpawn();
    return object;
}

ResourceManager::Queue& ResourceManager::Find(std::string_view tag) {
    const auto pool = _poolDictionary.find(std::string(tag));
    if (pool == _poolDictionary.end()) throw NotFoundError(Format("There is no pool {0}.", tag));
    return pool->second.Objects;
}

void ResourceManager::UpdatePool(std::string_view tag, const Ref<SceneObject>& of) {
    Queue& objects = Find(tag);
    // The new queue gets its length from the old one before the swap; all old objects are
    // destroyed, active ones too.
    for (const Entry& old : std::exchange(objects, Queue(objects.size()))) Destroy(old.Object);
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const auto object = Instantiate(of);
        object->SetActive(false);
        // Marked as not having lived, so each of these copies is handed out once before its place
        // is refilled.
        objects[i] = {object};
    }
}

std::vector<Ref<SceneObject>> ResourceManager::GetObjectReferenceList(std::string_view tag) {
    std::vector<Ref<SceneObject>> objects;
    for (const Entry& entry : Find(tag)) objects.push_back(entry.Object);
    return objects;
}

// An active template is at work as soon as it is copied: it has to be in its place then.
Ref<SceneObject> ResourceManager::Make(const Ref<SceneObject>& of, const Ref<SceneObject>& parent,
                                       Vec3 position) const {
    const auto object = Instantiate(of, position, of->Rotation(), parent);
    if (!parent) object->MoveToScene(Owner()->GetScene());
    return object;
}

}  // namespace ombrik
