/*
 * Restarts the animation or particles of pooled objects on each spawn, and lets an object follow
 * another at a fixed distance.
 */
#include "framework/widgets/ResourceManagedEffects.h"

#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"

namespace ombrik {

DESCRIBE(ResourceManagedAnimatedObject, _anim, _baseAnimationStateName, OnAnimationCompleted)
DESCRIBE(ResourceManagedParticleSystem, (_ps, Optional))
DESCRIBE(ResourceManagedFollowTarget)

void ResourceManagedAnimatedObject::OnObjectSpawn() {
    Owner()->SetActive(true);
    _anim->Play(_baseAnimationStateName);
}

void ResourceManagedAnimatedObject::OnAnimationCompleted() { Owner()->SetActive(false); }

void ResourceManagedParticleSystem::OnObjectSpawn() {
    if (!_ps) _ps = Owner()->GetComponent<ParticleSystem>();
    // Removes particles left from the previous use.
    _ps->Clear();
    _ps->Play();
}

void ResourceManagedFollowTarget::Follow(const Ref<SceneObject>& target) {
    _target = target;
    // Taken once, at the call: an object at height 5 with its target at 3 stays 2 above it. The
    // target must not be null.
    _offset = Owner()->Position() - target->Position();
}

void ResourceManagedFollowTarget::LateUpdate() {
    if (_target) Owner()->SetPosition(_target->Position() + _offset);
}

}  // namespace ombrik
