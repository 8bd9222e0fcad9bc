/*
 * Checks the service behind the tower: how events open and close it, which save belongs to an
 * event, what checkpoints pay and how tickets refill. The fixture opens a tower before each test,
 * so tests of another event replace one that already runs. Most tests write to the save, the
 * configuration or the chapter directly and then ask the service. Tests of tickets first wait for
 * the real time to be known, and they complete the timer by hand or let hours pass at once.
 */
#include "modes/tower/TowerModeService.h"

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "liveops/SaveHandler.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "persistence/timers/TimerManager.h"
#include "platform/data/Describe.h"
#include "tests/modes/Tower.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class TowerModeServiceTest : public GameTest {
protected:
    TowerModeServiceTest() { OpenTower(); }
    // The floors of the packaged tower, which tests may change.
    std::vector<TowerModeFloorData>& Floors() const {
        // Refers to the service's own list, not a copy, so the next question to the service sees a
        // change.
        return const_cast<std::vector<TowerModeFloorData>&>(tower->GetCurrentChapterData().Floors);
    }
    static double Tickets() { return GetWallet()->GetAmount(ItemNames::TowerModeTicket); }

    Ref<TowerModeService> tower = GetTowerModeService();
};

TEST_F(TowerModeServiceTest, OpensAndClosesWithTheServersEvent) {
    auto& handle = tower->TowerModeInstanceHandle();
    FeatureInstance instance;
    instance.ContainerId = "tower-77";
    // The second number counts seconds since the end: -3600 is an end one hour ahead, while the 60
    // further down is an end a minute ago.
    instance.TimingData = {0, -3600};
    const auto event = std::make_shared<TowerModeInstance>(instance, nullptr,
                                                           R"({"Tiers": [1], "Tracks": [{"ID": "free"}]})");
    handle.SetInactive();
    EXPECT_FALSE(tower->IsActive());
    handle.SetActive(event);
    EXPECT_TRUE(tower->IsActive());
    EXPECT_TRUE(GetData<LiveOpsSave>()->LiveFeatureSaves.contains("tower-77"));
    // Each call makes another mode, so two runs of one event do not share their state.
    EXPECT_NE(event->GetMode(), event->GetMode());
    SaveHandler::TerminateLiveFeature(event->FeatureDefinition());
    handle.SetFinished();
    EXPECT_FALSE(tower->IsActive());
    // The save of the event has just been ended. This late write must not bring it back: after the
    // event is reported once more, the last line still finds no entry.
    tower->Save().Save();  // from a run that continues
    instance.TimingData = {3600, 60};
    handle.SetActive(std::make_shared<TowerModeInstance>(instance, nullptr,
                                                         R"({"Tiers": [1], "Tracks": [{"ID": "free"}]})"));
    EXPECT_FALSE(tower->IsActive());  // the server reports it only after its end
    EXPECT_FALSE(GetData<LiveOpsSave>()->LiveFeatureSaves.contains("tower-77"));
}

TEST_F(TowerModeServiceTest, StaysClosedIfOnlyAnotherVersionKnowsItsSave) {
    const LiveFeatureDefinition event("tower", Realtime::UtcNow() + TimeSpan::FromDays(2));
    // Puts the entry there before the event starts, so that Activate() meets a save it cannot read
    // instead of making a new one.
    auto& save = GetData<LiveOpsSave>()->LiveFeatureSaves[event.DictionaryID];
    save.Unknown = Json::Parse(R"({"$type": "TowerOfTheFuture", "CurrentFloor": 7})");
    tower->Activate(event);
    // The fixture had a tower open, so the refused event does not leave the earlier one running
    // either.
    EXPECT_FALSE(tower->IsActive());
    // The unread data has to stay as it was, or the version that knows it would lose its progress.
    EXPECT_EQ(save.Unknown.At("CurrentFloor").AsInteger(), 7);
}

