/*
 * Writes small asset files with one deliberate mistake each, reads them and compares the error
 * with the expected message. The fixture lays down a minimal set of items and texts, and a table
 * of cases supplies the file, its text, the way to read it and a part of the message. The last
 * test goes another way: it boots the whole game with broken remote configuration, and expects log
 * lines and a running game instead of an exception.
 */
#include "collection/skilltree/SkillTreeTables.h"
#include "common/utility/PackagedDocument.h"
#include "items/ItemService.h"
#include "items/balancing/EntityDataProvider.h"
#include "items/gears/GearService.h"
#include "items/prices/TransactionSO.h"
#include "items/rewards/Chest.h"
#include "modes/boss/BossModeConfig.h"
#include "platform/content/Assets.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Game.h"
#include "tests/OwnAssets.h"

namespace ombrik {
namespace {

using testing::HasSubstr;

// Checks the messages for mistakes in items, with a few items instead of the game's.
class ContentMistakesTest : public testing::Test {
protected:
    // Runs after _assets is initialised, because members come before the constructor's body. The
    // files written here stay valid for all cases, so that an error comes from the text of the
    // case and not from its surroundings.
    ContentMistakesTest() {
        // One header and one row, enough for the case that reads the layout of the skill tree to
        // get as far as its own mistake.
        Write("collection/SkillTreeEntries.csv", "header\nDamage,10,20");
        Write("collection/SkillTreeBundles.txt", "[]");
        // Q_test is the description of the quests that are meant to pass this check. The case with
        // Q_tst, one letter short, expects it as the suggestion.
        Write("LocData/Texts.json", R"({"type": "LocalizationData", "texts": {
            "langName": {"EN": "English"}, "Q_test": {"EN": "Try {0}"}}})");
        Write("items/Diamonds.json", R"({"type": "CurrencySO", "id": "Diamonds"})");
        // Two gears share the id GearViking on purpose. Only the last case, which loads an
        // ItemServiceSO, expects a complaint about it; the others refer to the gears by path, or
        // to the id alone. That message names Samurai first, although Viking is written first.
        Write("items/Gears.json", R"({"type": "ScriptableGear", "assets": {
            "Viking": {"id": "GearViking"}, "Samurai": {"id": "GearViking"}}})");
        // Lists the gems and leaves out the gears, so the shared id above doesn't disturb the
        // other cases.
        Write("items/Catalogue.json", R"({"type": "ItemServiceSO", "items": ["items/Diamonds"]})");
    }
    // Takes paths relative to the assets folder; the messages show the same paths with assets/ in
    // front.
    void Write(const std::string& file, const std::string& text) const { _assets.Write(file, text); }

private:
    const OwnAssets _assets{"ombrik_mistakes_"};
};

