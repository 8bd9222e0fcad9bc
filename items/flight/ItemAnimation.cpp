#include "items/flight/ItemAnimation.h"

#include <algorithm>

#include "common/haptics/HapticService.h"
#include "common/pooling/PoolSystem.h"
#include "platform/core/Clock.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr double LostParticleTimeout = 1;

}  // namespace

ParticleItemAnimation::ParticleItemAnimation(Ref<SceneObject> emitter, Ref<ParticleAttractor> attractor,
                                             ItemNames item, AttractorProvider fallback)
    : _emitter(emitter),
      _systems(emitter->GetComponentsInChildren<ParticleSystem>()),
      _item(item),
      _fallback(std::move(fallback)) {
    _isAnimating = true;
    Follow(attractor);
}

void ParticleItemAnimation::Follow(const Ref<ParticleAttractor>& attractor) {
    _attractor = attractor;
    if (!attractor) return;
    _arrival = attractor->ParticleArrived.Add([this] { OnArrival(); });
    for (const auto& system : _systems) attractor->AddParticleSystem(system);
}

void ParticleItemAnimation::Leave() {
    _arrival = {};
    if (!_attractor) return;
    for (const auto& system : _systems) _attractor->RemoveParticleSystem(system);
}

float ParticleItemAnimation::Progress() const {
    return _totalAttracting < 1 ? 1 : static_cast<float>(_attractedCount) / _totalAttracting;
}

void ParticleItemAnimation::Animate(int count, Vec2 position) {
    if (!_isAnimating || !_emitter) return;
    _emitter->SetPosition(position);
    _noParticlesDuration = 0;
    _totalAttracting += count;
    for (const auto& system : _systems) system->Emit(count);
}

void ParticleItemAnimation::OnArrival() {
    if (_attractedCount >= _totalAttracting) return;
    ++_attractedCount;
    HapticService::Play(HapticIntensity::Soft);
}

void ParticleItemAnimation::Tick() {
    TryMigrate();
    CheckCompletion();
}

void ParticleItemAnimation::TryMigrate() {
    if (_attractor && _attractor->IsActiveAndEnabled()) return;
    const auto attractor = _fallback ? _fallback() : nullptr;
    if (!attractor || attractor == _attractor) return;
    Leave();
    Follow(attractor);
    OnMigratedToFallback.Raise();
}

void ParticleItemAnimation::CheckCompletion() {
    if (!_isAnimating || _totalAttracting == 0) return;
    const auto isFlying = [](const auto& system) { return system && system->IsAlive(); };
    if (std::ranges::any_of(_systems, isFlying)) {
        _noParticlesDuration = 0;
    } else if (_attractedCount >= _totalAttracting ||
               (_noParticlesDuration += Clock::UnscaledDeltaTime()) >= LostParticleTimeout) {
        End();
    }
}

void ParticleItemAnimation::Cancel() {
    for (const auto& system : _systems) {
        if (system) system->Stop(true, ParticleStop::StopEmittingAndClear);
    }
    End();
}

void ParticleItemAnimation::End() {
    if (!std::exchange(_isAnimating, false)) return;
    _totalAttracting = _attractedCount = 0;
    Leave();
    PoolSystem::Despawn(_emitter);
    OnBurstEnded.Raise(_item);
    OnBurstEnded.RemoveAll();
}

}  // namespace ombrik
