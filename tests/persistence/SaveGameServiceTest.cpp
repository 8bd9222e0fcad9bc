/*
 * Checks what the game keeps in its file on the device, how it counts fights and videos, and how
 * saves of older versions are brought over. The fixture's tests run SaveGameService in a whole
 * game, writing a file or setting records and then looking at the records or the log. Migration350
 * reads SaveFile.es3 into the present records, and Migration400 then works on the currencies it
 * left, so their order counts. The plain tests at the end need no game and call Migration, Patch
 * and Converter600 directly.
 */
#include "common/config/EconomyVariants.h"
#include "persistence/local/SaveGameService.h"

#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "persistence/local/Converter600.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/spare/Migration.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Files.h"
#include "sdk_bridge/CheatSettings.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::Pair;

// SaveLocalData writes to this file, but its text may come some steps later, so the tests wait for
// it with StepUntil.
constexpr const char* LocalFile = "SaveFileV2.es3";

class SaveGameServiceTest : public GameTest {
protected:
    static SaveGameService& Service() { return *GetSaveGameService(); }
};

TEST_F(SaveGameServiceTest, KeepsWhatThisDeviceKnows) {
    EXPECT_FALSE(Files::Exists(LocalFile));
    // A save that begins anew has -1 here, as a later test shows, so reading back 0 proves that
    // the value came from the file.
    Service().LocalTransientSave.SlotToUnlock = 0;
    Service().PendingIAPs.PendingReward["gems"] = {1, 500};
    Service().SaveLocalData();
    // A file that is not there yet counts as empty text, and the wait goes on.
    EXPECT_TRUE(
        StepUntil([] { return Files::Read(LocalFile).value_or("").find("gems") != std::string::npos; }));

    // Ends the running game, so that what is found after the new start has to come from the file
    // and not from memory.
    Engine::Reset();
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    EXPECT_EQ(Service().LocalTransientSave.SlotToUnlock, 0);
    EXPECT_EQ(Service().PendingIAPs.PendingReward.at("gems").Amount, 500);
}

TEST_F(SaveGameServiceTest, KeepsWhatIsSavedWhileTheAccountChanges) {
    NakamaManager::Instance()->Data()->ClearData();
    NakamaManager::Instance()->ReloadGame();
    // The reload has begun but is not over. What is saved in between must still get to the file
    // and not be lost with the account's cleared data.
    Service().PendingIAPs.PendingReward["gems"] = {1, 500};
    Service().SaveLocalData();
    ASSERT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame() && Scenes::Find("MainScene"); }));
    EXPECT_TRUE(
        StepUntil([] { return Files::Read(LocalFile).value_or("").find("gems") != std::string::npos; }));
}

TEST_F(SaveGameServiceTest, BeginsAnewWithWhatCantBeReadAndKeepsTheFile) {
    const struct {
        const char* text;
        const char* logged;  // the expected message in the log; may be empty
        // The expected slot tells how much was lost. It is 2 where at most a single damaged part
        // is dropped, as with an unknown gear or a number that reads "ten", and -1 where the whole
        // save begins anew: LocalGameSave or RvValues is missing, or the text breaks off.
        int slot;
    } cases[] = {
        {R"({"LocalGameSave":{"RvValues":{},"localTransientSave":{"SlotToUnlock":2}}})", "", 2},
        {R"({"Another":{}})", "", -1},
        {R"({"LocalGameSave":{"localTransientSave":{"SlotToUnlock":2}}})", "RvValues", -1},
        {R"({"LocalGameSave":{"RvV)", "can't be read", -1},
        {R"({"LocalGameSave":{"RvValues":{},"localTransientSave":{"SlotToUnlock":2,"SummonBlacklistedGears":["?"]}}})",
         "SummonBlacklistedGears", 2},
        {R"({"LocalGameSave":{"RvValues":{},"ResumeRunSave":{"TotalWaves":"ten"},"localTransientSave":{"SlotToUnlock":2}}})",
         "TotalWaves", 2},
    };
    for (const auto& [text, logged, slot] : cases) {
        SCOPED_TRACE(text);
        NakamaManager::Instance()->Data()->SaveLocalFile(text);
        // Messages of the case before would otherwise satisfy the checks of this one.
        log.Clear();
        Service().Load();
        EXPECT_EQ(Service().LocalTransientSave.SlotToUnlock, slot);
        // The general message must appear just when a detail is expected. A file without
        // LocalGameSave begins anew silently, as that is no error.
        EXPECT_EQ(log.Contains(LogLevel::Error, "Saved progress can't be read"), *logged != 0);
        EXPECT_TRUE(!*logged || log.Contains(LogLevel::Error, logged));
    }
}

