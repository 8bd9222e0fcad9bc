#pragma once

#include <memory>
#include <vector>

#include "platform/data/OrderedMap.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class Pool;

// Tells a copy which pool it is from.
class PooledCopy : public Component {
    DESCRIBED_CLASS(PooledCopy, Component)

public:
    std::shared_ptr<Pool> From;
};

// The copies of one template. See PoolSystem, which is the way to use it.
//
// A copy lives once: one that comes back is destroyed, and a new one waits in its place. So nothing that belonged to
// a life reaches the next one, whatever it was: tweens, subscriptions, references, a faded colour. To undo all that
// in an old copy would take longer than to make a new one, which costs less than a microsecond for each object.
class Pool : public std::enable_shared_from_this<Pool> {
public:
    explicit Pool(Ref<SceneObject> of) : _template(of) {}

    // Null when the object is from no pool.
    static std::shared_ptr<Pool> Of(const Ref<SceneObject>& copy);

    const Ref<SceneObject>& Template() const { return _template; }
    void Fill(int count);
    Ref<SceneObject> Spawn(Vec3 position, Quaternion rotation, const Ref<SceneObject>& parent);
    void Despawn(const Ref<SceneObject>& copy);
    void Despawn(const Ref<SceneObject>& copy, double delay);
    void DespawnAll();
    void Clear();
    void OnUpdate(double seconds);

private:
    struct PendingDespawn {
        Ref<SceneObject> Copy;
        double SecondsLeft;
    };

    Ref<SceneObject> Parent();
    void Link(const Ref<SceneObject>& copy);

    Ref<SceneObject> _template;
    Ref<SceneObject> _parent;  // of the copies that wait; inactive, so that nothing of them runs
    OrderedMap<int, Ref<SceneObject>> _spawnedObjects;
    std::vector<Ref<SceneObject>> _waitingObjects;  // the last one is the next to go
    std::vector<PendingDespawn> _toDespawnLater;
};

}  // namespace ombrik
