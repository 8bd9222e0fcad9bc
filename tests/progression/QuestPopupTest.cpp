/*
 * Drives the quest popup, the activity service and the tracks behind them in a running game, and
 * checks what the player would see and receive. The fixture waits for the time, enables the quests
 * and copies the daily and weekly lists. The tests then push progress into those quests, claim by
 * calling the service or by clicking, and compare XP, gems, badges and rows. Where progress
 * changes under an open view, they raise OnQuestUpdate by hand, and they run some frames before
 * reading what is animated or delayed. The last tests let a video and a change of day overlap.
 */
#include "progression/quests/QuestVariants.h"
#include "progression/quests/views/QuestPopup.h"

#include "commerce/ads/RvPlacementService.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/sound/AudioSource.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/ActivityNotificationView.h"
#include "progression/quests/views/MilestoneBarView.h"
#include "progression/quests/views/MilestoneSlotView.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestScreen.h"
#include "progression/quests/views/RvPlacementQuest.h"
#include "sdk_bridge/AdsManager.h"
#include "sdk_bridge/GrindleHelper.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class QuestPopupTest : public GameTest {
protected:
    QuestPopupTest() {
        StepUntil([] { return Realtime::IsKnown(); }, 1);
        service->EnableQuests();
        for (const char* lock : {"DailyChest", "BossesUnlock"}) GetData<UIUnlockSave>()->Unlock(lock);
        // The refresh comes last so that it sees the quests enabled and both locks open.
        service->GetTrack(QuestGroupType::Daily)->RefreshActiveQuests(false);
    }

    // Advances the game in frames of 1/60 s, so Step(0.5) is about 30 frames. A part of a frame is
    // rounded up to a whole one.
    static void Step(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Engine::Step(1.0 / 60);
    }
    static void Complete(const Ref<QuestSO>& quest) { quest->AddProgression(quest->GoalAmount); }
    static double Gems() { return Assets::Load<CurrencySO>("items/Diamonds")->Amount(); }

    Ref<ActivityService> service = GetActivityService();
    // This and the weekly list are copies, so a test can change a group's live list and restore it
    // from here, while the quests in both are the same objects. Members are initialised in the
    // order of declaration and before the constructor's body, so service has to stay above them.
    QuestEvents::Quests daily = service->GetActiveQuestGroupNoRefresh(QuestGroupType::Daily)->Quests;
    QuestEvents::Quests weekly = service->GetActiveQuestGroupNoRefresh(QuestGroupType::Weekly)->Quests;
    Ref<SceneObject> source = Scenes::FindFirst<PopupSystem>()->Owner();
};

TEST_F(QuestPopupTest, NobodyGetsTicketsOnceEveryBossIsBeaten) {
    const auto track = service->GetTrack(QuestGroupType::Daily);
    // Refreshes before it looks, so that the milestones are built with the uses that are set at
    // that moment.
    const auto hasTickets = [&] {
        track->RefreshActiveQuests(false);
        return std::ranges::any_of(track->Milestones(), [](const ActivityMilestone& milestone) {
            return std::ranges::any_of(milestone.Rewards, [](const MilestoneReward& reward) {
                return reward.Currency && reward.Currency->Id == ItemNames::BossModeTicket;
            });
        });
    };
    EXPECT_TRUE(hasTickets());
    GetWallet()->SetUse(ItemNames::BossModeTicket, [] { return false; });
    EXPECT_FALSE(hasTickets());
    // With neither the ticket nor the boss gem of any use, the second milestone falls back to 20
    // ordinary gems.
    GetWallet()->SetUse(ItemNames::BossGem, [] { return false; });
    track->RefreshActiveQuests(false);
    EXPECT_EQ(track->Milestones().at(1).Rewards.at(0).Amount, 20) << "the gems that one is worth";
}