TEST_F(TowerModeServiceTest, KnowsWhereTheNextRunLeads) {
    // The 15 floors have checkpoints at the indexes 4, 9 and 14. Floor 9 is thus the second, with
    // index 1, and floor 8 is none, which gives -1.
    EXPECT_EQ(tower->GetCheckpointCount(), 3);
    EXPECT_EQ(tower->GetCheckpointRawIndex(9), 1);
    EXPECT_EQ(tower->GetCheckpointRawIndex(8), -1);
    EXPECT_FALSE(tower->IsFinish());
    // 14 is the index of the top floor, so nothing is left to climb and the pill stays off.
    tower->Save().BestFloorReached = 14;
    EXPECT_TRUE(tower->IsFinish());
    EXPECT_FALSE(tower->RefreshNotifPill());
    // The save has to go before the change of player is raised, as the service then begins with
    // what it finds.
    SaveHandler::CHEATDeleteSave<TowerModeSave>();
    NakamaManager::OnPlayerChanged().Raise();
    EXPECT_FALSE(tower->IsFinish()) << "another player begins at its foot";
}

TEST_F(TowerModeServiceTest, TheDecksPowerAtTheStartDecidesWhatFloorsPay) {
    const double begun = tower->Save().DifficultySnapshot;
    EXPECT_GT(begun, 0);
    EXPECT_EQ(begun, GetGearService()->GetTotalPower());
    // Makes the deck stronger than the snapshot, so a snapshot taken again at the next start would
    // show as a different number.
    for (const auto& gear : GetGearService()->Inventory())
        GetGearService()->UpgradeSystem().LevelUpGear(*gear, 3);
    NakamaManager::OnPlayerChanged().Raise();
    EXPECT_EQ(tower->Save().DifficultySnapshot, begun) << "also after the next start";
    auto& chapter = const_cast<TowerModeChapterData&>(tower->GetCurrentChapterData());
    // The ranges overlap: 1500 lies in the second and the third and gets tier 2, so the later one
    // counts. 5000 lies in none and falls back to tier 0.
    chapter.RewardTiers = {{0, 1000}, {1000, 2000}, {1500, 3000}};
    const auto pay = [](double amount) { return TowerModeReward{{{ItemNames::Diamonds, amount, 0}}}; };
    Floors()[4].LevelRewards = {pay(1), pay(2)};
    Floors()[9].LevelRewards = {};
    const std::pair<double, int> tiers[] = {{900, 0}, {1000, 1}, {1500, 2}, {5000, 0}};
    for (const auto& [power, tier] : tiers) {
        tower->Save().DifficultySnapshot = power;
        EXPECT_EQ(tower->GetTier(), tier) << power;
    }
    tower->Save().DifficultySnapshot = 1500;
    const auto all = tower->GetAllRewardsInCheckpoints();
    // The snapshot of 1500 gives tier 2, but floor 4 has only entries for the tiers 0 and 1, so
    // the last one pays: 2 diamonds.
    EXPECT_THAT(all.at(0), ElementsAre(PendingReward{ItemNames::Diamonds, 2, 0}));
    // Floor 9 has no rewards of its own and pays 100 blue coins instead; once these are out of
    // use, it pays 1 diamond.
    EXPECT_THAT(all.at(1), ElementsAre(PendingReward{ItemNames::BlueCoins, 100, 0}));
    GetWallet()->SetUse(ItemNames::BlueCoins, [] { return false; });
    EXPECT_THAT(tower->GetAllRewardsInCheckpoints().at(1),
                ElementsAre(PendingReward{ItemNames::Diamonds, 1, 0}));
}

TEST_F(TowerModeServiceTest, OnlyTheEventThatRunsGrantsTickets) {
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    tower->TicketSubService()->SetInitialAmountOfTicket({}, false);
    EXPECT_EQ(Tickets(), 10);
    EXPECT_TRUE(tower->RefreshNotifPill());
    // Keeps the old value while the tower counts as climbed, since the tests of tickets below need
    // an unfinished one.
    const int best = std::exchange(tower->Save().BestFloorReached, 14);
    EXPECT_FALSE(tower->RefreshNotifPill()) << "there is nothing left to climb";
    tower->Save().BestFloorReached = best;
    // The next event uses the same timer.
    tower->Activate({"tower", Realtime::UtcNow() + TimeSpan::FromDays(2)});
    tower->TicketSubService()->SetInitialAmountOfTicket({}, false);
    // Completes the timer at once instead of waiting for it. One grant lifts 10 tickets to 15; if
    // the first event still listened to the shared timer too, there would be a second grant.
    Timer::TryGet("TowerModeRestoreTimer")->Complete();
    EXPECT_EQ(Tickets(), 15);
    tower->Deactivate();
    // The timer outlives the event, but its end grants nothing any more.
    Timer::TryGet("TowerModeRestoreTimer")->Complete();
    EXPECT_EQ(Tickets(), 15);
}

