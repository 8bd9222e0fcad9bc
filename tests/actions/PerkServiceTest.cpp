/*
 * Tests how perks are offered, taken, saved and applied to troops. The fixture's service draws
 * from a pool of perks, and taking one replaces its offer by the next level until there is none
 * left. Effects are measured on freshly created units or in a whole battle, and compared with the
 * tuning table from which the descriptions take their numbers as well. The last test covers the
 * loading of that table by itself, without the fixture.
 */
#include "actions/perks/PerkService.h"

#include <array>
#include <cmath>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/balancing/DataProvider.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/GearService.h"
#include "persistence/records/PerkData.h"
#include "platform/data/Format.h"
#include "tests/modes/Run.h"

namespace ombrik {
namespace {

using testing::Contains;
using testing::DoubleNear;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

class PerkServiceTest : public RunTest {
protected:
    using List = std::vector<std::pair<ItemNames, int>>;
    // Turns perks into pairs of id and level, so that lists from two services can be compared by
    // value although they hold different objects.
    static List Of(const PerkService::PerkList& perks) {
        List list;
        for (const auto& perk : perks) list.emplace_back(perk->Id(), perk->Level());
        return list;
    }
    // Takes the first perk on offer and lets one frame pass before the caller looks at the effect.
    // With an empty pool, at(0) throws.
    void Take() {
        perks.AddPerk(perks.GetPerksFromDropPool(1).at(0), true);
        Engine::Step(1.0 / 60);
    }
    // Creates a new allied unit for each call, so the value reflects the perks that are active at
    // that moment.
    static double DamageOf(const std::string& troop) {
        return Assets::Load<ScriptableTroop>("battle/troops/" + troop)
            ->InstantiateAndInitializeTroop(true, 1000, 1, 1, SuperHyperTier::None, {})
            ->StatsModule->GetStatValue(StatNames::DAMAGE);
    }

    // Needs a row for the perk and a value of this name in it; at() throws if the value is
    // missing.
    double Tuned(const char* name) const {
        return GetDataProvider()->Perks().TryGet(attack->Id)->Values.at(name).AsDouble();
    }

