#pragma once

#include <optional>
#include <vector>

#include "board/gear/IGearHolder.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

// An area beside the board where the player puts gears aside: as many as there is room for. It is as large as its collider.
class GearDeadzone : public Component, public IGearHolder {
    DESCRIBED_CLASS(GearDeadzone, Component)

public:
    Ref<SceneObject> HolderObject() const override { return Owner(); }
    float DefaultRotation() const override { return 0; }
    float ScaleMultiplier() const override { return _scaleMultiplier; }
    bool CanBeUsedInSwaps() const override { return true; }
    void RemoveGear(GearController& gear) override;
    void AddGear(GearController& gear) override;  // near to where it was dropped

    // While it is locked, no gears can be put here.
    bool Locked() const { return !_allLockers.empty(); }
    void AddLock(const Ref<Object>& owner);
    void RemoveLock(const Ref<Object>& owner);

    const std::vector<Ref<GearController>>& Gears() const { return _weaponDisplays; }
    Vec2 GetRandomPosition();  // the next one of its places for new gears

private:
    std::optional<Vec2> FindFreePlace(Vec2 point) const;
    Vec2 RoomiestPlace() const;

    float _scaleMultiplier = 1;
    float _targetDeltaDistance = 50;
    std::vector<Ref<SceneObject>> _spawnTransforms;
    Ref<SceneObject> _label;  // seen while nothing lies here
    int _spawnIndex = 0;
    std::vector<Ref<Object>> _allLockers;
    std::vector<Ref<GearController>> _weaponDisplays;
};

}  // namespace ombrik
