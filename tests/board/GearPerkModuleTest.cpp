#include "board/modules/GearPerkModule.h"

#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "tests/Board.h"

namespace ombrik {

using GearPerkModuleTest = BoardTest;

TEST_F(GearPerkModuleTest, RunsTheAbilitiesInTheSlotsOfAGear) {
    GetRemoteConfiguration<GearPerkConfig>()->Enable = true;
    const auto caveman = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman);
    const auto owned = caveman->AsGear(1, 1);
    GetGearService()->Add(owned);
    const int index = GetGearService()->Inventory().Count() - 1;
    GetData<GearData>()->Perks = {
        {.Id = ItemNames::AbilityGoodFortune, .Level = 1, .Slot = 0, .GearIndex = index},
        {.Id = ItemNames::AbilityGoodFortune, .Level = 1, .Slot = -1, .GearIndex = index}};
    const auto lucky = caveman->InstantiateGear(owned, nullptr), plain = caveman->InstantiateGear(nullptr);
    Wait(0.1);
    EXPECT_EQ(lucky->Luck(), 20);
    EXPECT_EQ(plain->Luck(), 0);
}

}  // namespace ombrik