    const Ref<PerkSO> attack = GetItemService()->Get<PerkSO>(ItemNames::Perk_AttackUndead);
    // The name is also the key under which the service saves its perks, so a second service called
    // "Test" sees the same records.
    PerkService perks{"Test"};
};

TEST_F(PerkServiceTest, APerkIsOfferedLevelByLevel) {
    perks.InitializeAsync().Forget();
    perks.AddToPerkPool({{attack}});
    std::vector<int> levels;
    perks.onPerkAdded.Add([&](const auto& perk) { levels.push_back(perk->Level()); });
    // By the time of this event, the lower level must already be switched off, or both levels
    // would count at once.
    perks.onPerkUpgraded.Add([&](const auto& previous, const auto& perk) {
        EXPECT_FALSE(previous->IsActive());
        levels.push_back(perk->Level());
    });
    for (int level = 1; level <= 3; ++level) {
        EXPECT_THAT(Of(perks.DropPool()), ElementsAre(Pair(attack->Id, level)));
        // Asking for 3 gives 1, because the pool has no more, and asking alone takes nothing out
        // of it.
        EXPECT_EQ(perks.GetPerksFromDropPool(3).size(), 1u);
        Take();
    }
    EXPECT_THAT(levels, ElementsAre(1, 2, 3));
    EXPECT_THAT(Of(perks.DropPool()), IsEmpty()) << "there is no level after the last one";
    EXPECT_THAT(Of(perks.Perks()), ElementsAre(Pair(attack->Id, 3)));

    // Overwrites the saved pool before the second service loads it. That service must restore the
    // perk of level 3 without activating it, keep the offer of level 2, and drop the entry that is
    // a gear.
    GetData<PerkData>()->Instances["Test"].Pool = {{attack->Id, 2}, {ItemNames::GearCaveman, 1}};  // no perk
    PerkService later("Test");
    later.InitializeAsync().Forget();
    EXPECT_EQ(Of(later.Perks()), Of(perks.Perks()));
    EXPECT_FALSE(later.Perks()[0]->IsActive());
    EXPECT_THAT(Of(later.DropPool()), ElementsAre(Pair(attack->Id, 2)));
    // Both services have a perk with the same id and level, but removal goes by the object, so
    // this one must leave the list as it is.
    perks.RemovePerk(later.Perks()[0]);  // a perk of the other service
    EXPECT_EQ(perks.Perks().size(), 1u);
    perks.Clear();
    EXPECT_THAT(GetData<PerkData>()->Instances["Test"].Perks, IsEmpty());
}

TEST_F(PerkServiceTest, NoPerkStandsBesideItsLikeForFewerTroops) {
    const auto get = [](ItemNames id) { return GetItemService()->Get<PerkSO>(id); };
    perks.AddToPerkPool({{get(ItemNames::Perk_StunAll), get(ItemNames::Perk_StunWilds),
                          get(ItemNames::Perk_StunUndead), get(ItemNames::Perk_StunOrigins), attack}});
    // Repeated, because a single draw could fit by chance. Three can no longer all differ, since
    // the perks for stunning share a title, and then the number asked for has priority.
    for (int i = 0; i < 20; ++i) {
        const auto offered = perks.GetPerksFromDropPool(2);
        EXPECT_NE(offered.at(0)->Data()->TitleLocKey, offered.at(1)->Data()->TitleLocKey);
    }
    EXPECT_EQ(perks.GetPerksFromDropPool(3).size(), 3u) << "rather two alike than one too few";
}

TEST_F(PerkServiceTest, PerksOfFactionsThatTheDeckLacksComeLast) {
    auto& decks = GetGearService()->Deckbuilding();
    // Empties the deck so that the caveman added below is its only gear and alone decides which
    // factions count.
    for (int slot = 0; slot < std::ssize(decks.CurrentDeck()->Slots); ++slot) decks.Unequip(slot);
    const auto caveman = GetItemService()->Get<ScriptableGear>(ItemNames::GearCaveman)->AsGear(1, 1);
    GetGearService()->Add(caveman);
    decks.Equip(caveman);
    const auto get = [](ItemNames id) { return GetItemService()->Get<PerkSO>(id); };
    perks.AddToPerkPool({{get(ItemNames::Perk_AttackUndead), get(ItemNames::Perk_CooldownEvilcorp),
                          get(ItemNames::Perk_StunAll), get(ItemNames::Perk_DodgeOrigins)}});
    // Two of the four perks suit this deck and two are drawn, so the result is certain apart from
    // its order.
    for (int i = 0; i < 10; ++i) {
        std::vector<ItemNames> offered;
        for (const auto& perk : perks.GetPerksFromDropPool(2)) offered.push_back(perk->Id());
        EXPECT_THAT(offered, UnorderedElementsAre(ItemNames::Perk_StunAll, ItemNames::Perk_DodgeOrigins));
    }
}

TEST_F(PerkServiceTest, APerkHelpsThoseWhomItNamesAsLongAsItIsThere) {
    const double archer = DamageOf("BoneArcher"), caveman = DamageOf("Caveman");
    perks.AddToPerkPool({{attack}});
    Take();
    EXPECT_NEAR(DamageOf("BoneArcher"), archer * (1 + Tuned("Amount1")), 0.01);
    EXPECT_EQ(DamageOf("Caveman"), caveman);
    // The second level replaces the first. With amounts of 0.1 and 0.2, a damage of 100 has to
    // become 120 and not 132.
    Take();
    EXPECT_NEAR(DamageOf("BoneArcher"), archer * (1 + Tuned("Amount2")), 0.01)
        << "in place of the lower level";
    perks.Clear();
    EXPECT_EQ(DamageOf("BoneArcher"), archer);
}

// One that stuns with each blow, too, and those who are healed by theirs.
TEST_F(PerkServiceTest, ADeckWithAllPerksWinsAgainstItsLike) {
    PlayerReference player;
    // The perks are active before any unit is created, and they are meant for the player's side.
    // Both sides get the same units, so the perks have to decide the fight.
    for (const auto& perk : GetItemService()->GetAll<PerkSO>())
        perks.AddPerk(std::make_shared<Perk>(perk, 3, player.References()), true);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    std::vector<Ref<TroopController>> allies, enemies;
    for (const char* troop : {"Caveman", "BoneArcher", "Viking", "BeamBot"}) {
        for (const bool isAlly : {true, false}) {
            const float side = isAlly ? -1 : 1;
            (isAlly ? allies : enemies)
                .push_back(Assets::Load<ScriptableTroop>("battle/troops/" + std::string(troop))
                               ->InstantiateAndInitializeTroop(isAlly, 1000, 1, 1, SuperHyperTier::None,
                                                               Vec3{side, -1.7f, 0}));
        }
    }
    // A unit may be destroyed after its death, so the reference is tested before it is used.
    const auto isAlive = [](const auto& unit) { return unit && unit->IsAlive(); };
    // Gives the fight at most 3600 frames, which is one minute of game time, and stops early when
    // no enemy is alive.
    for (int frame = 0; frame < 60 * 60 && std::ranges::any_of(enemies, isAlive); ++frame)
        Engine::Step(1.0 / 60);
    EXPECT_TRUE(std::ranges::none_of(enemies, isAlive));
    EXPECT_TRUE(std::ranges::any_of(allies, isAlive));
    EXPECT_THAT(log.Messages(LogLevel::Error), IsEmpty());
}

TEST_F(PerkServiceTest, EveryPerkSaysWhatItDoesOnEachLevel) {
    for (const auto& perk : GetItemService()->GetAll<PerkSO>()) {
        // Entry 0 of the levels is skipped, so a list of four entries has the levels 1 to 3.
        for (int level = 1; level < std::ssize(perk->Levels); ++level) {
            EXPECT_NE(perk->GetTitle(level), "") << perk->Path();
            // Level 1 is compared with level 2 and each other level with level 1, so no level is
            // compared with itself.
            EXPECT_NE(perk->GetDescription(level), perk->GetDescription(level == 1 ? 2 : 1)) << perk->Path();
            // Activates a temporary perk that is gone after this statement. Whatever goes wrong is
            // found in the log at the end of the test.
            Perk(perk, level, PlayerReference().References()).Activate();

            // Its text has a percent, its actions use an amount: 14 % are 14, 0.14, -0.14 or 0.86.
            const auto tuned = [&](const char* name) {
                return GetDataProvider()->Perks().GetNumber(perk->Id, name + std::to_string(level));
            };
            // An amount of 0.86 gives the candidates 0.86, 86 and 14, and the last one matches a
            // text of 14 %. The sign is dropped first, so -0.14 is treated like 0.14. An amount of
            // 0 leaves nothing to compare.
            const double percent = tuned("Percent"), amount = std::abs(tuned("Amount"));
            if (amount != 0) {
                EXPECT_THAT((std::array{amount, 100 * amount, 100 - 100 * amount}),
                            Contains(DoubleNear(percent, 0.01)))
                    << perk->Path() << " gives other than it promises on level " << level;
            }
        }
    }
    EXPECT_EQ(attack->GetDescription(2), Format("Undead: +{0}% damage", Tuned("Percent2")));
    EXPECT_THROW(attack->GetTitle(4), OutOfRangeError);
    EXPECT_THAT(log.Messages(LogLevel::Error), IsEmpty());
}

TEST(PerkDataProviderTest, ALaterRowTakesTheWholePlaceOfAnEarlierOne) {
    LogCapture log;
    PerkDataProvider data;
    data.Load(R"({"Perk_Luck": {"A": 1, "B": 2}, "Perk_Income": {"A": 3}})");
    // Perk_Luck is replaced as a whole, so B is gone and one value remains. The unknown name and
    // the row that is a number are skipped with a warning each, and Perk_Income keeps its 3.
    data.Load(R"({"Nobody": {"A": 1}, "Perk_Income": 7, "Perk_Luck": {"A": 4}})");
    // Broken JSON is logged as an error and must leave the rows loaded so far untouched.
    data.Load("{");
    ASSERT_TRUE(data.TryGet(ItemNames::Perk_Luck));
    EXPECT_EQ(data.TryGet(ItemNames::Perk_Luck)->Values.size(), 1u);
    EXPECT_EQ(data.TryGet(ItemNames::Perk_Income)->Values.at("A"), Json(3));
    EXPECT_FALSE(data.TryGet(ItemNames::Perk_Production));
    EXPECT_EQ(log.Messages(LogLevel::Warning).size(), 2u);
    EXPECT_EQ(log.Messages(LogLevel::Error).size(), 1u);
}

}  // namespace
}  // namespace ombrik
