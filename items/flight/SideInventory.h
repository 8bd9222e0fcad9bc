#pragma once

#include <cstdint>
#include <limits>

#include "items/flight/FlyingCurrencyService.h"

namespace ombrik {

class AudioSourceVariable;
class RectTransform;

// Slides in from the edge of the screen while icons fly to it. It receives all items that have no visible counter.
class SideInventory : public Component, public IAttractorHolder {
    DESCRIBED_CLASS(SideInventory, Component)

public:
    Ref<ParticleAttractor> GetAttractor() const override { return _attractor; }
    void PrepareBurst() override {}
    void OnBurstStarted(std::function<float()> progress) override;
    void OnBurstEnded() override;

    void OnFirstFrame() override;
    void Update() override;

private:
    void SlideOut();
    void OnArrival();

    Ref<RectTransform> _sideInventoryRoot;
    Ref<SceneObject> _sideInventoryIcon;
    Ref<ParticleAttractor> _attractor;
    Ref<AudioSourceVariable> _arrival;
    bool _isVisible = false;
    int _activeBurstCount = 0;
    double _safetyTimer = 0;
    std::int64_t _lastUpdatedIcon = std::numeric_limits<int>::min();  // the frame in which its icon pulsed
};

}  // namespace ombrik