TEST_F(QuestPopupTest, AQuestGivesItsXPOnceAndCountsForOthers) {
    // A reference to the live list, unlike the copy in the fixture: the two quests have to be in
    // the group itself to hear of the claims.
    auto& shown = service->GetActiveQuestGroupNoRefresh(QuestGroupType::Weekly)->Quests;
    QuestSO missions, dailies;
    missions.GoalType = missions.ID = "MissionCompleted";
    dailies.GoalType = dailies.ID = "DailyQuestCompleted";
    for (QuestSO* quest : {&missions, &dailies}) {
        // Reports are matched by the tag, so it is set by hand along with the name of the goal.
        quest->GoalTag = QuestGoalTypeTag(quest->GoalType).id;
        // The test makes two successful claims, so a goal of 9 keeps both counters from completing
        // and adding effects of their own.
        quest->GoalAmount = 9;
        shown.push_back(quest);
    }
    // Of these five claims two succeed. The first comes before the quest is completed, the second
    // claim of daily[0] after completion is a repeat, and the last has no source. Both successes
    // count as missions, which makes 2, and the daily one also counts as a daily quest, which
    // makes 1. The 20 XP are those of a single claim, and the weekly quest adds none to the daily
    // track.
    service->ClaimQuestRewards(source, daily[0]);
    Complete(daily[0]);
    Complete(weekly[0]);
    service->ClaimQuestRewards(source, daily[0]);
    service->ClaimQuestRewards(source, daily[0]);
    service->ClaimQuestRewards(source, weekly[0]);
    // This quest is already claimed as well, yet the error is source_null, so the source is
    // checked first.
    service->ClaimQuestRewards(nullptr, weekly[0]);
    EXPECT_EQ(service->GetCurrentTrackXP("Daily"), 20);
    EXPECT_EQ(missions.GetProgression(), 2);
    EXPECT_EQ(dailies.GetProgression(), 1);
    EXPECT_THAT(
        log.Messages(LogLevel::Error),
        ElementsAre(HasSubstr("not_completed"), HasSubstr("already_claimed"), HasSubstr("source_null")));
    // The live list still points to two quests on this function's stack, so they must be taken out
    // before it returns.
    shown = weekly;

    const double gems = Gems();
    // The 20 XP reach the first milestone but not the second. Of the three attempts one pays, and
    // it pays 5 gems. The track is found by "daily" here and by "Daily" above.
    EXPECT_TRUE(service->TryClaimMilestone("daily", 0, {}));
    EXPECT_FALSE(service->TryClaimMilestone("daily", 0, {}));
    EXPECT_FALSE(service->TryClaimMilestone("daily", 1, {}));
    EXPECT_EQ(Gems(), gems + 5);
}

TEST_F(QuestPopupTest, RemoteRewardsThatMakeNoSenseTakeNothing) {
    const auto remote = GetRemoteConfiguration<DailyMissionRewardsRemoteConfig>();
    // The two lists differ in length and hold a negative amount and an id that is no currency.
    // They must be set before RefreshTrack, which builds the milestones from them.
    remote->Amounts = {-50, 7};
    remote->CurrencyIds = {"Diamonds", "Nonsense", "GearViking"};
    service->RefreshTrack(QuestGroupType::Daily, false);
    const auto track = service->GetTrack(QuestGroupType::Daily);
    track->AddXP(60);
    const double gems = Gems(), bossGems = Assets::Load<CurrencySO>("items/BossGem")->Amount();
    for (int milestone = 0; milestone < 3; ++milestone)
        EXPECT_TRUE(service->TryClaimMilestone("daily", milestone, {}));
    // The -50 is not taken from the player: the three claims together raise the gems by 15. The 7
    // is still paid, in boss gems, although the id at its place is Nonsense.
    EXPECT_EQ(Gems(), gems + 15);
    EXPECT_EQ(Assets::Load<CurrencySO>("items/BossGem")->Amount(), bossGems + 7);
    service->RefreshTrack(QuestGroupType::Weekly, false);
    service->GetTrack(QuestGroupType::Weekly)->AddXP(60);
    EXPECT_TRUE(service->TryClaimMilestone("weekly", 0, {}));
    // The 15 from the daily track plus 10 from the first weekly milestone, which the remote values
    // leave alone.
    EXPECT_EQ(Gems(), gems + 25) << "the week has rewards of its own";
}

