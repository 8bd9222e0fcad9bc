#include "battlefield/units/Puppet.h"

#include "battlefield/units/TroopController.h"
#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Random.h"
#include "platform/draw/Renderer.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The unit is never initialised, so it joins no side. Components that would make it act are removed.
Ref<SceneObject> MakePuppet(const ScriptableTroop& troop) {
    const auto puppet = troop.InstantiateTroop()->Owner();
    for (const auto& component : puppet->GetComponentsInChildren<Component>(true)) {
        const bool isSeen =
            component.As<Animator>() || component.As<Renderer>() || component.As<SortingGroup>();
        if (!isSeen) DestroyNow(component);
    }
    if (const auto animator = puppet->GetComponent<Animator>()) {
        if (troop.ScriptableGear && troop.ScriptableGear->Id == ItemNames::GearTowerOfSkulls)
            animator->SetEnabled(false);  // an enabled animator would start to build it
        else
            animator->Advance(Random::Looks().Float(0, 2));
    }
    return puppet;
}

}  // namespace ombrik
