/*
 * Releases spells, one or several for each time the gear is full, and hands each its power, size
 * and caster. DoSpawnAction lets the base class release a single spell at once, while a merged
 * gear with more output runs ReleaseStaggered. That routine notes the number of the spell in two
 * fields, from which ObjectSpawned fills the spell's data. Apart from this, the first purchase of
 * the gear is counted in the save.
 */
#include "board/production/GearSpellSpawnerController.h"

#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/stage/IRun.h"
#include "battlefield/stage/IsInCombat.h"
#include "board/modules/GearMergeModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "items/definitions/ScriptableGear.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearSpellSpawnerController)

bool GearSpellSpawnerController::IsTargetedSpell() const {
    return Parts()->SpawnObject && Parts()->SpawnObject->GetComponentInChildren<ITargetedSpell>(true);
}

void GearSpellSpawnerController::OnFirstFrame() {
    GearSpawnerController::OnFirstFrame();
    _purchased = PurchaseModule().OnPurchased.Add(this, &GearSpellSpawnerController::Purchased);
}

// Disconnects first, so one gear adds at most 1 to its counter however often the announcement is
// raised.
void GearSpellSpawnerController::Purchased(GearController&) {
    _purchased.Disconnect();
    const auto save = GetData<ombrik::GearData>();
    save->IncrementGearInt(ScriptableGear->ID + "_Purchased", 1);
    save->Save();
}

void GearSpellSpawnerController::DoSpawnAction() {
    const int count = MergeModule().OutputCount();
    if (count < 2)
        GearSpawnerController::DoSpawnAction();
    else
        StartRoutine(ReleaseStaggered(count));
}

Routine GearSpellSpawnerController::ReleaseStaggered(int count) {
    for (int i = 0; i < count; ++i) {
        // The permission is asked again before each spell, since it may change during the pauses.
        // If combat has ended by then, the remaining spells are dropped.
        co_await wait::Until([this] { return CanReleaseSpawn(); });
        if (!IsInCombat()) co_return;
        // Set only around the call and reset right after it. No wait lies in between, so
        // overlapping releases cannot mix their numbers, and a single spell reads 0 of 1.
        _currentSpawnIndex = i;
        _currentSpawnTotal = count;
        GearSpawnerController::DoSpawnAction();
        _currentSpawnIndex = 0;
        _currentSpawnTotal = 1;
        // Three spells leave at 0, 0.2 and 0.4 seconds at the earliest; nothing is waited for
        // after the last.
        if (i + 1 < count) co_await wait::Seconds(SpellSpawnStaggerDelay);
    }
}

void GearSpellSpawnerController::ObjectSpawned(const Ref<SceneObject>& object) {
    if (const auto run = IRun::Current()) run->RegisterSpellSpawned();
    // Only gears with merge tier data scatter their spells, by up to SpellSpawnOffsetRadius.
    if (MergeModule().CurrentMergeTierData()) {
        const Vec2 offset = Random::Shared().InUnitCircle() * SpellSpawnOffsetRadius;
        object->SetPosition(object->Position() + offset);
    }
    PrepareSpell(object, {.Power = Power() * MergeModule().PowerMultiplier(),
                          .Size = MergeModule().SizeMultiplier(),
                          .Caster = Caster(),
                          .Sender = Owner(),
                          .Index = _currentSpawnIndex,
                          .Total = _currentSpawnTotal});
}

}  // namespace ombrik
