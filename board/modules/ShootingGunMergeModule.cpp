/*
 * Gathers the guns found on a tier's cloned icons and forgets them when the tier's visuals are
 * cleared.
 */
#include "board/modules/ShootingGunMergeModule.h"

#include "board/production/ShootingGunGear.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

void ShootingGunMergeModule::OnMergeTierVisualsClearing() {
    SpawnerMergeModule::OnMergeTierVisualsClearing();
    _mergedIconReferences.clear();
}

void ShootingGunMergeModule::OnMergeTierIconCloneCreated(const Ref<SpriteRenderer>& iconClone) {
    SpawnerMergeModule::OnMergeTierIconCloneCreated(iconClone);
    // An icon without one is skipped, so the list can be shorter than the number of icons.
    if (const auto gun = iconClone->Owner()->GetComponent<GunDisplayIconReference>())
        _mergedIconReferences.push_back(gun);
}

}  // namespace ombrik