TEST_F(QuestPopupTest, PlayersClaimQuestsAndMilestonesByTheirButtons) {
    Complete(daily[3]);
    Complete(weekly[1]);
    const auto popup = Popup::New<QuestPopup>().Build();
    const auto page = popup->GetQuestScreen(QuestGroupType::Daily);
    const auto badge = [&](const char* name) { return popup->Owner()->FindBelow(name)->IsActive(); };
    // Both lists have a quest to claim, but the popup opens on the daily page, and the page being
    // shown has no badge.
    EXPECT_TRUE(badge("WeeklyNotification"));
    EXPECT_FALSE(badge("DailyNotification"));

    Step(0.5);
    // A quest that can be claimed is moved to the top, so the fourth of the list is in the first
    // row.
    const auto row = page->QuestItems().front();
    EXPECT_EQ(row->Quest(), daily[3]);
    EXPECT_EQ(row->Owner()->FindBelow("RewardAmount")->GetComponent<Text>()->GetText(),
              "+" + std::to_string(daily[3]->XPReward) + " XP");
    EventSystem::Click(row->Owner()->Find("ClaimButton"));
    EXPECT_TRUE(daily[3]->HasBeenClaimed());
    EXPECT_FALSE(service->HasPendingQuestsToClaim(QuestGroupType::Daily));
    EXPECT_TRUE(row->Owner()->Find("ClaimedCheckmark")->IsActive());

    const double gems = Gems();
    const auto slots =
        page->Owner()->FindBelow("MilestoneBarView")->GetComponent<MilestoneBarView>()->Slots();
    ASSERT_EQ(slots.size(), 5u);
    // The XP of that one quest is enough for the first milestone and not for the second.
    EXPECT_EQ(slots[0]->State(), MilestoneSlotState::Claimable);
    EXPECT_EQ(slots[1]->State(), MilestoneSlotState::Locked);
    const auto size = [&](int slot) { return slots[slot]->Owner()->Find("Gift")->LocalScale().X; };
    EXPECT_GT(size(4), size(3)) << "the last one is the greatest";
    Step(1);
    const auto promises = slots[0]->Owner()->GetComponentsInChildren<Text>();
    // The slot has to show the same 5 that the click on its gift pays below.
    EXPECT_TRUE(std::ranges::count(promises, "5", [](const auto& text) { return text->GetText(); }));
    EventSystem::Click(slots[0]->Owner()->Find("Gift"));
    EXPECT_EQ(Gems(), gems + 5);
    EXPECT_TRUE(page->Owner()->FindBelow("MilestoneBarView")->GetComponent<AudioSource>()->IsPlaying());
    Step(0.1);

    EventSystem::Click(page->Owner()->Find("ChangeTabButton"));
    EXPECT_TRUE(popup->GetQuestScreen(QuestGroupType::Weekly)->Owner()->IsActive());
    EXPECT_FALSE(badge("WeeklyNotification"));
    // Claimed by the service and not by a click, so the weekly quest itself no longer waits. The
    // badge that returns with the daily page is due to the XP, which has reached a milestone.
    service->ClaimQuestRewards(source, weekly[1]);
    EventSystem::Click(popup->GetQuestScreen(QuestGroupType::Weekly)->Owner()->Find("ChangeTabButton"));
    EXPECT_TRUE(badge("WeeklyNotification"));  // a milestone waits
    // The popup is still open when its quests are replaced. The frames after this let the page
    // react, and the empty error log shows that it let go of the old rows.
    service->AdvanceOneDay();                  // the displayed quests are removed
    EXPECT_FALSE(service->GetTrack(QuestGroupType::Daily)->IsMilestoneClaimed(0));
    Step(0.1);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

// The progress is announced in steps of a quarter; the goal is 8.
TEST_F(QuestPopupTest, ARunTellsOfEachStepOfAQuest) {
    QuestSO quest;
    quest.ID = "trial";
    quest.GoalAmount = 8;
    const auto view = Scenes::FindFirst<ActivityNotificationView>();
    DateTime now = Clock::UtcNow();
    // The lambda refers to a local variable, and the time now changes only where the test adds to
    // it.
    Clock::ReplaceUtc([&now] { return now; });
    const struct {
        int Amount;
        bool IsTold;
    } reports[] = {{1, false}, {1, true}, {1, false}, {3, true}, {2, true}, {1, false}};
    // The totals run 1, 2, 3, 6, 8, and a quarter of 8 is 2. So 2 is told and 3 is not; the jump
    // from 3 to 6 passes both 4 and 6 but gives one row; and a report after the goal gives none.
    for (const auto& report : reports) {
        now += TimeSpan::FromSeconds(5);
        quest.AddProgression(report.Amount);
        QuestEvents::OnQuestUpdate.Raise({&quest}, report.Amount);
        Step(0.5);
        EXPECT_EQ(view->Rows().size(), report.IsTold) << "at " << quest.GetProgression();
        // The row has to be gone before the next report, or the count would include it.
        Step(3);
        EXPECT_TRUE(view->Rows().empty());
    }
    now += TimeSpan::FromSeconds(5);
    // The view must not go on comparing with the 8 reached before, or the same goal would stay
    // untold after a reset.
    quest.ResetProgression();
    quest.AddProgression(quest.GoalAmount);
    QuestEvents::OnQuestUpdate.Raise({&quest}, quest.GoalAmount);
    Step(0.5);
    EXPECT_EQ(view->Rows().size(), 1u) << "on another day";
    // Needed before now goes out of scope. The checks above are EXPECT, which do not leave the
    // test, so this line is reached even when one fails.
    Clock::ReplaceUtc(nullptr);
}

TEST_F(QuestPopupTest, AVideoCompletesAQuestThatIsHalfDoneOnceInEachPeriod) {
    const auto popup = Popup::New<QuestPopup>({}, false).Build();
    Step(1);
    const auto rows = popup->Owner()->FindBelow("Daily")->GetComponentsInChildren<RvPlacementQuestItem>();
    const auto offered = [&] {
        return std::ranges::count_if(
            rows, [](const auto& row) { return row->Owner()->FindBelow("CompleteNow")->IsActive(); });
    };
    EXPECT_EQ(offered(), 0);
    QuestEvents::Quests long_;
    // With a goal of 2 or more, one less than the goal is at least half: 1 of 2, or 4 of 5. A goal
    // of 1 would be left at 0.
    std::ranges::copy_if(daily, std::back_inserter(long_),
                         [](const auto& quest) { return quest->GoalAmount >= 2; });
    ASSERT_GE(long_.size(), 2u);
    for (const auto& quest : long_) quest->AddProgression(quest->GoalAmount - 1);
    QuestEvents::OnQuestUpdate.Raise(long_, 1);
    EXPECT_EQ(offered(), std::ssize(long_));
    long_[1]->AddProgression(1);
    QuestEvents::OnQuestUpdate.Raise(long_, 1);
    EXPECT_EQ(offered(), std::ssize(long_) - 1) << "one that is done only has to be claimed";
    // The quest is held by the QuestItem on the same object as the video row, so the row is found
    // through its owner.
    const auto row = std::ranges::find_if(rows, [&](const auto& each) {
        return each->Owner()->template GetComponent<QuestItem>()->Quest() == long_[0];
    });
    (*row)->WatchVideo();
    // The video does not just fill the progress, it also claims the quest. After that no row
    // offers a video, even one whose quest is still half done, because the period's use is spent.
    EXPECT_TRUE(StepUntil([&] { return long_[0]->HasBeenClaimed(); }));
    EXPECT_EQ(offered(), 0);
    // As when the page opens once more.
    GetRvPlacementService()->BeginPeriod("quest_completion_daily",
                                         service->GetTrack(QuestGroupType::Daily)->StartDate());
    // Beginning a period with the start date it already has does not give the video back; a later
    // date does.
    EXPECT_FALSE(GetRvPlacementService()->IsQuestRvAvailable(50, false, "quest_completion_daily"));
    GetRvPlacementService()->BeginPeriod("quest_completion_daily", Clock::UtcNow());
    EXPECT_TRUE(GetRvPlacementService()->IsQuestRvAvailable(50, false, "quest_completion_daily"));

    (*row)->WatchVideo();
    // The day is advanced with no frame in between, while the video is still under way. The ten
    // seconds let both finish before the check.
    service->AdvanceOneDay();
    Step(10);
    EXPECT_TRUE(GetRvPlacementService()->IsQuestRvAvailable(50, false, "quest_completion_daily"))
        << "the video of a quest that is gone was counted in the new period";
}

TEST_F(QuestPopupTest, ADayWaitsForTheEndOfAVideoThatMayBeForItsQuests) {
    const auto track = service->GetTrack(QuestGroupType::Daily);
    std::optional<DateTime> dayOfVideo;
    // The callback notes which day the track is in when the video ends. The optional stays empty
    // until then, which is what the test waits for.
    GrindleHelper::WatchVideo("quest", [&](bool) { dayOfVideo = track->StartDate(); });
    ASSERT_TRUE(StepUntil([] { return AdsManager::RewardedVideo().IsOpen(); }));
    track->AdvanceOneDay();
    const DateTime day = track->StartDate();
    ASSERT_TRUE(StepUntil([&] { return dayOfVideo.has_value(); }));
    EXPECT_EQ(*dayOfVideo, day);
    Step(2);
    // This is the check that proves the wait. Had AdvanceOneDay acted at once, day would already
    // be the new one and the comparison above would still hold, but the date would not move any
    // more here.
    EXPECT_GT(track->StartDate(), day);
}

}  // namespace
}  // namespace ombrik
