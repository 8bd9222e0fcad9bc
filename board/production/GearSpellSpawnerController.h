#pragma once

#include "board/production/GearSpawnerController.h"

namespace ombrik {

// A gear that releases spells.
class GearSpellSpawnerController : public GearSpawnerController {
    DESCRIBED_CLASS(GearSpellSpawnerController, GearSpawnerController)

public:
    static constexpr float SpellSpawnOffsetRadius = 1;
    static constexpr float SpellSpawnStaggerDelay = 0.2f;  // seconds between the spells of one release

    ombrik::GearType GearType() const override { return GearType::Spell; }
    bool IsTargetedSpell() const override;

    void OnFirstFrame() override;

protected:
    void DoSpawnAction() override;
    void ObjectSpawned(const Ref<SceneObject>& object) override;

private:
    Routine ReleaseStaggered(int count);
    void Purchased(GearController& gear);

    int _currentSpawnIndex = 0;  // counts the spells of the present release
    int _currentSpawnTotal = 1;
    Connection _purchased;
};

}  // namespace ombrik
