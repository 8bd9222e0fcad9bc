/*
 * Feeds chosen JSON to the records of the remote configuration and checks what the game then works
 * with. A backend of the test's own answers each request with the same value, so a record can be
 * read alone or the whole game be started on bad data. The rule behind the first tests is that a
 * bad value is logged and replaced by defaults, at most for the record it stands in. The later
 * ones check what records derive from their values, such as tables for levels beyond those
 * written.
 */
#include "commerce/ads/AdConfigs.h"
#include "common/config/Difficulty.h"
#include "common/config/FirstTimeExperience.h"
#include "common/config/InGameShopConfig.h"
#include "framework/RemoteConfigService.h"
#include "items/config/Economy.h"
#include "platform/data/JsonWriter.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/shop/VideoGearOffers.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Game.h"

namespace ombrik {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

class RemoteRecordsTest : public testing::Test {
protected:
    class Backend : public LocalGrindleBackend {
    public:
        // The name is ignored, so whatever record is asked for gets this value. Nothing configured
        // is therefore written as an empty object and not as null.
        const Json* FindRemoteItem(std::string_view) const override { return &Values; }
        Json Values;
    };

    RemoteRecordsTest() {
        Engine::Reset();
        auto owned = std::make_unique<Backend>();
        // Grindle owns the backend from here on. The plain pointer is kept to change its value
        // between readings and is valid as long as that backend is in place.
        _backend = owned.get();
        Grindle::SetBackend(std::move(owned));
    }
    ~RemoteRecordsTest() override { Engine::Reset(); }

    std::unique_ptr<IRemoteConfig> Get(const Type& type, const std::string& remoteValues) {
        _backend->Values = Json::Parse(remoteValues);
        return Grindle::GetItemOrDefault(type);
    }
    template <class T>
    std::unique_ptr<T> Get(const std::string& remoteValues = "{}") {
        _backend->Values = Json::Parse(remoteValues);
        return Grindle::GetItemOrDefault<T>();
    }
    // Records are compared as JSON text, which takes in their described members without naming
    // them.
    static std::string Text(const Described& record) { return JsonWriter().Write(record).ToText(); }