TEST_F(SaveGameServiceTest, BooksHowFightsEnd) {
    const auto params = GetData<GameParams>();
    const auto tutorials = GetData<TutorialData>();
    params->AnalyticsTracking = 4;
    params->TrailingBonusBlueCoins = 100;
    params->RunningLevelClock = 7;
    // With 300 coins now and 100 noted before, the call is expected to leave the difference, 200.
    GetData<CurrencySave>()->CurrencyValues["BonusBlueCoins"] = 300;
    GetData<CurrencySave>()->Save();
    tutorials->MissionResults = {{"Other", true}};
    Service().TrackEndGame(true, true);
    EXPECT_EQ(params->TrailingBonusBlueCoins, 200);
    EXPECT_EQ(params->RunningLevelClock, 0);
    EXPECT_EQ(params->Loses, 0);

    params->AnalyticsTracking = 5;
    Service().TrackEndGame(false, true);
    // ElementsAre names the whole map, so an entry for mission 4 from the first call would fail
    // here. Entries that belong to something else, such as Other, stay.
    EXPECT_THAT(tutorials->MissionResults,
                ElementsAre(Pair("Other", true), Pair("LastMissionResult_5", false)));
    // This is the greatest 32-bit int, and counting one more loss would overflow. The count is
    // expected to go to 0 instead of a negative number.
    params->Loses = 2147483647;
    params->AnalyticsTracking = 6;
    Service().TrackEndGame(false, false);
    EXPECT_EQ(params->Loses, 0);
    // The second argument is false this time, and the result of mission 5 remains.
    EXPECT_TRUE(tutorials->MissionResults.contains("LastMissionResult_5"));
}

TEST_F(SaveGameServiceTest, CountsMultiplyingVideosByDay) {
    // The cases depend on the current day, so the time should be known before yesterday is worked
    // out. The result is ignored: without a known time the test goes on all the same.
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    const auto variant = GetRemoteConfiguration<ABTestingMultiplyRewardRVDaily>();
    const DateTime yesterday = Realtime::UtcNow() - TimeSpan::FromDays(1);
    const struct {
        bool isEnabled;
        DateTime last;
        // The count is set to 2 and raised to 3 before the reset, so 3 means kept and 0 means
        // begun anew. A disabled variant keeps it even from yesterday. A time 300 days ahead is
        // not today either and resets it, so a clock once set wrong can't block the videos for
        // long.
        int count;
    } cases[] = {{false, yesterday, 3},
                 {true, Realtime::UtcNow(), 3},
                 {true, yesterday, 0},
                 {true, Realtime::UtcNow() + TimeSpan::FromDays(300), 0}};
    for (const auto& [isEnabled, last, count] : cases) {
        variant->Enable = isEnabled;
        Service().RVValues.SetLastMultiplyRewardTime(last);
        Service().RVValues.SetMultiplyRewardRVDailyCount(2);
        Service().RVValues.IncrementMultiplyRewardRVDailyCount();
        Service().ResetMultiplyRewardRVDailyCount();
        EXPECT_EQ(Service().RVValues.ABTestingMultiplyRewardRVDailyCount, count);
    }
    variant->Enable = false;
}

TEST_F(SaveGameServiceTest, ClaimsTheGearsThatTheFirstLevelsGive) {
    // Both variants have to be on before PostInit, which fills the list. ElementsAre also checks
    // the order of the gears.
    GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled = true;
    GetRemoteConfiguration<ABTestingFTUE>()->Activate = true;
    SummonSave save;
    save.PostInit();
    EXPECT_THAT(save.AlreadyClaimedItems, ElementsAre(21, 109, 34, 72, 51, 105, 50));
}

