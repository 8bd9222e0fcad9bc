#pragma once

#include <utility>
#include <vector>

#include "board/gear/IGearHolder.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class GearPeg;

// Instead of lines between gears: a production gear that is put down or merged sends a burst through its chain.
class ProductionGearConnectBurstController : public Component {
    DESCRIBED_CLASS(ProductionGearConnectBurstController, Component)

public:
    void OnEnabled() override;
    void OnDisabled() override;
    void LateUpdate() override;

private:
    struct ScheduledBurst {
        Ref<GearPeg> Peg;
        double PlayTime;
    };
    using Drop = std::pair<Ref<GearController>, Ref<IGearHolder>>;  // a gear, and where it was dragged from

    Routine Begin();
    void BoardChanged(Ref<GearController> gear);
    void DragChanged(GearController& gear, bool isDragged);
    void ProcessDrops();
    void ProcessMergeBursts();
    void ScheduleBurstWaves(const GearPeg& origin);
    void PlayDueBursts();

    Ref<SceneObject> _connectBurstVfxPrefab;
    Ref<SceneObject> _vfxContainer;
    float _waveDelaySeconds = 0.1f;
    float _popScaleUpMultiplier = 1.2f;
    float _popScaleUpDuration = 0.1f;
    float _popScaleDownDuration = 0.2f;

    std::vector<Drop> _dragStartHolders, _pendingDrops;
    std::vector<ScheduledBurst> _scheduledBursts;
    std::vector<Ref<GearPeg>> _changedPegsThisFrame, _pendingMergeBursts;
    bool _hasPendingMergeDrop = false;
    ScopedConnection _boardChange, _drag;  // while it is enabled
};

}  // namespace ombrik
