/*
 * Loads the shipped items, troops, reward tables, shop offers and chests, and checks that they
 * agree with one another: ids with definitions, gears with pictures, names, board controllers and
 * troops, tables with what can be claimed. CollectedGears narrows the gears to those that answer
 * IsCollected, and several tests walk that list. Failures inside the loops name the id or asset
 * concerned, so one run can list many of them. The chest test compares averages of random draws,
 * within a tolerance.
 */
#include <set>

#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNamesHelper.h"
#include "items/ItemService.h"
#include "items/balancing/ABFtuxGearTweaks.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/Chest.h"
#include "items/rewards/RewardSystem.h"
#include "lobby/profile/PlayerProfileConfigSO.h"
#include "platform/content/Assets.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

// Reads everything that can be owned, as it is shipped.
class CatalogueTest : public GameTest {
protected:
    // Filters a vector of its own, so the list that the item service keeps isn't shortened.
    static std::vector<Ref<ScriptableGear>> CollectedGears() {
        auto gears = GetItemService()->GetAll<ScriptableGear>();
        std::erase_if(gears, [](const auto& gear) { return !gear->IsCollected(); });
        return gears;
    }
};

TEST_F(CatalogueTest, EveryIdHasADefinitionWithAPictureAndANameInEachLanguage) {
    const auto items = GetItemService();
    for (const auto& [name, value] : EnumerationOf(ItemNames{}).Members()) {
        const auto id = static_cast<ItemNames>(value);
        // The bounds go by the order of the enumeration's values: an id placed between BlueCoins
        // and BattlePassXP needs a definition, or a place among the exceptions of the next line.
        const bool isOwned = id >= ItemNames::BlueCoins && id <= ItemNames::BattlePassXP;
        const bool isUnused = id == ItemNames::MiniGear || id == ItemNames::GoldCoins;
        if (isOwned && !isUnused) EXPECT_TRUE(items->TryGet(id)) << name;
    }
    for (const ItemNames id : ItemNamesHelper::GetGearList()) EXPECT_TRUE(items->TryGet(id)) << NameOf(id);

    for (const auto& item : items->GetAll<ItemSO>()) EXPECT_TRUE(item->Icon) << item->Path();
    for (const std::string& language : Localization::LanguageCodes()) {
        // Has to come before the loops that ask for names, since they read whichever language is
        // in force.
        Localization::ForceLanguage(language);
        for (const auto& item : items->GetAll<ItemSO>()) EXPECT_NE(item->Name(), "") << item->Path();
        for (const auto& troop : Assets::LoadAll<ScriptableTroop>("battle/troops"))
            EXPECT_FALSE(troop->GetLocalizedName().starts_with("l_")) << troop->Path();
        for (const auto& gear : CollectedGears()) {
            EXPECT_NE(gear->Lore(), "test") << gear->Path();
            for (const SkillDescription& skill : gear->SkillDescriptions) {
                // A text that equals its key counts as missing, just as a troop's name that still
                // begins with l_ does above.
                EXPECT_NE(skill.Name(), skill.NameKey) << gear->Path();
                EXPECT_NE(skill.Description(), skill.DescriptionKey) << gear->Path();
            }
        }
    }
    // Comes last, so that errors logged while the definitions and texts were read count too.
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(CatalogueTest, SixtyGearsCanBeCollectedAndToldApart) {
    // Holds pairs of faction and rarity order. Several gears of one faction and rarity add a
    // single entry, so its size is the number of combinations that exist.
    std::set<std::pair<const FactionSO*, int>> kinds;
    // Compares sprites by address: two gears fail when they share one Sprite object.
    std::set<const Sprite*> icons;
    std::set<std::string> names;
    std::set<const ItemSO*> summoned;
    for (const auto& table : Assets::LoadAll<RewardSO>("Features/Summon")) {
        for (const auto& drop : table->GetPossibleRewards()) summoned.insert(drop->Item.Get());
    }
    std::set<ItemNames> pictured;
    for (const auto& avatar : Assets::LoadAll<PlayerProfileItemSO>("profile/Avatars"))
        pictured.insert(avatar->LinkedGear);
    for (const auto& gear : CollectedGears()) {
        EXPECT_TRUE(summoned.contains(gear.Get())) << gear->Path() << " is in no table of Features/Summon";
        EXPECT_TRUE(pictured.contains(gear->Id)) << gear->Path() << " has no line in profile/Avatars.json";
        kinds.insert({gear->Faction.Get(), gear->Rarity->Order});
        // insert returns false in second when the value was there already, which names the later
        // gear of a pair that looks alike.
        EXPECT_TRUE(icons.insert(gear->Icon.Get()).second) << gear->Path();
        EXPECT_TRUE(names.insert(gear->Name()).second) << gear->Path();
        // ASSERT ends the whole test here, because the next check goes through GearPrefab.
        ASSERT_TRUE(gear->HasGearController()) << gear->Path() << " has no line in board/Gears.json";
        // Copied lines that still name the gear they come from.
        EXPECT_EQ(gear->GearPrefab()->gearName, gear->Id) << gear->Path() << ", on the board";
        // Gear and troop have to point at each other, and the troop's controller has to carry the
        // same id. Gears without a character skip this.
        if (const auto troop = gear->AssociatedCharacter()) {
            EXPECT_EQ(troop->ScriptableGear, gear) << troop->Path();
            EXPECT_EQ(troop->troopController->ItemID(), gear->Id) << troop->Path();
        }
    }
    EXPECT_GE(icons.size(), 60u);
    EXPECT_EQ(kinds.size(), 25u) << "each faction has gears of each rarity";
}

TEST_F(CatalogueTest, AVariantChangesTwoGearsAndGivesThemBack) {
    const auto shark = GetItemService()->Get<ScriptableGear>(ItemNames::GearSharkbite);
    const auto fire = GetItemService()->Get<ScriptableGear>(ItemNames::GearFire);
    const auto tweaks = Assets::Load<ABFtuxGearTweaks>("balancing/FtuxGearTweaks");
    EXPECT_EQ(shark->Rarity->Order, 3);
    // Both Refs were taken before this call and still show its changes, so the tweaks alter the
    // shared definitions themselves. Restore has to follow; the checks in between are EXPECTs,
    // which let the test reach it even after a failure.
    tweaks->Apply();
    EXPECT_EQ(shark->Rarity->Order, 2);
    EXPECT_EQ(fire->SpawningTierRegular, SpawningTier::Starter);
    tweaks->Restore();
    EXPECT_EQ(shark->Rarity->Order, 3);
    EXPECT_EQ(fire->SpawningTierRegular, SpawningTier::Tier1);
}

// The first shop of a run sells the two cheapest gears of the deck, and draws only among equals.
TEST_F(CatalogueTest, TroopsCostAlikeAndLessThanSpellsSoThatRunsBeginWithDifferentOnes) {
    const auto& data = GetDataProvider()->Gears();
    // The cost of GearCaveman is the one that troops have to match exactly; gears of another type
    // have to cost more.
    const int usual = data.Get<GearComponent>(ItemNames::GearCaveman).Cost;
    for (const auto& gear : CollectedGears()) {
        const int cost = data.Get<GearComponent>(gear->Id).Cost;
        if (gear->ThisGearType() == GearType::Troop)
            EXPECT_EQ(cost, usual) << gear->Path();
        else
            EXPECT_GT(cost, usual) << gear->Path();
    }
}

TEST_F(CatalogueTest, GearsAndUnitsCanFightOnBothSides) {
    const auto data = GetDataProvider();
    const auto troops = Assets::LoadAll<ScriptableTroop>("battle/troops");
    EXPECT_GE(troops.size(), 57u);
    // Indexed by the number of the category, so the order matters: 0 is Melee and 3 is Support.
    // Categories from 4 on aren't compared.
    const std::string classes[] = {"items/Classes/Melee", "items/Classes/Ranged", "items/Classes/Tank",
                                   "items/Classes/Support"};  // of each TroopCategory
    // The elements of a braced list need one common type for the loop to deduce it, hence the
    // cast.
    for (const EntityDataProvider* side :
         {static_cast<const EntityDataProvider*>(&data->Gears()), &data->Enemies()}) {
        for (const auto& gear : CollectedGears()) {
            EXPECT_GT(side->Get<GearComponent>(gear->Id).Cost, 0) << gear->Path();
            const auto* spawner = side->TryGet<SpawnerComponent>(gear->Id);
            const bool helpsAllies = spawner && spawner->OnlySpawnWhenAlliesExist;
            // Compares two bools: a gear without a spawner has to deal more than 0 damage, and one
            // that spawns only beside allies must not.
            EXPECT_EQ(side->GetDamage(gear->Id, 1000) > 0, !helpsAllies)
                << gear->Path() << " has to hurt enemies, unless its role is Ally";
        }
        for (const auto& troop : troops) {
            EXPECT_GT(side->GetHealth(troop->ScriptableGear->Id, 1000), 0) << troop->Path();
            // ASSERT, because the class is dereferenced below.
            ASSERT_TRUE(troop->EffectiveClass()) << troop->Path();
            const auto category = static_cast<std::size_t>(troop->GetEnemyCategory());
            if (category < std::size(classes))
                EXPECT_EQ(troop->EffectiveClass()->Path(), classes[category])
                    << troop->Path() << " fights as another class than players are shown";
            if (troop->GetEnemyCategory() == TroopCategory::Boss)  // the lobby announces him with it
                EXPECT_TRUE(troop->HeadSprite) << troop->Path();
        }
    }
}

TEST_F(CatalogueTest, TablesHoldOnlyWhatCanBeClaimed) {
    for (const auto& table : GetItemService()->GetAll<RewardSO>()) {
        EXPECT_FALSE(table->Drops.empty()) << table->Path();
        EXPECT_NO_THROW(GetItemService()->Reward().CheckClaim(table)) << table->Path();
    }
}

TEST_F(CatalogueTest, TheShopSellsWhatTheStoreKnowsAndSomebodyGrants) {
    const auto offers = Assets::LoadAll<TransactionSO>("shop");
    // A lower bound, so that the loop can't pass by having nothing to check.
    EXPECT_GE(offers.size(), 12u);
    for (const auto& offer : offers) {
        if (offer->Path().starts_with("shop/DailyDeals/")) continue;  // their rewards change every day
        EXPECT_TRUE(offer->CanBeGranted()) << offer->Path();
        EXPECT_TRUE(offer->ShopIcon()) << offer->Path();
        EXPECT_NE(offer->Transaction->GetPriceText({}, {}), "")
            << offer->Path() << " costs a product that assets/sdk/LocalSdk.json doesn't have";
    }
}

TEST_F(CatalogueTest, ChestsGiveTheSharesThatTheirTableShows) {
    constexpr int openings = 100'000;
    const auto table = CSVChestProvider::Load();
    for (const auto& settings : GetItemService()->GetAll<ChestSO>()) {
        const ChestDrop& rows = table.at(settings->Id);
        const Chest chest(settings, rows.ToDrops(20));
        EXPECT_NO_THROW(GetItemService()->Reward().CheckClaim(chest.Content())) << settings->Path();
        std::map<const ItemSO*, double> expected, counts;  // several rows may give the same item
        // Pairs rows with drops by index, so ToDrops has to keep the order of the rows and a drop
        // for each at this level.
        for (std::size_t i = 0; i < rows.Rewards.size(); ++i) {
            const double chance = rows.Rewards[i].DropRate;
            // A negative rate counts as 1, one drop per opening. Rows of the same item add up: 0.2
            // and 0.3 are compared as 0.5.
            expected[chest.Content()->Drops[i]->Item.Get()] += chance < 0 ? 1 : chance;
        }
        for (int i = 0; i < openings; ++i) {
            // Adds the same share for each drop, whatever its amount, so counts ends as the
            // average number of drops per opening: 25,000 drops make 0.25.
            for (const auto& drop : chest.Content()->Roll(1)) counts[drop->Item.Get()] += 1.0 / openings;
        }
        // An item that never dropped reads as 0 from counts. With 100,000 independent openings,
        // the standard error of a single chance is at most about 0.0016, so 0.01 leaves room for
        // luck.
        for (const auto& [item, share] : expected)
            EXPECT_NEAR(counts[item], share, 0.01) << settings->Path() << ": " << item->Path();
    }
}

}  // namespace
}  // namespace ombrik
