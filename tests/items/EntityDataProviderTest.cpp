/*
 * Checks how balancing texts become battle numbers: a role gives default components, an item's
 * entry lays its own over them, and damage and health follow from power and shares. The second
 * case loads one text over another in the same provider and reads the captured log for what was
 * refused.
 */
#include "items/balancing/EntityDataProvider.h"

#include <gmock/gmock.h>

#include "common/names/ItemNames.h"
#include "platform/core/Error.h"
#include "platform/core/Log.h"

namespace ombrik {
namespace {

using testing::HasSubstr;

constexpr auto Table =
    R"({"Roles": {"Fighter": [{"$type": "CombatComponent", "BudgetScore": 50, "DamageShare": 3, "CombatScore": 4},
                                                 {"$type": "TroopComponent", "HealthShare": 2}]},
    "Datas": [{"Id": "GearViking", "Role": "Fighter", "Components": [{"$type": "TroopComponent", "Width": 0.5}]},
              {"Id": "GearFire", "Components": [{"$type": "CombatComponent", "BudgetScore": 10, "DamageShare": 1, "CombatScore": 1,
                                                 "IdealTargets": "MELEE, TANK"}]},
              {"Id": "GearFire", "Components": [{"$type": "GearComponent", "Cost": 5}]}]})";

TEST(EntityDataProviderTest, TurnsPowerIntoTheNumbersOfABattle) {
    EntityDataProvider provider;
    provider.Load(Table);
    // The expected numbers fit 10 * power / BudgetScore * share, with damage also divided by
    // CombatScore: 10 * 500 / 50 * 3 / 4 = 75 damage and 10 * 500 / 50 * 2 = 200 health.
    EXPECT_EQ(provider.GetDamage(ItemNames::GearViking, 500), 75);
    EXPECT_EQ(provider.GetHealth(ItemNames::GearViking, 500), 200);
    EXPECT_EQ(provider.GetHealing(ItemNames::GearViking, 500), 0);
    EXPECT_EQ(provider.GetDamage(ItemNames::GearFire, 2.5), 2);  // halves are rounded to the even number
    EXPECT_EQ(provider.GetDamage(ItemNames::GearFire, 3.5), 4);
    EXPECT_EQ(static_cast<int>(provider.GetIdealTargets(ItemNames::GearFire)), 3);
    // Width comes from the item, while the HealthShare of 2 used above comes from the role, so
    // within one text the two are merged field by field.
    EXPECT_FLOAT_EQ(provider.Get<TroopComponent>(ItemNames::GearViking).Width, 0.5f);
    // The second GearFire entry of the same text does not count, so its GearComponent is absent.
    EXPECT_FALSE(provider.TryGet<GearComponent>(ItemNames::GearFire));
    EXPECT_THROW(provider.GetDamage(ItemNames::GearRex, 1), NotFoundError);
}

TEST(EntityDataProviderTest, ALaterTextReplacesWholeComponentsAndWhatItGetsWrongIsLeftOut) {
    const LogCapture log;
    EntityDataProvider provider;
    provider.Load(Table);
    provider.Load(R"({"Datas": [
        {"Id": "GearViking", "Components": [{"$type": "CombatComponent", "BudgetScore": 1, "DamageShare": 1, "CombatScore": 1},
                                            {"$type": "Launcher"}, {"$type": "CombatComponent", "BudgetScore": 0},
                                            {"$type": "GearComponent", "Cost": "five"}]},
        {"Id": "GearVking"}, {"Id": 2000000000}, {"Id": "GearRex", "Components": [{"$type": "GearComponent", "Cost": 8}]}]})",
                  "GearBalancingConfig");
    EXPECT_EQ(provider.GetDamage(ItemNames::GearViking, 7), 70);
    // Only the CombatComponent was replaced. The TroopComponent of the first text still gives its
    // HealthShare: 10 * 7 / 1 * 2 = 140.
    EXPECT_EQ(provider.GetHealth(ItemNames::GearViking, 7), 140);
    EXPECT_EQ(provider.Get<GearComponent>(ItemNames::GearRex).Cost, 8);
    // ElementsAre fixes number and order: one warning for each fault, and reading goes on after a
    // bad entry, as GearRex shows.
    EXPECT_THAT(log.Messages(LogLevel::Warning),
                testing::ElementsAre(HasSubstr("GearBalancingConfig: GearViking.Components[1]"),
                                     HasSubstr("BudgetScore has to be above 0"), HasSubstr("Cost"),
                                     HasSubstr("GearVking"), HasSubstr("no item 2000000000")));
    provider.Load("{nonsense");
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1u);
}

}  // namespace
}  // namespace ombrik
