#pragma once

#include <functional>
#include <vector>

#include "common/names/ItemId.h"
#include "platform/core/Event.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class ParticleAttractor;
class ParticleSystem;
class SceneObject;

// Shows items flying to their counter.
class ItemAnimation {
public:
    virtual ~ItemAnimation() = default;
    bool IsAnimating() const { return _isAnimating; }
    virtual float Progress() const = 0;  // from 0 to 1
    virtual void Animate(int count, Vec2 position) = 0;
    virtual void Cancel() = 0;

protected:
    bool _isAnimating = false;
};

// One burst of icons, from its first icon until all have arrived or are lost. It exists before the first icon
// leaves, so that later calls can add to it.
class ParticleItemAnimation : public ItemAnimation {
public:
    using AttractorProvider = std::function<Ref<ParticleAttractor>()>;

    // The emitter holds one or more particle systems, and returns to its pool at the end. `fallback` gives
    // the place to which icons fly when the attractor is gone or hidden.
    ParticleItemAnimation(Ref<SceneObject> emitter, Ref<ParticleAttractor> attractor, ItemNames item,
                          AttractorProvider fallback);

    float Progress() const override;
    void Animate(int count, Vec2 position) override;  // may be called again and again
    void Cancel() override;
    void Tick();  // in each frame

    Event<ItemNames> OnBurstEnded;
    Event<> OnMigratedToFallback;

private:
    void Follow(const Ref<ParticleAttractor>& attractor);
    void Leave();
    void OnArrival();
    void TryMigrate();
    void CheckCompletion();
    void End();

    Ref<SceneObject> _emitter;
    std::vector<Ref<ParticleSystem>> _systems;
    Ref<ParticleAttractor> _attractor;
    ItemNames _item;
    AttractorProvider _fallback;
    ScopedConnection _arrival;
    int _totalAttracting = 0;
    int _attractedCount = 0;
    double _noParticlesDuration = 0;
};

}  // namespace ombrik