// Covers references to missing or wrongly typed assets, numbers out of range, missing or unknown
// members, doubled ids and broken rows of text tables. A message leads from the file to the place
// inside it, as in Gift.drops[0].SimpleDrop.item, and adds a near name where there is one: "Vikng"
// brings up "Viking". Changing the wording of an error means changing its case here.
TEST_F(ContentMistakesTest, EachIsNamedWithItsFileItsPlaceAndTheNearestRightName) {
    // Loads by the base type Asset, because the type is named in the JSON and differs from case to
    // case.
    const auto load = [] { Assets::LoadAll<Asset>("items/New"); };
    // For files that describe an object by its controllers and name no type.
    const auto loadTemplate = [] { Assets::Load<SceneObject>("items/New"); };
    // A case has to be right up to its one mistake, since the first error ends the reading. A
    // QuestSO with the goal Revive and no amount stops at goalAmount; with an amount of 1 it gets
    // as far as the description, and there the missing text Q_revive is reported. A new check
    // placed before an existing one can therefore change which message a case gets.
    const struct {
        // Cases with the same file replace one another's text. Files with other names, such as
        // items/Chests.csv, stay in place for the cases that follow.
        const char* File;
        // A file holds either one asset, with its type at the top, or several under "assets". In
        // the second form each gets a path of its own, such as items/New/Gifts, by which the
        // others in the file can refer to it.
        const char* Text;
        // std::function lets the shared lambdas and those written inside a case stand in the same
        // column, though each lambda has its own type.
        std::function<void()> Read;
        // Only a part of the whole message. Some cases leave out the file and begin at the place
        // or at the complaint, so they say nothing about what comes before or after it.
        const char* Message;
    } cases[] = {
        {"items/New.json",
         R"({"type": "RewardSO", "assets": {"Gift": {"drops": [{"SimpleDrop": {"item": "items/Gears/Vikng"}}]}}})",
         load,
         R"(assets/items/New.json: Gift.drops[0].SimpleDrop.item: there is no ItemSO "items/Gears/Vikng"; did you mean "Viking"?)"},
        {"items/New.json",
         R"({"type": "BalancingTable", "datas": [{"Id": "GearViking", "Components": [{"$type": "CombatComponent", "BudgetScore": 0}]}]})",
         load, "assets/items/New.json: GearViking.Components[0]: BudgetScore has to be above 0"},
        {"items/New.json",
         R"({"type": "BalancingTable", "datas": [{"Id": "GearViking"}, {"Id": "GearViking"}]})", load,
         "assets/items/New.json: GearViking has two rows"},
        {"items/New.json",
         R"({"type": "BalancingTable", "datas": [{"Id": "GearViking", "Components": [{"$type": "GearComponent", "Cooldown": -1}]}]})",
         load, "assets/items/New.json: GearViking.Cooldown can't be below 0"},
        {"items/New.json",
         R"({"type": "TransactionSO", "transaction": {"CurrencyTransaction": {"currency": "items/Gears/Viking"}}})",
         load,
         R"(assets/items/New.json: transaction.CurrencyTransaction.currency: "items/Gears/Viking" is no CurrencySO; "items/Diamonds" is one)"},
        {"items/New.json",
         R"({"assets": {"Gifts": {"type": "RewardSO", "drops": [{"SimpleDrop": {"item": "items/Gears/Viking", "amount": 1, "weight": -10}}]},
                        "Frost": {"type": "BannerSO", "bannerReward": "items/New/Gifts"}}})",
         load,
         "assets/items/New.json: Frost: bannerReward: items/Gears/Viking in items/New/Gifts has a weight "
         "below 0"},
        {"items/New.json",
         R"({"type": "RewardSO", "drops": [{"SimpleDrop": {"item": "items/Gears/Viking"}}]})", load,
         "assets/items/New.json: drops[0]: amount has to be above 0"},
        {"items/New.json", R"({"SpellTorchController": {}})", loadTemplate,
         "assets/items/New.json: SpellTorchController: its object needs a ProjectileController too"},
        {"items/New.json", R"({"SpellTheClawAttackController": {}})", loadTemplate,
         R"(assets/items/New.json: SpellTheClawAttackController: "slashSystems" is missing)"},
        {"items/New.json", R"({"type": "TroopSetSO", "enemySpawns": [{"levelPercentRange": [0, 1]}]})", load,
         R"(assets/items/New.json: enemySpawns[0]: "enemy" is missing)"},
        {"items/New.json", R"({"type": "ScriptableTroop", "aiModule": {"skills": [{"cooldown": 4}]}})", load,
         "assets/items/New.json: aiModule.skills[0].cooldown: expected the name of a key"},
        {"items/New.json",
         R"({"type": "ScriptableTroop", "aiModule": {"skills": [{"actions": [{"Wait": {"duration": "pause"}}]}]}})",
         load, R"(actions[0].Wait.duration: expected a value, or a key as "$pause")"},
        {"items/New.json",
         R"({"type": "ScriptableTroop", "aiModule": {"stopMovementCondition": "IsEnemyInRange"}})", load,
         R"(there is no IConditionData "IsEnemyInRange"; did you mean "IsTargetEnemyInRange"?)"},
        {"items/New.json", R"({"type": "OfferPackSO", "configs": {"GearPack1": {"productKey": "gears"}}})",
         load, R"(assets/items/New.json: configs.GearPack1: "family" is missing)"},
        {"items/New.json", R"({"type": "QuestSO", "goalType": "LevelWon"})", load,
         R"(assets/items/New.json: goalType: nothing in the game counts "LevelWon"; did you mean "LevelsWon"?)"},
        {"items/New.json", R"({"type": "QuestSO", "goalType": "WinWithoutDamage"})", load,
         R"(goalType: nothing in the game counts "WinWithoutDamage")"},
        {"items/New.json", R"({"type": "QuestSO", "goalType": "RepeatAction", "goalTarget": "MergeGear"})",
         load, R"(goalTarget: nothing in the game counts "MergeGear"; did you mean "MergeGears"?)"},
        {"items/New.json", R"({"type": "QuestSO", "goalType": "EntityDestroy", "goalTarget": "Boss"})", load,
         R"(goalTarget: nothing in the game counts "Boss"; there are Any, Brute, Gear, Grunt, Ranger, Special)"},
        {"items/New.json", R"({"type": "QuestSO", "goalType": "Revive"})", load,
         "goalAmount has to be above 0"},
        {"items/New.json",
         R"({"type": "QuestSO", "goalType": "Revive", "goalAmount": 1, "description": "Q_revive"})", load,
         R"(description: there is no text "Q_revive")"},
        {"items/New.json",
         R"({"assets": {"A": {"type": "QuestSO", "id": "q", "goalType": "Revive", "goalAmount": 1, "description": "Q_test"},
                        "B": {"type": "QuestSO", "id": "q", "goalType": "Revive", "goalAmount": 1, "description": "Q_test"},
                        "Pool": {"type": "QuestGroupSO", "quests": ["items/New/A", "items/New/B"]},
                        "Track": {"type": "ActivityTrackConfig", "questPools": ["items/New/Pool"]},
                        "Tracks": {"type": "ActivitySettings", "activityTrackConfigs": ["items/New/Track"]}}})",
         load, "items/New/A and items/New/B have the same id, q"},
        {"items/New.json",
         R"({"assets": {"A": {"type": "QuestSO", "id": "q", "goalType": "Revive", "goalAmount": 1, "description": "Q_test"},
                        "Pool": {"type": "QuestGroupSO", "quests": ["items/New/A", "items/New/A"]},
                        "Track": {"type": "ActivityTrackConfig", "questPools": ["items/New/Pool"]},
                        "Tracks": {"type": "ActivitySettings", "activityTrackConfigs": ["items/New/Track"]}}})",
         load, "items/New/Pool has items/New/A twice"},
        {"items/New.json",
         R"({"assets": {"Pool": {"type": "QuestGroupSO"}, "Track": {"type": "ActivityTrackConfig", "questPools": ["items/New/Pool"]},
                        "Tracks": {"type": "ActivitySettings", "activityTrackConfigs": ["items/New/Track"]}}})",
         load, "items/New/Pool has 0 quests, and items/New/Track shows 3"},
        {"items/New.json",
         R"({"type": "ActivityTrackConfig", "milestones": [{"rewards": [{"currency": "items/Diamonds"}]}]})",
         load, "assets/items/New.json: milestones[0].rewards[0]: amount has to be above 0"},
        {"items/New.json",
         R"({"type": "QuestSO", "goalType": "GearSummoned", "useID": true, "goalID": "frost", "goalAmount": 1,
             "description": "Q_test", "descriptionProvider": "PortalQuestDescriptionProvider"})",
         load, R"(goalID: there is no banner "frost")"},
        {"items/New.json",
         R"({"type": "PerkSO", "levels": [{"actions": [{"Stun": {"targets": "unit", "stunDuration": -1}}]}]})",
         load, "assets/items/New.json: levels[0].actions[0].Stun.stunDuration: can't be below 0"},
        {"items/New.json", R"({"type": "BossMissionSO", "taunts": ["Q_tst"]})", load,
         R"(assets/items/New.json: there is no text "Q_tst"; did you mean "Q_test"?)"},
        {"items/New.json", R"({"type": "BossMissionSO"})", load,
         "chapterSettings: there is no level to play"},
        {"items/New.json",
         R"({"type": "ScriptableLevel", "allFights": [{"spawnRules": [{"unitId": "CavBat", "quantity": 3}]}]})",
         load, R"(assets/items/New.json: allFights[0]: there is no ScriptableTroop "battle/troops/CavBat")"},
        {"items/New.json", R"({"type": "ScriptableLevel", "allFights": [{}]})", load,
         "allFights: doUseCustomFights isn't set"},
        {"items/New.json", R"({"type": "ScriptableLevel", "doUseCustomFights": true, "allFights": [{}]})",
         load, "allFights[0]: nobody comes to it"},
        {"items/New.json",
         R"({"type": "TransactionSO", "transaction": {"CurrencyTransaction": {"currency": "items/Diamonds", "amount": -1}}})",
         load, "assets/items/New.json: transaction.CurrencyTransaction: amount can't be below 0"},
        {"items/New.json", R"({"type": "GeoIpSettings", "answer": {"status": 3}})", load,
         "assets/items/New.json: answer.status: expected a text, found a number"},
        {"items/New.json",
         R"({"type": "ServerContent", "features": [{"featureId": "ombrik_battlepass", "configuration": {"Type": "towr"}}]})",
         load,
         R"(assets/items/New.json: features[0].configuration.Type: there is no "towr"; did you mean "tower"?)"},
        {"items/New.json",
         R"({"type": "ServerContent", "features": [{"featureId": "ombrik_battlepass", "configuration": {"Type": "main", "Tiers": ["x"]}}]})",
         load, "features[0].configuration.Tiers[0]: expected an integer"},
        {"items/New.json",
         R"({"type": "ShopConfigSO", "sections": [{"purchasable": [{"id": "x", "reward": {}, "price": {"type": "IPA"}}]}]})",
         load, R"(assets/items/New.json: sections: the product "x" has no price of the type "IPA")"},
        {"items/New.json", R"({"type": "ShopConfigSO", "sections": [{"purchasble": []}]})", load,
         "assets/items/New.json: sections[0].purchasble: ShopSections has no such member"},
        {"items/Chests.csv", "header\nChestWood,Diamonds,-1,often,1,2,None,0",
         [] { CSVChestProvider::Load(); }, "assets/items/Chests.csv: line 2: Cannot convert often to float"},
        {"campaign/Bosses.txt",
         R"({"BossInfo": [{"name": "Wolf", "rewards": [[{"item": 2}, {"item": 222222}]], "levels": [{}]}]})",
         [] { ReadPackagedDocument<BossesConfig>("campaign/Bosses.txt"); },
         "assets/campaign/Bosses.txt: BossInfo[0].rewards[0][1]: there is no item 222222"},
        {"collection/SkillTreeLayout.csv", "header\n1,_", [] { ABSkillTree().OnRead(); },
         "assets/collection/SkillTreeLayout.csv: line 2, cell 2: expected three cells"},
        {"items/New.json", R"({"type": "ItemServiceSO"})", [] { Assets::Load<ItemServiceSO>("items/New"); },
         "items/Gears/Samurai and items/Gears/Viking have the same id, GearViking."},
    };
    for (const auto& each : cases) {
        // Has to come right before reading. Many cases use the same path, so the test relies on a
        // read that sees the new text and not what an earlier case loaded.
        Write(each.File, each.Text);
        try {
            each.Read();
            // Reached only when reading succeeds, which means that the mistake went unnoticed. The
            // text of the case is printed because the cases have no names.
            ADD_FAILURE() << "no error for " << each.Text;
        } catch (const Error& error) {
            // EXPECT lets the remaining cases run after a message that differs.
            EXPECT_THAT(error.what(), HasSubstr(each.Message));
        }
    }
}

