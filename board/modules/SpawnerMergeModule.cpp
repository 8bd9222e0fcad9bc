/*
 * Gathers a fill sprite from each cloned tier icon that has one and hands the growing list to the
 * spawner's display.
 */
#include "board/modules/SpawnerMergeModule.h"

#include "board/production/GearSpawnerController.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

SpawnerMergeModule::SpawnerMergeModule(GearSpawnerController& spawner)
    : GearMergeModule(spawner), _spawner(spawner) {}

void SpawnerMergeModule::OnMergeTierVisualsClearing() {
    _fills.clear();
    // The display gets an empty list too, or it would keep the old sprites.
    _spawner.DisplayModule().SetFillSpriteInstances({});
}

void SpawnerMergeModule::OnMergeTierIconCloneCreated(const Ref<SpriteRenderer>& iconClone) {
    GearMergeModule::OnMergeTierIconCloneCreated(iconClone);
    for (const auto& child : iconClone->Owner()->Children()) {
        const auto fill = child->GetComponent<SpriteRenderer>();
        if (!fill) continue;
        _fills.push_back(fill);
        _spawner.DisplayModule().SetFillSpriteInstances(_fills);
        // The first child with a sprite counts as the fill, so the order of children matters.
        break;
    }
}

}  // namespace ombrik
