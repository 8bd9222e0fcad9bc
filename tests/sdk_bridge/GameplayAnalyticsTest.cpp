/*
 * Plays waves, board events and mission ends against the analytics service and reads the records
 * that pile up in the local backend. The service asks for the state of the board through the Run
 * callback when it reports, so a test changes the board between two calls to get other figures.
 * The fixture remembers how many records it has read and can thus look at the new ones alone.
 */
#include "run/analytics/GameplayAnalyticsService.h"

#include "board/BoardReports.h"
#include "common/names/ItemNames.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/LocalSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/system/Files.h"
#include "run/analytics/AttributionLevelCompletionEvents.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Game.h"

namespace ombrik {

namespace {

class GameplayAnalyticsTest : public GameTest {
protected:
    // The events since the last call, each as "kind name".
    std::vector<std::string> Sent() {
        // Moves the mark past what it returns. A call whose result is dropped therefore discards
        // earlier events, which the tests use before the step they want to look at.
        std::vector<std::string> sent;
        for (; _seen < Records().size(); ++_seen)
            sent.push_back(Records()[_seen].Kind + " " + Records()[_seen].Name);
        return sent;
    }
    Json Last() const { return Records().back().Properties; }

    static const std::vector<AnalyticsRecord>& Records() {
        return static_cast<LocalGrindleBackend&>(Grindle::Backend()).Records();
    }

