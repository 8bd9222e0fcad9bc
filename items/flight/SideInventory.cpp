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

constexpr double safetyCheckInterval = 2;
constexpr int updateIconEvery = 5;
constexpr float hiddenX = -215;
constexpr float slideTime = 0.3f;
constexpr float pulseTime = 0.1f;
constexpr const char* slideId = "SideInventory";

}  // namespace

void SideInventory::OnFirstFrame() { _attractor->ParticleArrived.Add(this, &SideInventory::OnArrival); }

void SideInventory::OnBurstStarted(std::function<float()>) {
    ++_activeBurstCount;
    _safetyTimer = 0;
    _isVisible = true;
    Tween::KillAll(slideId);
    Tween::AnchoredMove(_sideInventoryRoot, Axis::X, 0, slideTime)
        .SetEase(Ease::OutBack)
        .SetId(slideId)
        .SetRealTime();
}

void SideInventory::OnBurstEnded() {
    --_activeBurstCount;
    if (_activeBurstCount <= 0 && _isVisible) SlideOut();
}

void SideInventory::SlideOut() {
    Tween::AnchoredMove(_sideInventoryRoot, Axis::X, hiddenX, slideTime)
        .SetEase(Ease::InBack)
        .SetDelay(0.5f)
        .SetId(slideId)
        .SetRealTime()
        .OnComplete([this] { _isVisible = false; });
}

// Closes it even if the end of a burst was never reported.
void SideInventory::Update() {
    if (_activeBurstCount <= 0 || !_isVisible) return;
    _safetyTimer += Clock::UnscaledDeltaTime();
    if (_safetyTimer < safetyCheckInterval) return;
    _safetyTimer = 0;
    const auto flight = FlyingCurrencyService::Instance();
    if (flight && flight->HasActiveAnimations()) return;
    _activeBurstCount = 0;
    SlideOut();
}

void SideInventory::OnArrival() {
    if (Clock::FrameCount() < _lastUpdatedIcon + updateIconEvery) return;
    _lastUpdatedIcon = Clock::FrameCount();
    _arrival->Play();
    Tween::KillAll(_sideInventoryIcon);
    _sideInventoryIcon->SetLocalScale({1, 1, 1});
    TweenSequence()
        .Append(Tween::Scale(_sideInventoryIcon, 1.25f, pulseTime).SetEase(Ease::OutQuad))
        .Append(Tween::Scale(_sideInventoryIcon, 1, pulseTime).SetEase(Ease::InQuad));
}

}  // namespace ombrik
