/*
 * Checks that abilities put into the slots of an owned gear act on the gears made from it. The
 * first test equips an ability, instantiates the gear with and without its owned record and
 * compares the two, then does the same with an ability that helps neighbors. The second listens to
 * a gear during a fight and compares the objects it releases with the troops that are announced,
 * since abilities depend on that announcement.
 */
#include "board/modules/GearPerkModule.h"

#include "actions/perks/gear/GearPerkService.h"
#include "battlefield/units/TroopController.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearStatModule.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/names/ItemNames.h"
#include "common/names/StatNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/config/RunSettings.h"
#include "items/gears/GearService.h"
#include "tests/Board.h"

namespace ombrik {

using GearPerkModuleTest = BoardTest;

TEST_F(GearPerkModuleTest, RunsTheAbilitiesInTheSlotsOfAGear) {
    // Perks are switched on before anything is equipped or instantiated.
    GetRemoteConfiguration<GearPerkConfig>()->Enable = true;
    const auto caveman = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman);
    const auto owned = caveman->AsGear(1, 1);
    GetGearService()->Add(owned);
    // An ability that gives its gear luck.
    GetItemService()->Reward().Claim(ItemNames::AbilityGoodFortune, 1, TransactionLocation::Packs);
    GetGearPerkService()->EquipPerkOnGear(owned, 0, ItemNames::AbilityGoodFortune);
    // Both come from the same definition. Only the one made from the owned record brings the
    // ability along, so the difference in luck is due to the slot.
    const auto lucky = caveman->InstantiateGear(owned, nullptr), plain = caveman->InstantiateGear(nullptr);
    Wait(0.1);
    EXPECT_EQ(lucky->Luck(), 5);
    EXPECT_EQ(plain->Luck(), 0);

    // One that helps those above and below it.
    GetItemService()->Reward().Claim(ItemNames::AbilityProductionRequirementTopBottom, 1,
                                     TransactionLocation::Packs);
    // This takes slot 0 again, in place of the luck. The helper below is instantiated afterwards
    // and so carries the new ability.
    GetGearPerkService()->EquipPerkOnGear(owned, 0, ItemNames::AbilityProductionRequirementTopBottom);
    Place("Viking\n.");
    // Waits before it reads, so that a neighbor that has just come or gone is already counted.
    const auto required = [] {
        Wait(0.1);
        return GearAt(0, 0)->StatsModule().GetStatValue(StatNames::PRODUCTION_REQUIREMENT);
    };
    const double alone = required();
    const auto helper = caveman->InstantiateGear(owned, nullptr);
    // The place directly below the Viking, within reach of an ability for those above and below.
    helper->SetCurrentGearHolder(Board().AllPegs[{0, 1}]);
    EXPECT_LT(required(), alone);
    helper->PurchaseModule().SellThis();
    EXPECT_EQ(required(), alone) << "its helper is sold";
}

// Abilities follow the units that a gear releases. This one doesn't throw its own.
TEST_F(GearPerkModuleTest, HearsOfEachTowerOfSkulls) {
    Place("Spinner TowerOfSkulls ProductionSeven");
    const auto gear = GearAt(1, 0).As<GearTroopSpawnerController>();
    int released = 0, heard = 0;
    gear->OnObjectSpawned.Add(&Board(), [&](GearSpawnerController&, const Ref<SceneObject>&) { ++released; });
    // Adds 1 only for an ally, so a tower announced for the wrong side would make the two counts
    // differ.
    gear->CharacterSpawned.Add(&Board(), [&](TroopController& tower) { heard += tower.IsAlly(); });
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(15);
    // Needed because with nothing released the two counts would agree at 0.
    EXPECT_GT(released, 0);
    EXPECT_EQ(heard, released);
}

}  // namespace ombrik
