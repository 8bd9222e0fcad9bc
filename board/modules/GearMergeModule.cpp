#include "board/modules/GearMergeModule.h"

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/data/Numbers.h"

namespace ombrik {

int GearMergeModule::GetMaxMergeTier() const {
    return static_cast<int>(Gear.ScriptableGear->MergeTiers.size()) + 1;
}

void GearMergeModule::InitializeMergeTier(int tier) {
    _mergeTier = Clamp(tier, 1, GetMaxMergeTier());
    GearGridController::BoardHasChanged();
}

}  // namespace ombrik
