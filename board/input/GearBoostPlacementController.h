#pragma once

#include <vector>

#include "board/grid/Cell.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearPeg;
enum class PlacementResult;

// One cell that a gear would have an effect on: lit when a gear is there.
class PegBoostFeedback : public Component {
    DESCRIBED_CLASS(PegBoostFeedback, Component)

public:
    void SetActive(bool isActive);

private:
    Ref<SceneObject> _deactivated, _activated;
};

// Shows around a dragged gear which others it would affect.
class GearBoostPlacementController : public Component {
    DESCRIBED_CLASS(GearBoostPlacementController, Component)

public:
    void AddPositions(const std::vector<Cell>& positions);  // as seen from the gear; each once
    void Activate() { SetActive(true); }
    void Deactivate() { SetActive(false); }
    void SetActive(bool isActive);
    void Drag(PlacementResult result, Ref<GearPeg> peg);

    void OnFirstFrame() override;
    void LateUpdate() override;  // while the gear is dragged

private:
    struct Marker {
        Cell Offset;
        Ref<PegBoostFeedback> Feedback;
    };
    bool HasGearAt(Cell cell) const;

    Ref<PegBoostFeedback> _boostPrefab;
    float _distanceBetweenPegBoost = 1.4131f;
    std::vector<Marker> _pegs;
    Ref<GearPeg> _peg;  // under the gear
};

}  // namespace ombrik