TEST_F(TowerModeServiceTest, APhoneThatSleepsOverTheEndOfTheEventGetsNoMoreTicketsThanAClosedOne) {
    FeatureInstance instance;
    instance.ContainerId = "tower-77";
    instance.TimingData = {0, -3600};
    // Closes the fixture's tower, which would last a day, so that the event of one hour is the
    // only one.
    tower->TowerModeInstanceHandle().SetInactive();
    tower->TowerModeInstanceHandle().SetActive(std::make_shared<TowerModeInstance>(
        instance, nullptr, R"({"Tiers": [1], "Tracks": [{"ID": "free"}]})"));
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    tower->TicketSubService()->SetInitialAmountOfTicket({}, false);
    // Eight hours pass in one go, seven of them after the end of the event.
    Engine::Step(8 * 3600.0, 0.1);
    // Two more steps, so that a grant which comes only after the long one would be seen as well.
    for (int second = 0; second < 2; ++second) Engine::Step(1);
    EXPECT_EQ(Tickets(), 10);
}

TEST_F(TowerModeServiceTest, TicketsGrowSinceTheLastOneOfTheDeviceWhoseProgressCounts) {
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    tower->TicketSubService()->SetInitialAmountOfTicket({}, false);
    const auto before = [](int minutes) { return Realtime::UtcNow() - TimeSpan::FromMinutes(minutes); };
    // Without the old timer, what is due after the reload has to come from the saved time.
    BaseGameContext::Get<TimerManager>()->RemoveTimer("TowerModeRestoreTimer");
    tower->Save().UpdateLastTicketClaimedDataTime(before(20));
    const auto manager = NakamaManager::Instance();
    manager->SavePendingDataNow();
    // Written after the pending data was saved, so the two differ: 20 minutes in the saved
    // progress, 300 on the device.
    tower->Save().LastTimeTicketClaimed() = before(300).Ticks();  // what this device has had
    manager->Data()->Dispose();
    manager->ReloadGame();
    EXPECT_TRUE(StepUntil([] { return !NakamaManager::ReloadingGame() && Tickets() > 10; }));
    // At the default of 15 minutes a grant, 20 minutes are worth one, so 10 becomes 15. The 300
    // minutes of the device would be worth twenty.
    EXPECT_EQ(Tickets(), 15);
}

TEST_F(TowerModeServiceTest, FloorsWithoutHealthOrArmyAreNamedAndCanBePlayed) {
    const auto config = GetRemoteConfiguration<ABTowerModeDifficulty>();
    config->TowerModeNakamaConfigJson =
        R"({"Remote": {"TowerModeJson": {"Chapters": [{"Floors": [{"FloorIndex": 7, "TroopSetIndex": 99}]}]}}})";
    // Reads the text just set; the tower is then opened again so that it takes up the new floors.
    config->OnRead();
    OpenTower();
    EXPECT_EQ(tower->GetCurrentChapterData().PlayerStartingHealth, 10);
    // Floors are found by their place in the list, here 0, while the warnings name them by their
    // FloorIndex, 7.
    EXPECT_EQ(tower->GetFloorData(0).PortalHealthMultiplier, 1);
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "on floor 7"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "There is no TroopSetIndex 99 for floor 7"));
    // An unknown index still gives a troop set, so the floor has enemies to send.
    EXPECT_TRUE(tower->GetTroopSetSo(99));
}

TEST_F(TowerModeServiceTest, AConfigurationHasItsDefaults) {
    // Names a single field, so each of the other values below comes from the defaults.
    const auto config = ReadJson<TowerModeNakamaConfig>(R"({"Remote": {"CostInTickets": 7}})").Remote;
    EXPECT_EQ(config.CostInTickets, 7);
    EXPECT_EQ(config.GetMaxTicketCapping(), 60);
    EXPECT_EQ(config.GetRestoreTimeSpan(), TimeSpan::FromMinutes(15));
    EXPECT_THAT(config.TicketPrices, ElementsAre(50, 100, 150));
}

}  // namespace
}  // namespace ombrik
