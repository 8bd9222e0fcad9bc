/*
 * Routes static calls to the pool of a template or of a copy. Calls that start from a template
 * search the list of the current instance, while calls that give back a copy ask the copy for its
 * pool and don't need that list. Spawning makes a missing pool on the way, so CreatePool only
 * serves to have copies ready beforehand. Update passes the frame time to each pool, which drives
 * the delayed returns.
 */
#include "common/pooling/PoolSystem.h"

#include <algorithm>

#include "common/pooling/Pool.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PoolSystem)

Ref<PoolSystem> PoolSystem::_instance;

void PoolSystem::OnCreated() { _instance = this; }

void PoolSystem::Update() {
    // By index, because new pools may be added meanwhile.
    for (std::size_t i = 0; i < _pools.size(); ++i) std::shared_ptr(_pools[i])->OnUpdate(Clock::DeltaTime());
}

std::shared_ptr<Pool> PoolSystem::Find(const Template& of) const {
    // A linear search by the identity of the template object; an object and one of its components
    // lead to the same pool.
    const auto found = std::ranges::find(_pools, of.Object, &Pool::Template);
    return found == _pools.end() ? nullptr : *found;
}

std::shared_ptr<Pool> PoolSystem::Add(const Template& of, int initialSize) {
    const auto pool = std::make_shared<Pool>(of.Object);
    _pools.push_back(pool);
    pool->Fill(initialSize);
    return pool;
}

void PoolSystem::CreatePool(const Template& of, int initialSize) {
    if (_instance->Find(of)) {
        Log::Error("Pool already exist for " + of.Object->Name(), of.Object.Get());
    } else {
        _instance->Add(of, initialSize);
    }
}

Ref<SceneObject> PoolSystem::SpawnObject(const Template& of, Vec3 position, Quaternion rotation,
                                         const Ref<SceneObject>& parent) {
    auto pool = _instance->Find(of);
    // Starts empty, so the first copy is made by Spawn itself.
    if (!pool) pool = _instance->Add(of, 0);
    return pool->Spawn(position, rotation, parent);
}

void PoolSystem::Despawn(const Ref<SceneObject>& copy) {
    if (!copy) return;
    if (const auto pool = Pool::Of(copy))
        pool->Despawn(copy);
    else
        Destroy(copy);
}

void PoolSystem::Despawn(const Ref<SceneObject>& copy, double delay) {
    if (!copy) return;
    if (const auto pool = Pool::Of(copy))
        pool->Despawn(copy, delay);
    else
        Destroy(copy, delay);
}

void PoolSystem::Despawn(const Ref<Component>& component) {
    if (!component) return;
    if (const auto pool = Pool::Of(component->Owner())) {
        pool->Despawn(component->Owner());
    } else {
        Log::Error("Attempting to despawn " + component->Name() + " not spawned from a pool.",
                   component.Get());
    }
}

void PoolSystem::Despawn(const Ref<Component>& component, double delay) {
    if (!component) return;
    if (const auto pool = Pool::Of(component->Owner()))
        pool->Despawn(component->Owner(), delay);
    else
        Destroy(component->Owner());
}

void PoolSystem::DespawnAll(const Template& of) {
    if (const auto pool = _instance->Find(of)) pool->DespawnAll();
}

void PoolSystem::DespawnAll() {
    // Goes through a copy of the list, because ending objects may run code that adds or deletes
    // pools.
    for (const auto& pool : std::vector(_instance->_pools)) pool->DespawnAll();
}

void PoolSystem::Clear(const Template& of) {
    if (const auto pool = _instance->Find(of)) pool->Clear();
}

void PoolSystem::Clear() {
    for (const auto& pool : std::vector(_instance->_pools)) pool->Clear();
}

void PoolSystem::ClearAll(const Template& of) {
    // Has to come before Clear, since each returned copy leaves a fresh one waiting. With 3 copies
    // out and 2 waiting, 5 wait after this step, and Clear then destroys them all.
    DespawnAll(of);
    Clear(of);
}

void PoolSystem::ClearAll() {
    for (const auto& pool : std::vector(_instance->_pools)) {
        pool->DespawnAll();
        pool->Clear();
    }
}

void PoolSystem::DeletePool(const Template& of) {
    // The list gives up its share of the pool, but each copy holds another one in
    // PooledCopy::From, which keeps the pool alive for returns.
    std::erase_if(_instance->_pools, [&](const auto& pool) { return pool->Template() == of.Object; });
}

}  // namespace ombrik
