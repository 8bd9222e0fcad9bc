/*
 * Checks quests, pools and tracks on their own, built in memory without popup or service. The
 * fixture makes the assets and keeps them for the length of a test. Reports enter through a pool's
 * AddQuestProgress, which passes them to the quests that match; a track chooses its active quests
 * from the pools, counts XP and milestones, and moves on with the clock. Tracks save their state
 * under keys made from their id, which is the same for all of them here, so a test either resets a
 * new track or relies on what an earlier one saved.
 */
#include "progression/quests/QuestSO.h"

#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "persistence/local/LocalValues.h"
#include "platform/data/Describe.h"
#include "progression/quests/ActivityTrack.h"
#include "progression/quests/QuestEvents.h"
#include "progression/quests/QuestParts.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A condition that the test switches by hand. The flag is static because the instances are created
// by the JSON reader, where the test has no hold on them. It keeps its value between tests, so a
// test sets it before use.
class IsPossible : public IQuestCondition {
    DESCRIBED_CLASS(IsPossible, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override { return now; }
    inline static bool now = true;
};
// The description lets the reader create the class from its name in "$type".
DESCRIBE(IsPossible)

// Quests and tracks without a game around them.
class QuestsTest : public testing::Test {
protected:
    QuestsTest() {
        Engine::Reset();
        AccessProcess::Trust();
        // Tracks measure their periods by this time, so it has to be known before one is made.
        StepUntil([] { return Realtime::IsKnown(); });
    }
    // The body runs before the members are destroyed, so the engine is reset while the assets
    // still exist.
    ~QuestsTest() override { Engine::Reset(); }

    Ref<QuestSO> MakeQuest(const std::string& id, const std::string& goal, int amount) {
        // The list owns the object through a pointer, so its address stays the same when the list
        // grows, and it lives until the test ends.
        auto& quest = *_assets.emplace_back(std::make_unique<QuestSO>());
        auto& made = static_cast<QuestSO&>(quest);
        made.ID = id;
        made.GoalType = goal;
        made.GoalTag = QuestGoalTypeTag(goal).id;
        made.GoalAmount = amount;
        made.XPReward = 10;
        return &made;
    }
    // Makes a streak of 3 victories. The validator refuses a report below the minimum, and the
    // handler decides what such a failure does to the quest.
    Ref<QuestSO> MakeStreak(const std::string& id, int minimum,
                            std::shared_ptr<IFailedToValidateHandler> handler) {
        const auto quest = MakeQuest(id, "LevelsWonInARow", 3);
        const auto validator = std::make_shared<MinimumValidator>();
        validator->Minimum = minimum;
        quest->Validators = {validator};
        quest->FailedValidationHandlers = {handler};
        return quest;
    }
    Ref<QuestGroupSO> MakePool(QuestEvents::Quests quests) {
        auto& pool = static_cast<QuestGroupSO&>(*_assets.emplace_back(std::make_unique<QuestGroupSO>()));
        pool.Quests = std::move(quests);
        return &pool;
    }
    ActivityTrackConfig& MakeTrack(std::vector<Ref<QuestGroupSO>> pools, std::vector<int> thresholds = {}) {
        auto& track =
            static_cast<ActivityTrackConfig&>(*_assets.emplace_back(std::make_unique<ActivityTrackConfig>()));
        // The saved keys begin with ACTIVITY_TRIAL_ for this id, so a second track in the same
        // test finds the values of the first.
        track.TrackId = "Trial";
        track.QuestPools = std::move(pools);
        for (const int threshold : thresholds) track.Milestones.push_back({threshold, {}});
        return track;
    }

