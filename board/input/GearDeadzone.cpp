/*
 * Keeps the gears that lie beside the board and picks a place for each. AddGear asks FindFreePlace
 * for the nearest uncovered spawn place, falls back on RoomiestPlace, and then enters the gear in
 * _weaponDisplays, whose resting positions both searches measure against. A gear has to leave
 * through RemoveGear, or its place stays taken. Locks are kept apart from this, as a list of their
 * owners.
 */
#include "board/input/GearDeadzone.h"

#include <algorithm>
#include <limits>

#include "board/gear/GearController.h"
#include "board/input/GearPlacementModule.h"
#include "platform/data/Describe.h"
#include "platform/physics/Collider.h"
#include "platform/scene/SetShown.h"

namespace ombrik {

DESCRIBE(GearDeadzone, _scaleMultiplier, _targetDeltaDistance, _spawnTransforms, (_label, Optional))

void GearDeadzone::AddLock(const Ref<Object>& owner) {
    // An owner is entered once however often he locks, so a single RemoveLock frees his lock.
    if (std::ranges::find(_allLockers, owner) == _allLockers.end()) _allLockers.push_back(owner);
}
void GearDeadzone::RemoveLock(const Ref<Object>& owner) { std::erase(_allLockers, owner); }

void GearDeadzone::RemoveGear(GearController& gear) {
    gear.PlacementModule().SetTrackingTransform(nullptr);
    std::erase(_weaponDisplays, &gear);
    SetShown(_label, _weaponDisplays.empty());
}

void GearDeadzone::AddGear(GearController& gear) {
    GearPlacementModule& placement = gear.PlacementModule();
    const Vec2 point = placement.TargetPosition();
    placement.SetRestingPosition(FindFreePlace(point).value_or(RoomiestPlace()));
    placement.SetTrackingTransform(Owner());  // the table moves on from fight to fight
    _weaponDisplays.emplace_back(&gear);
    SetShown(_label, false);
}

// The nearest place that isn't covered by another gear.
std::optional<Vec2> GearDeadzone::FindFreePlace(Vec2 point) const {
    std::optional<Vec2> nearest;
    for (const auto& spawn : _spawnTransforms) {
        const Vec2 place = Vec2::Of(spawn->Position());
        const bool isFree = std::ranges::none_of(_weaponDisplays, [&](const auto& other) {
            // With the default distance of 50, a gear 24 away covers the place, while one exactly
            // 25 away leaves it free.
            return (other->PlacementModule().RestingPosition() - place).Length() < _targetDeltaDistance / 2;
        });
        if (isFree && (!nearest || (place - point).Length() < (*nearest - point).Length())) nearest = place;
    }
    return nearest;
}

// Where it covers the others least, without leaving the area.
Vec2 GearDeadzone::RoomiestPlace() const {
    const Rect area = Owner()->GetComponent<Collider>()->WorldOutline().Bounds();
    const float margin = 0.45f * _targetDeltaDistance;  // half of a gear
    // An area 100 wide with a margin of 22.5 gives a reach of 27.5 to each side. If it is narrower
    // than two margins the reach is 0, and the places stay on its centre line.
    const Vec2 reach{std::max(area.Width / 2 - margin, 0.0f), std::max(area.Height / 2 - margin, 0.0f)};
    Vec2 best = area.Center();
    float most = -1;
    constexpr int steps = 4;
    for (int x = 0; x <= steps; ++x) {
        for (int y = 0; y <= steps; ++y) {
            const Vec2 place = area.Center() + Vec2{reach.X * (2.0f * static_cast<float>(x) / steps - 1),
                                                    reach.Y * (2.0f * static_cast<float>(y) / steps - 1)};
            float room = std::numeric_limits<float>::max();
            for (const auto& other : _weaponDisplays)
                room = std::min(room, (place - other->PlacementModule().RestingPosition()).Length());
            // On a tie the earlier place stays. The start at -1 lets even a room of 0 count.
            if (room <= most) continue;
            most = room;
            best = place;
        }
    }
    return best;
}

Vec2 GearDeadzone::GetRandomPosition() {
    // Goes round the places in order: with three of them 0, 1, 2, then 0 again. The list must not
    // be empty, since its size is the divisor.
    const auto index = static_cast<std::size_t>(_spawnIndex++) % _spawnTransforms.size();
    const Vec3 place = _spawnTransforms[index]->Position();
    return {place.X, place.Y};
}

}  // namespace ombrik
