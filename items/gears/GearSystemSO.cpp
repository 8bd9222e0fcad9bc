/*
 * Picks core gears and dummy drops for callers, and stops the loading of the asset with a
 * JsonError if the upgrade tables report a problem.
 */
#include "items/gears/GearSystemSO.h"

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearSystemSO, EquipableAmount, EmptyStar, Star, CoreGear, CoreGearOnlyProduction, RvCoreGear,
         CollectAllNormalProductionGear, CollectAllMultiplierProductionGear, CollectAllCoreGear, Infos,
         DummiesExpByRarity, GxpByRarity)

void GearSystemSO::OnLoaded() {
    if (const std::string problem = Infos.Problem(); !problem.empty()) throw JsonError("infos." + problem);
}

const std::vector<Ref<ScriptableGear>>& GearSystemSO::CoreGears() const {
    return GetRemoteConfiguration<ABTestingInGameShopRevamp>()->RestrictCoreGearsToProduction
               ? CoreGearOnlyProduction
               : CoreGear;
}

// Steps from the id of the common dummy, so the five ids must follow one another in ItemNames.
// Order 3 gives the common id plus 3, while -1 or 7 falls back to the common one.
Ref<RewardSO> GearSystemSO::GetDummyDropByRarity(int order) {
    const int step = order >= 1 && order <= 4 ? order : 0;
    const auto id = static_cast<ItemNames>(static_cast<int>(ItemNames::GearRandomDummyCommon) + step);
    return GetItemService()->Get<RewardSO>(id);
}

}  // namespace ombrik