    Backend* _backend;
};

TEST_F(RemoteRecordsTest, AValueOfAnyRecordThatCannotBeReadIsLoggedAndLeavesAllDefaults) {
    LogCapture log;
    for (const Type* type : Type::DerivedFrom(IRemoteConfig::StaticType())) {
        const std::string defaults = Text(*type->Create());
        EXPECT_EQ(Text(*Get(*type, "{}")), defaults);
        EXPECT_THAT(log.Entries(), IsEmpty()) << type->Name();
        for (const Member& member : type->Members()) {
            // A list that holds an object fits none of the members. The log is emptied after each
            // one, so an error can't be credited to the next member.
            EXPECT_EQ(Text(*Get(*type, R"({")" + member.Name + R"(": [{"wrong": {}}]})")), defaults);
            EXPECT_TRUE(log.Contains(LogLevel::Error, member.Name)) << type->Name() << "." << member.Name;
            log.Clear();
        }
    }
}

TEST_F(RemoteRecordsTest, ATextWithinARecordThatCannotBeReadIsLoggedAndChangesNothingElse) {
    // Numbers and names may be mixed: 1 is FOUR_SLOT and 0 is REGULAR. Level 4 stands in both
    // overrides, and the later one wins.
    const auto shop =
        Get<InGameShopConfig>(R"({"ShopTypeByWaveJson": "[1, \"CLAIM_ALL\"]", "LevelShopTypeOverridesJson":
             "[{\"Levels\": [3, 4], \"Values\": [1]}, {\"Levels\": [4], \"Values\": [0]}]"})");
    EXPECT_THAT(shop->GetShopTypeByWave(), ElementsAre(ShopType::FOUR_SLOT, ShopType::CLAIM_ALL));
    EXPECT_THAT(shop->GetLevelShopTypeOverrides(), ElementsAre(Pair(3, ElementsAre(ShopType::FOUR_SLOT)),
                                                               Pair(4, ElementsAre(ShopType::REGULAR))));
    // The texts are cut off, hold an unknown name or aren't a list. They are put inside a JSON
    // string, hence the escaped quotes. The record itself can be read, so its other value, 0.25,
    // must survive.
    for (const std::string text : {"[1, ", R"([1, \"NO_SUCH\"])", "7"}) {
        LogCapture log;
        const auto broken =
            Get<InGameShopConfig>(R"({"ShopTypeByWaveJson": ")" + text + R"(", "SellingFactor": 0.25})");
        EXPECT_THAT(broken->GetShopTypeByWave(), ElementsAre(ShopType::REGULAR)) << text;
        EXPECT_EQ(broken->SellingFactor, 0.25f);
        EXPECT_TRUE(log.Contains(LogLevel::Warning, "InGameShopConfig.ShopTypeByWaveJson")) << text;
    }
    LogCapture log;
    // A missing key gives an empty table without a warning, while a list in place of an object is
    // warned about. The default multipliers stay in use.
    const auto difficulty =
        Get<ABDifficultyByLevel>(R"({"RequiredPlayerPowerJson": "{\"reqPlayerPower\": [1, 2]}",
                                     "MinimumGearPowerJson": "{\"other\": 1}",
                                     "MaximumGearPowerJson": "[]"})");
    EXPECT_THAT(difficulty->RequiredPlayerPowerFromJson(), ElementsAre(1, 2));
    EXPECT_THAT(difficulty->MinimumGearPowerFromJson(), IsEmpty());
    EXPECT_EQ(difficulty->GetWavePowerMultipliers()[0].Values[1], 3.2f);
    EXPECT_THAT(log.Messages(LogLevel::Warning), ElementsAre(testing::HasSubstr("MaximumGearPowerJson")));
}

TEST_F(RemoteRecordsTest, TheGameStartsWhateverTheRemoteConfigurationIs) {
    // This is valid JSON, a single text, but not an object, so every record fails as a whole. The
    // log must name each of them, which also shows that the start reads them all.
    _backend->Values = "<html>no such page</html>";
    LogCapture log;
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    EXPECT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    for (const Type* type : Type::DerivedFrom(IRemoteConfig::StaticType()))
        EXPECT_TRUE(log.Contains(LogLevel::Error, type->Name() + " cannot be read")) << type->Name();
}

TEST_F(RemoteRecordsTest, TheGameStartsWithoutASlotForChests) {
    _backend->Values = Json::Parse(R"({"SlotsMax": -1})");
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    EXPECT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
}

TEST_F(RemoteRecordsTest, InterstitialsWaitForTheirConditions) {
    const auto config = Get<FullScreenInterstitialRemoteConfig>(
        R"({"enabled": true, "triggerPreStore": true, "excludedWaves": [4],
            "conditions": "{\"install_age_hours\": 24, \"chapter\": 2, \"wave\": 3}"})");
    EXPECT_TRUE(config->IsTriggerEnabled("triggerPreStore"));
    EXPECT_FALSE(config->IsTriggerEnabled("triggerPostStore"));
    // The conditions ask for 24 hours, chapter 2 and wave 3. Progress is compared from left to
    // right: {24, 2, 2, 1} passes with wave 1 because its third number is already higher, and {24,
    // 1, 9, 9} fails by its chapter. Wave 4 is excluded, but only while the second argument is
    // true.
    const struct {
        FullScreenInterstitialContext Context;
        bool AreMet;
    } cases[] = {{{24, 2, 1, 3}, true}, {{23, 2, 1, 3}, false}, {{24, 2, 1, 2}, false}, {{24, 2, 2, 1}, true},
                 {{24, 3, 1, 1}, true}, {{24, 1, 9, 9}, false}, {{24, 2, 1, 4}, false}};
    for (const auto& [context, areMet] : cases) EXPECT_EQ(config->AreConditionsMet(context, true), areMet);
    EXPECT_TRUE(config->AreConditionsMet({24, 2, 1, 4}, false));
    EXPECT_FALSE(FullScreenInterstitialRemoteConfig().AreConditionsMet({99, 9, 9, 9}, false));
}

TEST_F(RemoteRecordsTest, LaterRoundsOfTheCampaignRepeatTheLastThatIsWritten) {
    const auto difficulty = Get<ABDifficultyByLevel>(R"({
        "BoardsOfARound": 2, "LaterDeckPower": "3:40 7:80", "LaterEnemyPower": "3:1 7:5",
        "RequiredPlayerPower": [10, 20, 30, 40], "MinimumGearPower": [1, 2, 3, 4], "MaximumGearPower": [5, 6, 7, 8],
        "LevelSpecificWavePowerMultiplerJson":
            "[{\"Level\": 1, \"Values\": [7]}, {\"Level\": 2, \"Values\": [8]}, {\"Level\": 6, \"Values\": [9]}]"})");
    for (int time = 0; time < 2; ++time) {
        // Four boards are written, so with two to a round the last round is indices 2 and 3.
        // Player power runs from 40 at index 3 to 80 at index 7. The enemy factor runs from 1 to 5
        // over the same boards, so index 4 has 3 * 2 = 6 and index 5 has 4 * 3 = 12.
        EXPECT_THAT(difficulty->RequiredPlayerPower, ElementsAre(10, 20, 30, 40, 50, 60, 70, 80));
        EXPECT_THAT(difficulty->MinimumGearPower, ElementsAre(1, 2, 3, 4, 6, 12, 12, 20));
        EXPECT_THAT(difficulty->MaximumGearPower, ElementsAre(5, 6, 7, 8, 14, 24, 28, 40));
        // Level 4 repeats level 2, which lies in the last written round. Level 6 would do so too
        // but has its own entry, and level 1 lies too early to be repeated.
        EXPECT_THAT(difficulty->GetLevelSpecificWavePowerMultiplers(),
                    ElementsAre(Pair(1, ElementsAre(7)), Pair(2, ElementsAre(8)), Pair(4, ElementsAre(8)),
                                Pair(6, ElementsAre(9))));
        // Reading again must not extend the tables a second time.
        difficulty->OnRead();
    }
}