TEST_F(SaveGameServiceTest, BringsOverWhatTheFirstVersionsSaved) {
    // There is no SaveFile.es3 yet, and the migration must leave the present records alone.
    GetData<GameParams>()->NumFails = 9;
    Service().Migration350();
    EXPECT_EQ(GetData<GameParams>()->NumFails, 9);  // the file is optional

    // The old format is one flat object whose keys carry the name of the thing: "undead_XP"
    // becomes the XP of the pack "undead", and "MetaSave_3" the entry "3". Right and wrong entries
    // are mixed, to show that a wrong one costs only itself.
    Files::Write("SaveFile.es3", R"({
        "DoubleSpeedActive": 2, "NumFails": "3", "SceneOn": 4, "FirstOpen": "12/31/2021 10:20:30",
        "BonusBlueCoins": 12.5, "CustomGears": "x", "Level": 8,
        "MetaUnlockDetails": "{\"Key\":\"tower\",\"UnlockLevel\":3}|?",
        "BlessingsData_2_Level": 4, "BlessingsData_2": 1, "BlessingsData_7_Level": 1, "BlessingsData_UnlimitedBlessings": 1,
        "shop_RV": 2, "Rock_TotalGears": 3, "68ecb9ed9bf07394596c3d4886df65cd_Purchased": 1, "y_Purchased": 1,
        "brute_Shown": 1, "HasGot5faeed92cf85e4c4198773250fb2c2c7": 1, "HasGotz": 1, "undead_XP": 1,
        "Rock_Evolution": 2, "Rock_CurrentGears": 1, "GearDrop_Rock": 4, "Rock_Notification": 1, "Fire_Notification": 0,
        "horn_Unlock": 1, "horn_Evolve": 1, "horn_GetStartingLevel": 3,
        "undead_XPPending": 5, "53bd3e30ed399c3408d58dacb578d1ee": 6, "first_Completed": 1, "undead_Blue": 0,
        "BossUnlock": 0, "MetaSave_3": "three", "MetaSave_": "none", "MetaSave_x": "wrong",
        "5faeed92cf85e4c4198773250fb2c2c7": "12.5", "bbdb3c18ec2334741866a3e06a1ea35e": "1", "late_Level": 7})");
    Service().Migration350();

    const auto params = GetData<GameParams>();
    EXPECT_FALSE(params->DoubleSpeedActive);
    // The file has the text "3" where a number belongs. It is not converted, and the 9 from above
    // doesn't stay either.
    EXPECT_EQ(params->NumFails, 0);
    EXPECT_EQ(params->SceneOn, 4);
    // The old text has the month before the day.
    EXPECT_EQ(params->FirstOpen, DateTime(2021, 12, 31, 10, 20, 30));
    // The file has no such key, so the seed is -1.
    EXPECT_EQ(GetData<MiniBossSave>()->MiniBossSeed, -1);
    // The details are JSON texts joined by a bar. The first is kept, and the "?" after it is only
    // logged.
    EXPECT_EQ(GetData<MetaSave>()->UnlockDetails.size(), 1u);
    EXPECT_EQ(GetData<MetaSave>()->GetString("3"), "three");
    EXPECT_EQ(GetData<BlessingsData>()->Blessings[2]->Level, 4);
    EXPECT_TRUE(GetData<BlessingsData>()->UnlimitedBlessings);
    EXPECT_EQ(Service().RVValues.GetRVEngagement("shop_RV"), 2);
    EXPECT_TRUE(Service().CharacterData.GetCharacterBool("brute_Shown"));
    EXPECT_TRUE(Service().ScriptableLevelData.LevelsData.at("first").Completed);
    // The map is compared as a whole. FirstDeckFilled is not in the file but comes with the
    // migration, Fire_Notification is left out with its 0, and y_Purchased appears only in the
    // log.
    EXPECT_THAT(GetData<GearData>()->GearInts,
                testing::UnorderedElementsAre(Pair("FirstDeckFilled", 1), Pair("Rock_TotalGears", 3),
                                              Pair("Rock_Evolution", 2), Pair("Rock_CurrentGears", 1),
                                              Pair("GearDrop_Rock", 4), Pair("Rock_Notification", 1),
                                              Pair("68ecb9ed9bf07394596c3d4886df65cd_Purchased", 1)));
    const auto& horn = GetData<UnlockableUpgradables>()->UnlockableUpgradablesData.at("horn");
    EXPECT_TRUE(horn.IsUnlocked && horn.Evolved);
    EXPECT_EQ(horn.StartingLevel, 3);
    const auto packs = GetData<PacksSave>();
    EXPECT_EQ(packs->Packs.at("undead").XP, 1);
    EXPECT_EQ(packs->Packs.at("undead").XPPending, 5);
    EXPECT_EQ(packs->Packs.at("late").Level, 7);  // must be read, even after errors in earlier ones
    // The file has 0 for this key, and for BossUnlock below, yet both count as unlocked.
    EXPECT_TRUE(packs->IsPackUnlocked("undead_Blue"));
    // A key that is only an id, without an ending, gives the level.
    EXPECT_EQ(GetData<UnlockableUpgradables>()
                  ->UnlockableUpgradablesData.at("53bd3e30ed399c3408d58dacb578d1ee")
                  .Level,
              6);
    EXPECT_TRUE(GetData<UIUnlockSave>()->IsUnlocked("BossUnlock"));
    // Each message names the entry it is about, so a loss can be traced to its key. The prefix
    // HasGot is cut off, which leaves z.
    for (const char* logged :
         {"#I1 | Key: y_Purchased", "#I2 | Key: z ", "#S1 | Key: bbdb",
          "Blessings key BlessingsData_2 is not", "Tried to parse ?", "Cannot convert x to"})
        EXPECT_TRUE(log.Contains(LogLevel::Error, logged)) << logged;

    const auto currencies = GetData<CurrencySave>();
    currencies->ScriptableCurrency["unknown"].Value = 1;
    // Migration400 fills in a currency that is missing, so Diamonds has to go first. The unknown
    // id beside it must not disturb this.
    currencies->Currencies.erase(ItemNames::Diamonds);
    Service().Migration400();
    EXPECT_EQ(currencies->Currencies.at(ItemNames::Diamonds), (CurrencySerializer{12.5, true, false}));
    currencies->ScriptableCurrency["5faeed92cf85e4c4198773250fb2c2c7"].Value = 1;
    // Diamonds is there now, and the value 1 must not replace its 12.5. Running the migration
    // again thus can't undo what the player has since.
    Service().Migration400();
    EXPECT_EQ(currencies->Currencies.at(ItemNames::Diamonds).Amount, 12.5);
}

