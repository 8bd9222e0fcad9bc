#include "board/modules/GearPerkModule.h"

#include "actions/perks/gear/GearPerkService.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "tests/Board.h"

namespace ombrik {

using GearPerkModuleTest = BoardTest;

TEST_F(GearPerkModuleTest, RunsTheAbilitiesInTheSlotsOfAGear) {
    GetRemoteConfiguration<GearPerkConfig>()->Enable = true;
    const auto caveman = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman);
    const auto owned = caveman->AsGear(1, 1);
    GetGearService()->Add(owned);
    // An ability that gives its gear luck.
    GetItemService()->Reward().Claim(ItemNames::AbilityGoodFortune, 1, TransactionLocation::Packs);
    GetGearPerkService()->EquipPerkOnGear(owned, 0, ItemNames::AbilityGoodFortune);
    const auto lucky = caveman->InstantiateGear(owned, nullptr), plain = caveman->InstantiateGear(nullptr);
    Wait(0.1);
    EXPECT_EQ(lucky->Luck(), 5);
    EXPECT_EQ(plain->Luck(), 0);
}

}  // namespace ombrik
