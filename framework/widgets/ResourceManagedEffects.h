#pragma once

#include <string>

#include "common/pooling/ResourceManager.h"

namespace ombrik {

class Animator;
class ParticleSystem;

// What the objects of a ResourceManager need to begin anew, to go back by themselves and to stay in place.

// Plays its state each time, and goes back at its end: the animation calls OnAnimationCompleted.
class ResourceManagedAnimatedObject : public Component, public IPooledObject {
    DESCRIBED_CLASS(ResourceManagedAnimatedObject, Component)

public:
    void OnObjectSpawn() override;
    void OnAnimationCompleted();

private:
    Ref<Animator> _anim;
    std::string _baseAnimationStateName;
};

class ResourceManagedParticleSystem : public Component, public IPooledObject {
    DESCRIBED_CLASS(ResourceManagedParticleSystem, Component)

public:
    void OnObjectSpawn() override;

private:
    Ref<ParticleSystem> _ps;  // by default the one beside it
};

// Keeps its distance to an object that moves, until it goes back.
class ResourceManagedFollowTarget : public Component {
    DESCRIBED_CLASS(ResourceManagedFollowTarget, Component)

public:
    void Follow(const Ref<SceneObject>& target);

    void LateUpdate() override;
    void OnDisabled() override { _target = nullptr; }

private:
    Ref<SceneObject> _target;
    Vec3 _offset;
};

}  // namespace ombrik
