#include "board/input/GearDeadzone.h"

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearDeadzone, _scaleMultiplier, _targetDeltaDistance, _spawnTransforms)

void GearDeadzone::RemoveGear(GearController& gear) {
    gear.PlacementModule().SetTrackingTransform(nullptr);
    std::erase(_weaponDisplays, &gear);
}

void GearDeadzone::AddGear(GearController& gear) {
    GearPlacementModule& placement = gear.PlacementModule();
    Vec2 place = placement.TargetPosition();
    const Rect area = Owner()->GetComponent<Collider>()->WorldOutline().Bounds();
    for (int pass = 0; pass < 50 && !_weaponDisplays.empty(); ++pass) {
        for (const auto& other : _weaponDisplays) {
            const Vec2 way = place - other->PlacementModule().RestingPosition();
            if (way.Length() >= _targetDeltaDistance) continue;
            place += way;
            place = {Clamp(place.X, area.X, area.X + area.Width),
                     Clamp(place.Y, area.Y, area.Y + area.Height)};
        }
    }
    placement.SetRestingPosition(place);
    placement.SetTrackingTransform(Owner());  // the table moves on from fight to fight
    _weaponDisplays.emplace_back(&gear);
}

Vec2 GearDeadzone::GetRandomPosition() {
    const auto index = static_cast<std::size_t>(_spawnIndex++) % _spawnTransforms.size();
    const Vec3 place = _spawnTransforms[index]->Position();
    return {place.X, place.Y};
}

}  // namespace ombrik