TEST_F(RemoteRecordsTest, TablesOfLevelsGoThroughTheirGivenEntries) {
    const auto difficulty = Get<ABDifficultyByLevel>();
    const struct {
        const std::vector<int>& Table;
        int Level, Value;
    } cases[] = {
        {difficulty->RequiredPlayerPower, 1, 4000},    {difficulty->RequiredPlayerPower, 3, 9350},
        {difficulty->RequiredPlayerPower, 141, 15590}, {difficulty->RequiredPlayerPower, 143, 15650},
        {difficulty->MinimumGearPower, 100, 505},      {difficulty->MaximumGearPower, 677, 1719},
        {GreenCoinsPerGemValue().Values, 519, 1967},   {BlueCoinsPerGemValue().Values, 63, 564},
    };
    for (const auto& [table, level, value] : cases) {
        EXPECT_EQ(table.size(), 678);
        EXPECT_EQ(table[level], value) << level;
    }
}

TEST_F(RemoteRecordsTest, GemsAreWorthWholeCoinsAtEachLevel) {
    const auto coins = Get<GreenCoinsPerGemValue>(R"({"Values": [0, 1, 30]})");
    // Halves go to the even number, so 1.5 and 2.5 both give 2. The way back rounds up: 100 / 30
    // is 3.3 and costs 4 gems. A value of 0 counts as 1 and isn't divided by, and a level past the
    // end takes the last entry.
    EXPECT_EQ(coins->GetAmountOut(1, 1.5), 2);
    EXPECT_EQ(coins->GetAmountOut(1, 2.5), 2);
    EXPECT_EQ(coins->GetAmountIn(0, 100), 100);
    EXPECT_EQ(coins->GetAmountIn(2, 100), 4);
    EXPECT_EQ(coins->GetAmountIn(900, 100), 4);
}

TEST_F(RemoteRecordsTest, RecordsAnswerForLevelsAndWaves) {
    const auto waves =
        Get<WaveGenerationConfig>(R"({"UseNewWaveGeneration": true, "NewWaveGenerationLastLevelIndex": 20})");
    EXPECT_THAT(waves->GetStructureWaves(12), ElementsAre(5, 11));
    EXPECT_THAT(waves->GetBossStructureWaves(12), IsEmpty());
    EXPECT_THAT(Get<WaveGenerationConfig>(R"({"StructureWavesByWaveCountJson": ""})")->GetStructureWaves(12),
                IsEmpty());
    // A structure in the first fight is ignored, since nobody could reach it.
    EXPECT_THAT(Get<WaveGenerationConfig>(R"({"StructureWavesByWaveCountJson": "{\"10\": [0, 5]}"})")
                    ->GetStructureWaves(10),
                ElementsAre(5));
    // The last level of the new generation still belongs to it, so the elites begin at 21.
    EXPECT_FALSE(waves->ShouldUseElitesOnMainProgression(20));
    EXPECT_TRUE(waves->ShouldUseElitesOnMainProgression(21));

    const auto allGears = Get<ABTestingGetAllGearsTowerModeRVConfig>();
    EXPECT_TRUE(allGears->CanHaveClaimAllGears(3, 3));
    // After a claim at 3 the next is allowed from 6 on, three later.
    allGears->UpdateLastClaimAll(3);
    EXPECT_FALSE(allGears->CanHaveClaimAllGears(3, 5));
    EXPECT_TRUE(allGears->CanHaveClaimAllGears(3, 6));
    EXPECT_EQ(Get<ABTestingGetBestGearRVConfig>()->GetPreMergeRVChance(50), 0.3f);
    EXPECT_EQ(Get<ABTestingGetBestGearRVConfig>()->GetPreMergeRVChance(-4), 0);

    const auto shop = Get<InGameShopConfig>(R"({"PreMergeSurchargeByTier": [0.1, 0.2]})");
    // Tiers count from 1, so the first entry belongs to tier 1. Tiers beyond the list take its
    // last entry.
    EXPECT_EQ(shop->GetPreMergeSurcharge(1), 0.1f);
    EXPECT_EQ(shop->GetPreMergeSurcharge(3), 0.2f);
    EXPECT_EQ(shop->GetPreMergeSurcharge(9), 0.2f);

    // The same blessing given twice yields one id.
    EXPECT_THAT(Get<ABTestingFTUE>(R"({"FreeBlessings": [2, 2]})")->ComputeFreeBlessingsId(),
                ElementsAre("UIMenu_Blessings_HealthButton"));
}

}  // namespace

}  // namespace ombrik
