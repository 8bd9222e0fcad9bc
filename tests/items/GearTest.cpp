/*
 * Checks gears, factions and troop tables against the game's content: a gear takes its numbers
 * from its definition and its saved record, a faction is favoured only when the mode supplies
 * modifiers for it, and the static troop formulas have to hit fixed rows.
 */
#include "items/gears/Gear.h"

#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/FactionService.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/views/FactionBonusUIElement.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using GearTest = GameTest;

TEST_F(GearTest, TakesItsNumbersFromTheTablesAndSharesItsRecord) {
    const auto definition = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman);
    const auto gear = definition->AsGear(3, 2);
    EXPECT_EQ(gear->Cost(), 4);
    EXPECT_EQ(gear->Level(), 3);
    EXPECT_EQ(gear->Data->Id, static_cast<int>(ItemNames::GearCaveman));
    // Built on the same record as the first gear. The two are not equal, yet a level written
    // through one is seen by the other, since neither keeps a copy.
    const Gear twin(definition, nullptr, gear->Data, GetDataProvider()->Gears());
    EXPECT_FALSE(*gear == twin);
    gear->Data->Level = 4;
    EXPECT_EQ(twin.Level(), 4);
}

TEST_F(GearTest, EachFactionIsFoundAndNoneIsFavouredWithoutAMode) {
    const auto factions = BaseGameContext::Get<FactionService>();
    for (const FactionName name : {FactionName::EVIL_CORP, FactionName::UNDEAD}) {
        const auto faction = factions->GetFactionSo(name);
        EXPECT_EQ(faction->ID, name);
        EXPECT_FALSE(factions->FactionBuffed(faction));
    }
    EXPECT_THROW(factions->GetFactionSo(FactionName::NOT_ASSIGNED), NotFoundError);

    factions->ModifiersOfMode = [](FactionName name) {
        // The vector is built by size: one default modifier for UNDEAD and none for other
        // factions. Its mere presence makes the mark appear.
        return std::vector<FactionStatModifierData>(name == FactionName::UNDEAD ? 1 : 0);
    };
    const auto mark = MakeObject(R"({"FactionBonusUIElement": {}})");
    // UNDEAD comes twice to show that Refresh can also switch the mark on again after it has
    // hidden its own object.
    for (const FactionName name : {FactionName::UNDEAD, FactionName::EVIL_CORP, FactionName::UNDEAD}) {
        mark->GetComponent<FactionBonusUIElement>()->Refresh(factions->GetFactionSo(name));
        EXPECT_EQ(mark->IsActive(), name == FactionName::UNDEAD);
    }
}

TEST_F(GearTest, TroopTablesHaveTheirKnownRows) {
    // The rows reach from level -1 to 5000, so both ends must give usable values. Health is no
    // fixed multiple of damage: 5 goes with 20, but 15 with 45.
    const struct {
        int Level;
        double Cost;
        int Damage, Health;
    } rows[] = {{-1, 5, 5, 20},
                {1, 8, 8, 30},
                {3, 15, 15, 45},
                {9, 60, 50, 150},
                {99, 716710, 4505, 13515},
                {5000, 2.0217e46, 1689035, 5067105}};
    for (const auto& [level, cost, damage, health] : rows) {
        EXPECT_EQ(ScriptableTroop::GetStaticCostForLevel(level), cost);
        EXPECT_EQ(ScriptableTroop::GetStaticDamageForLevel(level), damage);
        EXPECT_EQ(ScriptableTroop::GetStaticHealthForLevel(level), health);
    }
    EXPECT_EQ(ScriptableTroop::BeautifyValue(7), 8);
    EXPECT_EQ(ScriptableTroop::BeautifyValue(17.5), 20);
}

}  // namespace
}  // namespace ombrik