    LogCapture log;

private:
    std::vector<std::unique_ptr<Asset>> _assets;
};

TEST_F(QuestsTest, AReportReachesTheQuestsThatAskForIt) {
    const auto any = MakeQuest("any", "EntityDestroy", 10), tanks = MakeQuest("tanks", "EntityDestroy", 10),
               misspelt = MakeQuest("misspelt", "ItemCollect", 10), boss = MakeQuest("boss", "LevelsWon", 2),
               level = MakeQuest("level", "LevelsWon", 2);
    any->GoalTarget = "Any";
    tanks->GoalTarget = "Brute";
    misspelt->GoalTarget = "BleuCoins";  // an unknown name is read as 0, which is the item BlueCoins
    // With UseID the quest compares the hash of its GoalID with the SubType of the report, as the
    // last row of the table shows.
    boss->UseID = true;
    boss->GoalID = "bossLevel";
    const auto pool = MakePool({any, tanks, misspelt, boss, level});
    // Progress lists the quests in the order of the pool and adds up from row to row, so the rows
    // can't be reordered. For example, any goes 4, 5, then 0 rather than -4, then 10 rather than
    // 99. SubType 1 is Brute, so tanks ignores -1 and 2. The plain level quest accepts any level,
    // the boss quest one.
    const struct {
        QuestGoalTypeTag Goal;
        int Amount, SubType;
        std::vector<int> Progress;
    } reports[] = {
        {QuestGoalType::EntityDestroy, 4, 1, {4, 4, 0, 0, 0}},
        {QuestGoalType::EntityDestroy, 1, -1, {5, 4, 0, 0, 0}},
        {QuestGoalType::EntityDestroy, -9, 2, {0, 4, 0, 0, 0}},
        {QuestGoalType::EntityDestroy, 99, 1, {10, 10, 0, 0, 0}},
        {QuestGoalType::ItemCollect, 3, 1, {10, 10, 0, 0, 0}},
        {QuestGoalType::ItemCollect, 3, 0, {10, 10, 3, 0, 0}},
        {QuestGoalType::LevelsWon, 1, 0, {10, 10, 3, 0, 1}},
        {QuestGoalType::LevelsWon, 1, StableHash("bossLevel"), {10, 10, 3, 1, 2}},
    };
    for (const auto& report : reports) {
        pool->AddQuestProgress(report.Goal, report.Amount, report.SubType);
        std::vector<int> progress;
        for (const auto& quest : pool->Quests) progress.push_back(quest->GetProgression());
        EXPECT_EQ(progress, report.Progress);
    }
}

TEST_F(QuestsTest, AStreakCountsVictoriesAndBeginsAnewWithADefeat) {
    const auto strict = MakeStreak("strict", 1, std::make_shared<ResetProgression>());
    const auto kind = MakeStreak("kind", 1, std::make_shared<ResetProgressionOnly>());
    const auto plain = MakeQuest("plain", "LevelsWonInARow", 20), big = MakeStreak("big", 4, {});
    // MakeStreak has put an empty handler into the list. It is removed so that a failure finds no
    // handler instead of a null one.
    big->FailedValidationHandlers.clear();
    const auto pool = MakePool({strict, plain, kind, big});
    const auto report = [&](int amount) {
        pool->AddQuestProgress(QuestGoalType::LevelsWonInARow, amount, 0);
    };
    report(5);  // a quest with a validation counts 1, and the next one still gets the 5
    EXPECT_EQ(strict->GetProgression(), 1);
    EXPECT_EQ(plain->GetProgression(), 5);
    EXPECT_EQ(big->GetProgression(), 1);
    report(0);
    // A report of 0 is below the minimum of 1, so both handlers take an unfinished streak back
    // from 1 to 0.
    EXPECT_EQ(strict->GetProgression() + kind->GetProgression(), 0);
    // Three victories finish both streaks. The next defeat then shows the difference between the
    // handlers: ResetProgression also takes back the completion and the claim, while
    // ResetProgressionOnly leaves a completed quest as it is.
    for (int i = 0; i < 3; ++i) report(1);
    strict->ClaimReward();
    report(0);
    EXPECT_FALSE(strict->HasBeenClaimed());
    EXPECT_TRUE(kind->IsCompleted());
}

TEST_F(QuestsTest, AQuestIsReportedAsCompleteOnce) {
    int completed = 0;
    // Declared after the counter that its handler changes, so it is disconnected before the
    // counter is gone.
    const ScopedConnection connection =
        QuestReports::Completed.Add(std::function<void(const QuestSO&, const std::string&)>(
            [&](const QuestSO&, const std::string& track) {
                ++completed;
                EXPECT_EQ(track, "daily");
            }));
    const auto pool = MakePool({MakeQuest("q", "WatchRV", 2)});
    // The goal of 2 is reached by the second report. The pool returns the quest for all four, so
    // the size of the result does not tell whether a quest has just been completed.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(pool->AddQuestProgress(QuestGoalType::WatchRV, 1, 0).size(), 1u);
    EXPECT_EQ(completed, 1);
}

TEST_F(QuestsTest, WhatIsDoneStaysAlsoWhenItCanBeDoneNoMore) {
    const auto quests =
        QuestEvents::Quests{MakeQuest("open", "GearSacrifice", 1), MakeQuest("done", "WatchRV", 1)};
    for (const auto& quest : quests)
        JsonReader().Read(*quest, Json::Parse(R"({"questConditions": [{"$type": "IsPossible"}]})"));
    const auto pool = MakePool(quests);
    IsPossible::now = true;
    ActivityTrack track(&MakeTrack({pool}));
    track.Reset(true);
    EXPECT_EQ(track.ActiveQuestGroup()->Quests.size(), 2u);
    pool->AddQuestProgress(QuestGoalType::WatchRV, 1, 0);
    IsPossible::now = false;
    // The condition now refuses both quests. The unfinished one is dropped, and the completed one
    // stays so that it can still be claimed.
    track.RefreshActiveQuests(false);  // as at a start of the game
    EXPECT_THAT(track.ActiveQuestGroup()->Quests, ElementsAre(quests[1]));
}

TEST_F(QuestsTest, PoolsFollowEachOtherAndLoopBack) {
    const auto a = MakePool({MakeQuest("a", "WatchRV", 1)}), b = MakePool({MakeQuest("b", "WatchRV", 1)}),
               c = MakePool({MakeQuest("c", "WatchRV", 1)});
    const struct {
        int LoopBack;
        std::vector<int> Pools;
    } cases[] = {{-1, {1, 2, 2, 2}}, {1, {1, 2, 1, 2}}, {5, {1, 2, 2, 2}}};
    for (const auto& each : cases) {
        auto& config = MakeTrack({a, b, c});
        config.LoopBackIndex = each.LoopBack;
        ActivityTrack track(&config);
        track.Initialize();
        // The case before has saved its pool index under the same id, so the track has to start
        // anew.
        track.Reset(true);
        std::vector<int> pools;
        for (int period = 0; period < 4; ++period) {
            // Claimed first, so that the check below shows the claim is cleared, also where the
            // same pool comes again.
            track.ActiveQuestGroup()->Quests.at(0)->ClaimReward();
            track.AdvanceOneDay();
            EXPECT_TRUE(track.CheckTimerAndRefreshIfNeeded());
            EXPECT_FALSE(track.ActiveQuestGroup()->Quests.at(0)->HasBeenClaimed());
            pools.push_back(track.GetCurrentPoolIndex());
        }
        EXPECT_EQ(pools, each.Pools);
    }
}

// Without a network, each start of the game takes the device's time. However that is changed, each period is paid once, and
// no quest is blocked for more than two periods.
TEST_F(QuestsTest, APeriodOutlivesWhateverTheClockDoes) {
    const struct {
        const char* What;
        std::vector<double> Hours;  // the time on the clock at each check
        int Periods;                // how many have begun
    } cases[] = {
        {"a usual day", {0, 12, 23.9, 24.1, 25}, 1},
        {"three weeks away", {0, 504, 505}, 1},
        {"an hour back", {0, 10, 9, 23.9, 24.1}, 1},
        {"a day ahead and back", {0, 24, 0, 24, 47.9, 48.1}, 2},
        {"a year ahead and back", {0, 8760, 1, 24, 25.1}, 2},
    };
    const auto set = [](double hours) {
        static_cast<CheatTimeSource&>(Realtime::Source())
            .SetManualTime(DateTime(2026, 5, 1, 10) + TimeSpan::FromHours(hours));
    };
    for (const auto& each : cases) {
        const auto quest = MakeQuest("q", "WatchRV", 1);
        set(0);
        ActivityTrack track(&MakeTrack({MakePool({quest})}, {10}));
        track.Initialize();
        track.Reset(true);
        int periods = 0;
        for (const double now : each.Hours) {
            set(now);
            // Adds 1 when the check begins a new period. 504 hours are 21 days and still count
            // once. In the fourth case the clock comes to hour 24 twice, and counting both would
            // give more than 2.
            periods += track.CheckTimerAndRefreshIfNeeded();
            // After the return from hour 8760 the period would otherwise end about a year later.
            // The limit of two days must hold at each check, not just at the end.
            EXPECT_LE(track.GetRemainingTime().TotalHours(), 48) << each.What;
        }
        EXPECT_EQ(periods, each.Periods) << each.What;
    }
}

TEST_F(QuestsTest, MilestonesAskForNoMoreThanTheQuestsGive) {
    const struct {
        int XPOfEach;
        // Three quests of 10 XP give 30, half of the last threshold of 60, so all are halved. With
        // 90 to earn nothing changes. With 24 the factor is 0.4, and the 1 stays 1 instead of
        // becoming 0. Quests without XP leave the thresholds as authored.
        std::vector<int> Authored, Scaled;
    } cases[] = {{10, {20, 40, 60}, {10, 20, 30}},
                 {30, {20, 40, 60}, {20, 40, 60}},
                 {8, {1, 60}, {1, 24}},
                 {0, {20}, {20}}};
    for (const auto& each : cases) {
        QuestEvents::Quests quests;
        for (const char* id : {"a", "b", "c"}) quests.push_back(MakeQuest(id, "WatchRV", 1));
        for (const auto& quest : quests) quest->XPReward = each.XPOfEach;
        ActivityTrack track(&MakeTrack({MakePool(quests)}, each.Authored));
        track.Reset(true);
        std::vector<int> thresholds;
        for (const auto& milestone : track.Milestones()) thresholds.push_back(milestone.XPThreshold);
        EXPECT_EQ(thresholds, each.Scaled);
    }
}

TEST_F(QuestsTest, AMilestoneIsClaimedOnceAlsoAfterARestart) {
    const auto pool = MakePool({MakeQuest("a", "WatchRV", 1)});
    // Equal to the last threshold, so the milestones are not scaled down.
    pool->Quests[0]->XPReward = 90;
    auto& config = MakeTrack({pool}, {10, 30, 60, 90});
    {
        ActivityTrack track(&config);
        track.Reset(true);
        track.AddXP(40);
        // 40 XP reach the thresholds 10 and 30 but not 60. The claims are made in reverse, and yet
        // the saved text below is "0,1".
        EXPECT_TRUE(track.TryClaimMilestone(1));
        EXPECT_TRUE(track.TryClaimMilestone(0));
        EXPECT_FALSE(track.TryClaimMilestone(2));
        // 540 would be the sum, but XP stop at the last threshold, 90.
        EXPECT_THAT(track.AddXP(500).NewlyUnlockedMilestones, ElementsAre(2, 3));
        EXPECT_EQ(track.CurrentXP(), 90);
    }
    EXPECT_EQ(LocalValues::GetText("ACTIVITY_TRIAL_CLAIMED_MILESTONES"), "0,1");
    ActivityTrack track(&config);
    // Stands for the restart: the new track reads the claims and the XP from the saved values. A
    // Reset here would start it anew instead.
    ASSERT_TRUE(track.Initialize());
    EXPECT_FALSE(track.TryClaimMilestone(1));
    EXPECT_THAT(track.GetUnclaimedMilestones(), ElementsAre(2, 3));
}

TEST_F(QuestsTest, WhatIsLostFromTheContentIsLeftOutOfTheSavedList) {
    // The list holds q1, an empty entry and q9, which no pool contains. Only q1 remains, and q2 is
    // not added in their place. It must be written before Initialize reads it.
    LocalValues::SetText("ACTIVITY_TRIAL_ACTIVE_LIST", "q1(##:qst:##)(##:qst:##)q9");
    LocalValues::SetInt("ACTIVITY_TRIAL_POOL_INDEX", 7);
    const auto quest = MakeQuest("q1", "WatchRV", 1);
    ActivityTrack track(&MakeTrack({MakePool({quest, MakeQuest("q2", "WatchRV", 1)}), MakePool({})}));
    ASSERT_TRUE(track.Initialize());
    EXPECT_THAT(track.ActiveQuestGroup()->Quests, ElementsAre(quest));
    // Index 7 is brought down to the last of two pools. That one is empty, so q1 was found in a
    // pool other than the current one.
    EXPECT_EQ(LocalValues::GetInt("ACTIVITY_TRIAL_POOL_INDEX"), 1);
}

}  // namespace
}  // namespace ombrik