    const Ref<GameplayAnalyticsService> analytics = GetGameplayAnalyticsService();

private:
    // Starts at the present count, so events from the start of the game are left out. It is
    // declared after the service, which is fetched first.
    std::size_t _seen = Records().size();
};

}  // namespace

TEST_F(GameplayAnalyticsTest, ReportsWavesWithWhatStandsOnTheBoard) {
    GetData<GameParams>()->AnalyticsTracking = 3;
    RunFacts run{
        .Board = {{.Number = 1, .Id = ItemNames::GearViking, .Power = 10, .Production = 2.0f},
                  {.Number = 2, .Id = ItemNames::GearVolcano, .MergeTier = 2, .ProductionRequirement = 4.0f},
                  {.Number = 3, .IsSpinner = true}},
        .Coins = 12};
    // Captures the board by reference, so the later erase and clear show up in the next report.
    analytics->Run = [&] { return run; };
    analytics->GameMode = "normal";
    analytics->RegisterStaticGears(run.Board);

    analytics->StartWave(0, false);
    // The level is one above the tracked 3, and it is text here, while the end of a mission
    // reports a number.
    EXPECT_EQ(Last().At("level"), Json("4"));
    EXPECT_EQ(Last().At("static_gears_present"), Json("GearViking;GearVolcano"));
    EXPECT_EQ(Last().At("current_production").AsDouble(), 2);
    EXPECT_GT(Last().At("troop_health_average").AsDouble(), 0);
    EXPECT_TRUE(Last().Find("dodge"));

    analytics->RegisterKillCoinEarned(7);
    analytics->RegisterExtraCoinGenerated(5, ItemNames::GearViking);
    run.Board.erase(run.Board.begin());
    Sent();
    analytics->WinWave(0, false, true, false);
    EXPECT_THAT(Sent(), testing::ElementsAre("game_finished ", "item_transaction GoldCoin",
                                             "item_transaction GoldCoin"));
    EXPECT_EQ(Last().At("placement"), Json("waveFinish"));
    // The 7 coins from kills come as the last transaction, apart from the 5 extra coins of the
    // gear.
    EXPECT_EQ(Last().At("nbUnits").AsDouble(), 7);
    // Two coin transactions follow the finished event, so it is third from the end. Its average is
    // 4 because the volcano is the one piece left with a requirement; the spinner doesn't lower
    // it.
    const Json finished = Records()[Records().size() - 3].Properties;
    EXPECT_EQ(finished.At("mini_boss_status"), Json(false));
    EXPECT_EQ(finished.At("avg_production_cost").AsDouble(), 4);

    run.Board.clear();
    analytics->WinWave(0, false, false, false);
    // The coins were paid out with the first win, so no transaction follows this time and the last
    // record is the finished event itself.
    const Json finishedEmpty = Last();
    const Json& cost = finishedEmpty.At("avg_production_cost");  // without a spawner there is no value
    EXPECT_TRUE(cost.IsNumber() && std::isnan(cost.AsDouble()));
    // JSON has no NaN, so writing it would make the line unreadable for a parser.
    EXPECT_THAT(*Files::Read(Files::DataFolder() / "analytics.jsonl"),
                testing::Not(testing::HasSubstr("NaN")));

    analytics->OnMissionFinish(true);
    EXPECT_EQ(Last().At("level"), Json(4));
    EXPECT_EQ(Last().At("extra_gold_gear_active"), Json(5));
    analytics->OnMissionFinish(false);
    EXPECT_EQ(Last().At("level"), Json(3));
}

TEST_F(GameplayAnalyticsTest, HearsOfTheBoardAndOfFights) {
    BoardReports::CoinsPaid.Raise(5, "2xGearViking", "unit");
    EXPECT_EQ(Last().At("placement"), Json("2xGearViking"));
    BoardReports::GearSold.Raise(3, "unit");
    EXPECT_EQ(Last().At("placement"), Json("sellingGear"));
    for (const auto& event : {&BoardReports::GearBought, &BoardReports::StoneMined}) event->Raise();
    EXPECT_EQ(analytics->Counters.GearsPurchased, 1);
    EXPECT_EQ(analytics->PickaxeCycleCounter, 1);
    Sent();
    GetSaveGameService()->TrackEndGame(true, true);
    EXPECT_THAT(Sent(), testing::Contains("custom level_outcome"));
}

TEST_F(GameplayAnalyticsTest, SendsAStepOfAFunnelOncePerPlayer) {
    for (int time = 0; time < 2; ++time) analytics->MainBattlePassTierUnlocked(true, 0, "spring");
    // The same step is sent once although it is reported twice, and the call with false adds no
    // event.
    analytics->MainBattlePassTierUnlocked(false, 0, "spring");
    EXPECT_THAT(Sent(), testing::ElementsAre("funnel BattlePassPaid"));
}

TEST_F(GameplayAnalyticsTest, BeginsANewFileWhenTheOldOneIsFull) {
    const auto file = Files::DataFolder() / "analytics.jsonl",
               older = Files::DataFolder() / "analytics.old.jsonl";
    for (const int size : {6'000'000, 7'000'000}) {
        Files::Write(file, "");
        std::filesystem::resize_file(file, size);
        // The size also serves as the tier, which makes each round a new funnel step; a repeated
        // one would not be sent and would leave the file empty. The second round shows that the
        // older file is replaced: its size goes from 6,000,000 to 7,000,000.
        analytics->MainBattlePassTierUnlocked(true, size, "spring");
        EXPECT_EQ(std::filesystem::file_size(older), size);
        EXPECT_THAT(*Files::Read(file), testing::StartsWith("{"));
    }
}

TEST_F(GameplayAnalyticsTest, NeverBreaksWhatItReports) {
    analytics->Run = []() -> RunFacts { throw Error("no board"); };
    // The error thrown while the facts are collected ends in the log, so a broken report cannot
    // stop the end of a wave.
    EXPECT_NO_THROW(analytics->WinWave(0, true, false, false));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "no board"));
}

TEST_F(GameplayAnalyticsTest, ReportsMilestonesToTheAttributionService) {
    for (const int level : {2, 4, 2001}) AttributionLevelCompletionEvents::TrackIfMilestone(level);
    EXPECT_THAT(Sent(), testing::IsEmpty());
    AttributionLevelCompletionEvents::TrackIfMilestone(1000);
    EXPECT_THAT(Records().back().Providers,
                testing::ElementsAre(AnalyticsProvider::Attribution, AnalyticsProvider::TeskerAnalytics));
}

}  // namespace ombrik
