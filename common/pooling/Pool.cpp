/*
 * Hands out copies of one template and refills itself as they come back. Fill puts inactive copies
 * below an inactive parent, Spawn moves one from the waiting list to the map of spawned ones, and
 * Despawn takes it out of that map, destroys it and adds a fresh waiting copy. The map decides
 * whether a copy can be given back, so a second return does nothing. Delayed returns stand in a
 * list that OnUpdate counts down.
 */
#include "common/pooling/Pool.h"

#include <algorithm>
#include <utility>

#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"

namespace ombrik {

DESCRIBE(PooledCopy)

std::shared_ptr<Pool> Pool::Of(const Ref<SceneObject>& copy) {
    const auto link = copy->GetComponent<PooledCopy>();
    return link ? link->From : nullptr;
}

void Pool::Fill(int count) {
    for (int i = 0; i < count; ++i) {
        const auto copy = Instantiate(_template, Parent());
        copy->SetActive(false);
        Link(copy);
        _waitingObjects.push_back(copy);
    }
}

Ref<SceneObject> Pool::Spawn(Vec3 position, Quaternion rotation, const Ref<SceneObject>& parent) {
    while (!_waitingObjects.empty() && !_waitingObjects.back()) _waitingObjects.pop_back();
    if (_waitingObjects.empty()) {
        const auto copy = Instantiate(_template, position, rotation, parent);
        Link(copy);
        _spawnedObjects[copy.TargetId()] = copy;
        return copy;
    }

    const auto copy = _waitingObjects.back();
    _waitingObjects.pop_back();
    _spawnedObjects[copy.TargetId()] = copy;
    copy->SetParent(parent, false);
    copy->SetPosition(position);
    copy->SetRotation(rotation);
    if (!parent) copy->MoveToScene(Scenes::Active());
    // Activated last, so that its components start with the parent and the place already set.
    copy->SetActive(true);
    return copy;
}

void Pool::Despawn(const Ref<SceneObject>& copy) {
    // An object that is still waiting in the pool needn't be ended.
    if (!_spawnedObjects.contains(copy.TargetId())) return;
    // Leaves the map first, because deactivating may run code that gives the same copy back again.
    _spawnedObjects.erase(copy.TargetId());
    copy->SetActive(false);
    Destroy(copy);
    if (_template) Fill(1);
}

void Pool::Despawn(const Ref<SceneObject>& copy, double delay) {
    if (_spawnedObjects.contains(copy.TargetId())) _toDespawnLater.push_back({copy, delay});
}

void Pool::DespawnAll() {
    _toDespawnLater.clear();
    // Goes through a copy of the map, since each Despawn erases from the original.
    for (const auto& [id, copy] : OrderedMap(_spawnedObjects)) {
        if (copy) Despawn(copy);
    }
    _spawnedObjects.clear();
}

void Pool::Clear() {
    for (const auto& copy : std::exchange(_waitingObjects, {})) Destroy(copy);
    // A copy that was destroyed elsewhere is a null reference by now and doesn't count as in use.
    const bool isInUse =
        std::ranges::any_of(_spawnedObjects, [](const auto& entry) { return bool(entry.second); });
    if (!isInUse) Destroy(std::exchange(_parent, nullptr));
}

void Pool::OnUpdate(double seconds) {
    // A delay of 0.05 with frames of 0.02 leaves 0.03, then 0.01, then -0.01, so the copy goes
    // back in the third update.
    for (auto& pending : _toDespawnLater) pending.SecondsLeft -= seconds;
    const auto isDue = [](const PendingDespawn& pending) {
        return pending.SecondsLeft <= 0 || !pending.Copy;
    };
    // Searches again after each one, since a returned copy may add and remove other entries.
    for (auto due = std::ranges::find_if(_toDespawnLater, isDue); due != _toDespawnLater.end();
         due = std::ranges::find_if(_toDespawnLater, isDue)) {
        const auto copy = due->Copy;
        _toDespawnLater.erase(due);
        if (copy) Despawn(copy);
    }
}

Ref<SceneObject> Pool::Parent() {
    if (!_parent) {
        _parent = SceneObject::Create(_template->Name() + "- Pool");
        _parent->SetActive(false);
    }
    return _parent;
}

void Pool::Link(const Ref<SceneObject>& copy) {
    auto link = copy->GetComponent<PooledCopy>();  // it has one if the template is a pooled copy itself
    if (!link) link = copy->AddComponent<PooledCopy>();
    link->From = shared_from_this();
}

}  // namespace ombrik
