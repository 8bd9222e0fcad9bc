#include "items/flight/SideInventory.h"

#include "common/components/AudioSourceVariable.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(SideInventory, _sideInventoryRoot, _sideInventoryIcon, _attractor, _arrival)

namespace {

constexpr double SafetyCheckInterval = 2;
constexpr int UpdateIconEvery = 5;
constexpr float HiddenX = -215;
constexpr float SlideTime = 0.3f;
constexpr float PulseTime = 0.1f;
constexpr const char* SlideId = "SideInventory";

}  // namespace

void SideInventory::OnFirstFrame() { _attractor->ParticleArrived.Add(this, &SideInventory::OnArrival); }

void SideInventory::OnBurstStarted(std::function<float()>) {
    ++_activeBurstCount;
    _safetyTimer = 0;
    _isVisible = true;
    Tween::KillAll(SlideId);
    Tween::AnchoredMove(_sideInventoryRoot, Axis::X, 0, SlideTime)
        .SetEase(Ease::OutBack)
        .SetId(SlideId)
        .SetRealTime();
}

void SideInventory::OnBurstEnded() {
    --_activeBurstCount;
    if (_activeBurstCount <= 0 && _isVisible) SlideOut();
}

void SideInventory::SlideOut() {
    Tween::AnchoredMove(_sideInventoryRoot, Axis::X, HiddenX, SlideTime)
        .SetEase(Ease::InBack)
        .SetDelay(0.5f)
        .SetId(SlideId)
        .SetRealTime()
        .OnComplete([this] { _isVisible = false; });
}

// Closes it even if the end of a burst was never reported.
void SideInventory::Update() {
    if (_activeBurstCount <= 0 || !_isVisible) return;
    _safetyTimer += Clock::UnscaledDeltaTime();
    if (_safetyTimer < SafetyCheckInterval) return;
    _safetyTimer = 0;
    const auto flight = FlyingCurrencyService::Instance();
    if (flight && flight->HasActiveAnimations()) return;
    _activeBurstCount = 0;
    SlideOut();
}

void SideInventory::OnArrival() {
    if (Clock::FrameCount() < _lastUpdatedIcon + UpdateIconEvery) return;
    _lastUpdatedIcon = Clock::FrameCount();
    _arrival->Play();
    Tween::KillAll(_sideInventoryIcon);
    _sideInventoryIcon->SetLocalScale({1, 1, 1});
    TweenSequence()
        .Append(Tween::Scale(_sideInventoryIcon, 1.25f, PulseTime).SetEase(Ease::OutQuad))
        .Append(Tween::Scale(_sideInventoryIcon, 1, PulseTime).SetEase(Ease::InQuad));
}

}  // namespace ombrik
