/*
 * Places marks around a dragged gear and lights those whose cell holds a gear that counts.
 * AddPositions creates the marks hidden, the drag events of the placement module show and hide
 * them, and Drag remembers the peg under the gear, to which LateUpdate then pins them in each
 * frame.
 */
#include "board/input/GearBoostPlacementController.h"

#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(PegBoostFeedback, _deactivated, _activated)
DESCRIBE(GearBoostPlacementController, _boostPrefab, _distanceBetweenPegBoost)

void PegBoostFeedback::SetActive(bool isActive) {
    _activated->SetActive(isActive);
    _deactivated->SetActive(!isActive);
}

void GearBoostPlacementController::OnFirstFrame() {
    GearPlacementModule& placement = Owner()->GetComponent<GearController>()->PlacementModule();
    placement.onBeginDrag.Add(this, &GearBoostPlacementController::Activate);
    placement.onEndDrag.Add(this, &GearBoostPlacementController::Deactivate);
    placement.onDrag.Add(this, &GearBoostPlacementController::Drag);
    // LateUpdate has nothing to do until a drag begins; SetActive turns it on, and only if there
    // are marks.
    SetEnabled(false);
}

void GearBoostPlacementController::AddPositions(const std::vector<Cell>& positions) {
    for (const Cell offset : positions) {
        if (std::ranges::find(_pegs, offset, &Marker::Offset) != _pegs.end()) continue;
        const auto feedback = Instantiate(_boostPrefab, Owner());
        // Y is negated because cells count downwards while the scene's Y grows upwards: the offset
        // 1, -1 lands to the right and above.
        feedback->Owner()->SetPosition(Owner()->Position() +
                                       Vec3{_distanceBetweenPegBoost * static_cast<float>(offset.X),
                                            -_distanceBetweenPegBoost * static_cast<float>(offset.Y), 0});
        feedback->Owner()->SetActive(false);
        _pegs.push_back({offset, feedback});
    }
}

void GearBoostPlacementController::SetActive(bool isActive) {
    for (const Marker& marker : _pegs) marker.Feedback->Owner()->SetActive(isActive);
    SetEnabled(isActive && !_pegs.empty());
}

// The marks lie exactly on cells, even if the finger is between them.
void GearBoostPlacementController::LateUpdate() {
    // Without a peg the marks needn't move, as Drag has hidden them all.
    if (!_peg) return;
    for (const Marker& marker : _pegs) {
        const float distance = _distanceBetweenPegBoost * GearGridController::Instance()->Scale();
        marker.Feedback->Owner()->SetPosition(_peg->Owner()->Position() +
                                              Vec3{distance * static_cast<float>(marker.Offset.X),
                                                   -distance * static_cast<float>(marker.Offset.Y), 0});
    }
}

void GearBoostPlacementController::Drag(PlacementResult, Ref<GearPeg> peg) {
    _peg = peg;
    for (const Marker& marker : _pegs) {
        // Both conditions below start with this one, so the peg is never read when it is null.
        const bool isOnBoard =
            peg && GearGridController::Instance()->TryGetPegFromIndex(peg->Cell + marker.Offset);
        marker.Feedback->Owner()->SetActive(isOnBoard);
        marker.Feedback->SetActive(isOnBoard && HasGearAt(peg->Cell + marker.Offset));
    }
}

bool GearBoostPlacementController::HasGearAt(Cell cell) const {
    const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell);
    const auto gear = peg ? peg->GearDisplay() : nullptr;
    // The dragged gear may still be shown on a peg, so it is left out, and default spinners never
    // light a mark.
    return gear && gear->Owner() != Owner() && gear->gearName != ItemNames::GearDefaultSpinner;
}

}  // namespace ombrik