TEST_F(SaveGameServiceTest, BringsEachNumberOfTheFirstVersionsToItsOwnPlace) {
    const char* const names[] = {"NumFails",
                                 "SceneOn",
                                 "AnalyticsTracking",
                                 "OverScene",
                                 "ChapterRewardsPending",
                                 "ChapterRewardsClaimed",
                                 "ChapterRewardsChestsClaimed",
                                 "MiniBossRewardBundleOn",
                                 "MiniBossRewardBundleSeed",
                                 "LastCheckLevelGearUnlock",
                                 "GemGearSeed"};
    Json file;
    // Each name gets a number of its own, from 1 for NumFails to 11 for GemGearSeed, so two
    // mixed-up members would show.
    for (int number = 1; const char* name : names) file.Set(name, number++);
    Files::Write("SaveFile.es3", file.ToText());
    Service().Migration350();
    JsonWriter writer;
    for (const Json& record : {writer.Write(*GetData<GameParams>()), writer.Write(*GetData<ChapterSave>()),
                               writer.Write(*GetData<MiniBossSave>()), writer.Write(*GetData<GearData>())})
        for (const char* name : names)
            if (const Json* number = record.Find(name))
                EXPECT_EQ(number->ToText(), file.Find(name)->ToText()) << name;
}

TEST(SaveMigrationTest, TellsWhatHasToBeConverted) {
    LogCapture log;
    const Migration migration("3.0a", "4.0", [] { throw Error("no"); });
    // The version must match exactly, including the case of its letter.
    EXPECT_TRUE(migration.ShouldMigrate("3.0a"));
    EXPECT_FALSE(migration.ShouldMigrate("3.0A"));
    // An error in the conversion doesn't leave Migrate: it becomes a log entry with the target
    // version, and false.
    EXPECT_FALSE(migration.Migrate());
    EXPECT_TRUE(log.Contains(LogLevel::Error, "[4.0] Failed to migrate save data: no"));

    // Patch needs an Apply before it can be created. Only CanApply matters here.
    struct AnyPatch : Patch {
        using Patch::Patch;
        void Apply() override {}
    };
    const AnyPatch patch("6.0");
    // The second version is already 6.0, so there is nothing to apply; 5.9 is below it. Versions
    // compare as numbers, since "10" as text would come before "6.0". An empty second version
    // counts as older, but a bare "6" as the first does not reach 6.0.
    EXPECT_FALSE(patch.CanApply("6.1", "6.0"));
    EXPECT_TRUE(patch.CanApply("6.1", "5.9"));
    EXPECT_TRUE(patch.CanApply("10", ""));
    EXPECT_FALSE(patch.CanApply("6", ""));
}

TEST(SaveMigrationTest, FindsTheFirstRowFromAMissionOn) {
    std::string table = "header\n";
    for (const char* mission : {"1;1", "1;5", "2;1"}) {
        table += mission;
        // The mission text fills columns 0 and 1, and each later column holds its own index up to
        // 20. The last one is checked as GemsMultiplier, so the line's ending must not spoil it.
        for (int column = 2; column < 21; ++column) table += ";" + std::to_string(column);
        table += "\r\n";
    }
    const struct {
        // Mission 3 has no row, so the next one, 5, is taken. After mission 5 comes the next
        // chapter, and beyond the end of the table the last row counts.
        int chapter, mission, foundChapter, foundMission;
    } cases[] = {{1, 3, 1, 5}, {1, 5, 1, 5}, {1, 6, 2, 1}, {3, 1, 2, 1}};
    for (const auto& [chapter, mission, foundChapter, foundMission] : cases) {
        const Converter600 found(chapter, mission, table);
        EXPECT_EQ(found.Chapter, foundChapter);
        EXPECT_EQ(found.Mission, foundMission);
        EXPECT_EQ(found.GemsMultiplier, 20);
    }
    // A table without rows gives zeros instead of an error.
    EXPECT_EQ(Converter600(1, 1, "header\n").Chapter, 0);
    EXPECT_EQ(Converter600(1, 1).TreeUpgrades, 0);
    EXPECT_EQ(Converter600(99, 1).GemsMultiplier, 3);
}

}  // namespace
}  // namespace ombrik