// Doesn't use the fixture above, as it needs the packaged content of the game to fall back on.
TEST(RemoteMistakesTest, ABrokenTextIsOneLineInTheLogAndTheGameStartsWithThePackagedOne) {
    Engine::Reset();
    // Created before booting, so that it catches what is logged while the configuration is read.
    LogCapture log;
    // A reference into the loaded settings: the two broken entries have to be set before Boot,
    // which is when the game takes them up.
    Json& remote = Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->RemoteItems;
    // The inner text is JSON within a JSON string and can be parsed. Its mistake lies in the
    // content, a list of upgrades that is empty.
    remote.Set("DeckbuildingConfig", Json::Parse(R"({"Upgrade": "{\"RarityUpgradeInfos\": []}"})"));
    // Here the inner text isn't JSON at all, so this covers a failure of parsing next to the
    // failure of content above.
    remote.Set("GearBalancingConfig", Json::Parse(R"({"ShouldOverride": true, "Values": "{nonsense"})"));
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    // Looks for the scene first, so the gear service isn't asked before the main scene exists.
    // ASSERT, because the inventory is indexed below.
    ASSERT_TRUE(
        StepUntil([] { return Scenes::Find("MainScene") && GetGearService()->Inventory().Count() == 8; }));
    // Demands exactly two lines, in either order: a third error, or one mistake that is reported
    // twice, fails the test.
    EXPECT_THAT(log.Messages(LogLevel::Error),
                testing::UnorderedElementsAre(HasSubstr("DeckbuildingConfig: Upgrade: RarityUpgradeInfos"),
                                              HasSubstr("GearBalancingConfig: ")));
    // A gear with power shows that usable values are in force in spite of the refused ones.
    EXPECT_GT(GetGearService()->Inventory()[0]->Power, 0);
    // Leaves no booted game behind for the next test.
    Engine::Reset();
}

}  // namespace
}  // namespace ombrik
