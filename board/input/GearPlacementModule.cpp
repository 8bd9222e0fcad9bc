#include "board/input/GearPlacementModule.h"

#include "board/gear/GearController.h"
#include "board/modules/GearLockModule.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

void GearPlacementModule::SetSelected(bool selected) {
    if (_selected == selected) return;
    _selected = selected;
    OnSelectionStatusChanged.Raise(Gear, selected);
}

void GearPlacementModule::JumpToPosition() {
    Gear.Owner()->SetPosition({_restingPosition.X, _restingPosition.Y, 0});
}

void GearPlacementModule::Tick() {
    if (_selected || Gear.LockModule().Static()) return;
    const Vec3 place = Gear.Position();
    const Vec3 rest{_restingPosition.X, _restingPosition.Y, 0};
    if (place == rest) return;
    Gear.Owner()->SetPosition(place + (rest - place) * Clamp01(8 * Clock::DeltaTime()));
}

}  // namespace ombrik
