/*
 * Turns an object's height into a drawing order, written to its depth, sorting group or particles.
 * The order is set once on the first frame, then in each LateUpdate only if the content asks for
 * it and there is a display.
 */
#include "battlefield/units/TroopSortingController.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Display.h"
#include "platform/draw/Renderer.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TroopSortingController, _sortingType, (_transformOverride, Optional), (_sortingGroup, Optional),
         (_particleSystem, Optional), _offsetY, _updateAlways)

void TroopSortingController::OnFirstFrame() {
    if (_sortingType != SortingType::Script) UpdateSorting();
    // Script sorting must not run in LateUpdate, as the default height of 0 would replace the one
    // set by code.
    if (!_updateAlways || _sortingType == SortingType::Script || !Display::IsOpen()) SetEnabled(false);
}

void TroopSortingController::LateUpdate() { UpdateSorting(); }

void TroopSortingController::UpdateSorting(float yPositionFromScript) {
    const float y = (_transformOverride ? _transformOverride : Owner())->Position().Y;
    switch (_sortingType) {
        case SortingType::ZPosition: {
            Vec3 position = Owner()->Position();
            position.Z = y + _offsetY;
            Owner()->SetPosition(position);
            break;
        }
        case SortingType::Group:
            // Lower places get higher orders: a height of 1.234 gives -1234, and -0.5 gives 500.
            // After StandBefore(0) the first would be raised to 0.
            if (_sortingGroup) _sortingGroup->SetSortingOrder(std::max(RoundToInt(-1000 * y), _leastOrder));
            break;
        case SortingType::Particle:
            if (_particleSystem) _particleSystem->SetSortingOrder(RoundToInt(-1000 * y));
            break;
        case SortingType::Script:
            if (_sortingGroup) _sortingGroup->SetSortingOrder(RoundToInt(-1000 * yPositionFromScript));
            break;
    }
}

}  // namespace ombrik
