#include "board/input/GearDeadzone.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearDeadzone, _scaleMultiplier, _targetDeltaDistance, _spawnTransforms)

void GearDeadzone::AddLock(const Ref<Object>& owner) {
    if (std::ranges::find(_allLockers, owner) == _allLockers.end()) _allLockers.push_back(owner);
}
void GearDeadzone::RemoveLock(const Ref<Object>& owner) { std::erase(_allLockers, owner); }

void GearDeadzone::RemoveGear(GearController& gear) {
    gear.PlacementModule().SetTrackingTransform(nullptr);
    std::erase(_weaponDisplays, &gear);
}

void GearDeadzone::AddGear(GearController& gear) {
    GearPlacementModule& placement = gear.PlacementModule();
    const Vec2 point = placement.TargetPosition();
    placement.SetRestingPosition(FindFreePlace(point).value_or(PushedAway(point)));
    placement.SetTrackingTransform(Owner());  // the table moves on from fight to fight
    _weaponDisplays.emplace_back(&gear);
}

// The nearest place that isn't covered by another gear.
std::optional<Vec2> GearDeadzone::FindFreePlace(Vec2 point) const {
    std::optional<Vec2> nearest;
    for (const auto& spawn : _spawnTransforms) {
        const Vec2 place = Vec2::Of(spawn->Position());
        const bool isFree = std::ranges::none_of(_weaponDisplays, [&](const auto& other) {
            return (other->PlacementModule().RestingPosition() - place).Length() < _targetDeltaDistance / 2;
        });
        if (isFree && (!nearest || (place - point).Length() < (*nearest - point).Length())) nearest = place;
    }
    return nearest;
}

Vec2 GearDeadzone::PushedAway(Vec2 place) const {
    const Rect area = Owner()->GetComponent<Collider>()->WorldOutline().Bounds();
    for (int pass = 0; pass < 50; ++pass) {
        for (const auto& other : _weaponDisplays) {
            const Vec2 way = place - other->PlacementModule().RestingPosition();
            if (way.Length() >= _targetDeltaDistance) continue;
            place += way.Length() > 0 ? way : Vec2{0.1f, 0};  // keeps gears from hiding each other
            place = {Clamp(place.X, area.X, area.X + area.Width),
                     Clamp(place.Y, area.Y, area.Y + area.Height)};
        }
    }
    return place;
}

Vec2 GearDeadzone::GetRandomPosition() {
    const auto index = static_cast<std::size_t>(_spawnIndex++) % _spawnTransforms.size();
    const Vec3 place = _spawnTransforms[index]->Position();
    return {place.X, place.Y};
}

}  // namespace ombrik
