/*
 * Follows a daily chest through its service, its popup and its slot in the lobby: runs fill a
 * progress that awards a chest, chests take slots, gems or videos pay for attempts at a better
 * one, opening pays out, and a new day empties the slots. The fixture unlocks the feature, fixes
 * the checkpoints and hands out the service with its config and save. Tests write to config and
 * save directly, and call `Refresh` where a changed reset time or number of slots has to take
 * effect. Those that depend on the reset first wait for the time source.
 */
#include "commerce/ads/AdConfigs.h"
#include "commerce/ads/RvPlacementService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/GameState.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/ui/Text.h"
#include "progression/chests/ChestConfigs.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/chests/DailyChestSlotView.h"
#include "progression/chests/RvDailyChest.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class DailyChestTest : public GameTest {
protected:
    DailyChestTest() {
        config->Enable = true;
        config->ChestCheckpointWaves = {4, 8, 12};
        GetFeatureUnlockerService()->StoreUnlock(DailyChestService::FEATURE_LOCK_ID);
        // Comes last, so that the service looks again with the config and the unlock already in
        // place.
        chests->Refresh();
    }
    // Grants one chest video for each ten seconds, a pause short enough for a test to sit out.
    // `OnRead` is called by hand because the JSON is written straight into the field.
    static void AllowVideos() {
        const auto videos = GetRemoteConfiguration<RvPlacementRemoteConfig>();
        videos->Enabled = true;
        videos->JsonConfig =
            R"({"placements": [{"id": "chest_upgrade_chip", "limits": {"max_per_period": 1, "period_ms": 10000}}]})";
        videos->OnRead();
    }
    // The loading of the main scene is what parts one run's progress from the next.
    void NextRun() { chests->OnBeforeSceneLoadAsync("MainScene").Forget(); }

    // These are initialized before the constructor's body, which already uses them, and after the
    // constructor of `GameTest`.
    Ref<DailyChestService> chests = GetDailyChestService();
    Ref<DailyChestConfig> config = GetRemoteConfiguration<DailyChestConfig>();
    Ref<DailyChestSave> save = GetData<DailyChestSave>();
};

TEST_F(DailyChestTest, RunsFillTheNextChestByTheirHighestCheckpoint) {
    const auto earn = [this](int waves, bool isWon) {
        chests->EarnChestProgress(waves, isWon);
        return chests->LastProgressResult();
    };
    // The checkpoints are 4, 8 and 12: three waves reach none, nine reach two of them and give 50
    // percent. Ten waves in the same run still have 8 as their highest, so nothing is added, not
    // even for the victory.
    EXPECT_EQ(earn(3, false).EarnedProgress, 0);
    EXPECT_EQ(earn(9, false).NewProgress, 50);
    const auto afterRevive = earn(10, true);
    EXPECT_EQ(afterRevive.NewProgress, 50);
    EXPECT_EQ(afterRevive.EarnedProgress, 0);

    NextRun();
    // One checkpoint would give more than the 20 percent that are missing, so only those 20 are
    // earned and the chest is full.
    save->ChestProgressPercent = 80;
    const auto last = earn(4, false);
    EXPECT_EQ(last.EarnedProgress, 20);
    EXPECT_TRUE(last.ChestAwarded);
    NextRun();
    EXPECT_EQ(chests->LastProgressResult().EarnedProgress, 0) << "it belongs to the run before";

    // The award outlives the change of run; the claim then puts the chest into slot 0 and sets the
    // progress back to 0.
    chests->ClaimChestProgress();
    EXPECT_EQ(chests->GetFirstChest(), 0);
    EXPECT_EQ(chests->ChestProgressPercent(), 0);
}

TEST_F(DailyChestTest, ALostLevelKeepsItsChestsAndTheirGems) {
    RewardSystem& rewards = GetItemService()->Reward();
    for (const ItemNames found :
         {ItemNames::ChestWood, ItemNames::Diamonds, chests->Settings().UpgradeCurrency->Id})
        rewards.AddPending(found, 1, TransactionLocation::LevelWinningRewards);
    // All three rewards wait under the same location, so it is the item that decides: the chest
    // and the upgrade gem are taken back, the diamonds stay.
    chests->OnLevelLost();
    ASSERT_EQ(rewards.GetPendingRewards().size(), 1u);
    EXPECT_EQ(rewards.GetPendingRewards()[0].Id, ItemNames::Diamonds);
}

// Such as one of an offer, while the lobby shows none.
TEST_F(DailyChestTest, AChestFindsItsSlotFromAnEarlierSession) {
    NextRun();
    // The slots were set up while the feature was on. Switching it off afterwards must not keep a
    // claimed chest out of slot 0.
    config->Enable = false;
    GetItemService()->Reward().Claim(ItemNames::ChestSteel, 1, TransactionLocation::Packs);
    EXPECT_EQ(chests->GetFirstChest(), 0);
}

TEST_F(DailyChestTest, AChestBecomesABetterOneAndIsOpenedOnce) {
    GetData<GameParams>()->AnalyticsTracking = 30;  // coins grow with the level
    GetData<GameParams>()->Save();
    chests->EnsureHasChest();
    ASSERT_EQ(save->Slots[0].ChestItemId, ItemNames::ChestWood);
    EXPECT_TRUE(chests->CanDropUpgradeGems());
    EXPECT_EQ(chests->UpgradeChanceAtSlot(0), config->ChestsUpgradeRate[0]);
    // A rate of 1 makes each attempt succeed. Four steps lead from wood to gold, and there the
    // fifth fails in spite of the rate, as no better chest follows.
    chests->SetOverrideUpgradeRate(1);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(chests->UpgradeChestAtSlot(0), ChestUpgradeStatus::Succeed);
    EXPECT_EQ(chests->ChestAt(0)->Id(), ItemNames::ChestGold);
    EXPECT_EQ(chests->UpgradeChestAtSlot(0), ChestUpgradeStatus::Fail);
    const auto coins = [&] { return chests->ChestAt(0)->Content()->Drops.at(0)->GetDropRange(); };
    // What the chest promises is compared before and after `Refresh`, because a player who has
    // seen the range must find the same one later.
    const DropRange promised = coins();
    chests->Refresh();
    EXPECT_EQ(coins(), promised) << "as after a restart";
    GetWallet()->Add(ItemNames::BossGem, 100);
    EXPECT_FALSE(chests->CanDropUpgradeGems()) << "they would be of no use";

    EXPECT_FALSE(chests->OpenChest(0, TransactionLocation::DailyChestOpen).empty());
    // A second opening pays nothing. The opened chest goes on occupying slot 0, which is why the
    // next empty one is 1.
    EXPECT_TRUE(chests->OpenChest(0, TransactionLocation::DailyChestOpen).empty());
    EXPECT_EQ(chests->GetEmptySlot(), 1);
}

TEST_F(DailyChestTest, AChestThatIsShakenTwiceInARowStandsUprightAgain) {
    chests->EnsureHasChest();
    GetItemService()->Reward().Claim(ItemNames::BossGem, 2, TransactionLocation::Packs);
    // Both attempts have to fail, so that the chest stays the same one and is only shaken.
    chests->SetOverrideUpgradeRate(0);
    Popup::New<DailyChestPopup>().OnOpen([](DailyChestPopup& popup) { popup.Initialize(0); });
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<DailyChestPopup>()); }));
    const auto popup = Popup::TryGetActive<DailyChestPopup>();
    const auto chest = popup->Owner()->FindBelow("ChestIcon");
    const Quaternion upright = chest->LocalRotation();
    for (int attempt = 0; attempt < 2; ++attempt) {
        popup->UpgradeViews()[attempt]->Owner()->GetComponentInChildren<PurchaseButton>()->Purchase();
        // 18 frames are 0.3 seconds, so the second attempt follows closely on the first. A shake
        // that took the angle of that moment for its rest position would leave the chest askew.
        for (int frame = 0; frame < 18; ++frame) Engine::Step(1.0 / 60);
    }
    // Both gems are gone, so both attempts were really made; without this the check of the
    // rotation could pass with no shake at all.
    EXPECT_EQ(chests->GetUpgradeTransaction(0)->Currency()->Amount(), 0);
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    EXPECT_EQ(chest->LocalRotation(), upright);
}

TEST_F(DailyChestTest, AGemBuysAnAttemptInThePopupThatOpensTheChest) {
    const auto slot = Instantiate(Assets::Load<DailyChestSlotView>("lobby/ChestSlot"));
    std::vector<ToolTipType> hints;
    slot->Initialize(0, [&](ToolTipType type, const RectTransform&) { hints.push_back(type); });
    // The slot is still empty, so this click gives the first of the two hints that are compared at
    // the end.
    slot->OnClick();
    chests->EnsureHasChest();
    slot->UpdateView();
    const auto isMarked = [&] { return slot->Owner()->Find("ChestWithUpgradeAvailable")->IsActive(); };
    EXPECT_FALSE(isMarked());
    // No `UpdateView` follows: the slot has to notice the new gem by itself.
    GetItemService()->Reward().Claim(ItemNames::BossGem, 1, TransactionLocation::Packs);
    EXPECT_TRUE(isMarked());
    chests->SetOverrideUpgradeRate(1);
    slot->OnClick();
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<DailyChestPopup>()); }));
    const auto popup = Popup::TryGetActive<DailyChestPopup>();
    // Presses each purchase button that the popup shows, though a single gem pays for only one
    // attempt, and then gives the animation a second to end.
    const auto buy = [&] {
        for (const auto& button : popup->Owner()->GetComponentsInChildren<PurchaseButton>())
            button->Purchase();
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    };
    buy();
    EXPECT_EQ(save->Slots[0].ChestItemId, ItemNames::ChestSteel);
    EXPECT_EQ(popup->Owner()->FindBelow("ChestName")->GetComponent<Text>()->GetText(),
              GetItemService()->Get(ItemNames::ChestSteel)->Name());
    EXPECT_FALSE(isMarked());
    buy();
    EXPECT_EQ(save->Slots[0].ChestItemId, ItemNames::ChestSteel) << "there is no gem left";

    AllowVideos();
    // At a rate of 0 no paid attempt can succeed, so the step from steel to bronze below has to
    // come from the video. `Initialize` makes the popup take up the videos that are now allowed.
    chests->SetOverrideUpgradeRate(0);
    popup->Initialize(0);
    // The first attempt was paid by gem, so the second is next and shows the video in place of its
    // purchase button.
    EXPECT_TRUE(popup->Owner()->FindBelow("Upgrade2")->Find("WatchVideo")->IsActive());
    EXPECT_FALSE(popup->Owner()->FindBelow("Upgrade2")->GetComponentInChildren<PurchaseButton>());
    popup->UpgradeViews()[1]->Video->WatchVideo();
    EXPECT_TRUE(StepUntil([&] { return save->Slots[0].ChestItemId == ItemNames::ChestBronze; }));
    EXPECT_EQ(chests->UpgradeChanceAtSlot(0), 0) << "only the video was certain to help";
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    const auto offers = [&] {
        return std::ranges::count_if(popup->UpgradeViews(),
                                     [](const auto& each) { return each->Video->IsShown(); });
    };
    // The single video that `AllowVideos` grants for ten seconds has just been watched.
    EXPECT_EQ(offers(), 0) << "they rest";
    buy();
    // One attempt went by gem and one by video, while presses without a gem used up none. So the
    // next attempt is the third, at index 2.
    EXPECT_EQ(popup->Owner()->FindBelow("ToolTip")->Position().X,
              popup->UpgradeViews()[2]->Owner()->Position().X)
        << "the hint belongs to the next attempt";
    EXPECT_TRUE(StepUntil([&] { return offers() > 0; }));
    EXPECT_EQ(offers(), 1) << "only for the next attempt";
    EXPECT_TRUE(popup->UpgradeViews()[2]->Video->IsShown());
    // Uses up the video that has just come back. The popup is then set up twice, first without a
    // gem and then with one; a wait begun by the first setup must not bring up an offer after the
    // second.
    GetRvPlacementService()->IncreaseRvCounter(RvPlacementService::PLACEMENT_CHEST_UPGRADE_CHIP_KEY);
    for (const int gems : {0, 1}) {
        GetWallet()->Add(ItemNames::BossGem, gems);
        popup->Initialize(0);
    }
    // Twelve seconds are longer than the pause of ten, so the video itself would be available
    // again.
    for (int second = 0; second < 12; ++second) Engine::Step(1);
    EXPECT_EQ(offers(), 0) << "he has a gem";
    // Opened twice, as by a double press. The chest must end up consumed, and the check of the log
    // below allows no error.
    popup->OpenChest();
    popup->OpenChest();
    EXPECT_EQ(save->Slots[0].Status, SlotStatus::Consumed);
    // The slot now holds an opened chest, so this click gives the other hint, the one about the
    // timer.
    slot->OnClick();
    EXPECT_THAT(hints, testing::ElementsAre(ToolTipType::PLAY_TO_EARN, ToolTipType::REFRESH_TIMER));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(DailyChestTest, ChestsWithoutASlotOpenAtOnceAndEachDayBeginsWithEmptyOnes) {
    const auto claim = [](int amount) {
        GetItemService()->Reward().Claim(ItemNames::ChestWood, amount, TransactionLocation::Packs);
        return GetWallet()->GetAmount(ItemNames::BlueCoins);
    };
    const double before = GetWallet()->GetAmount(ItemNames::BlueCoins);
    // Three chests find free slots and stay closed, so no coins are paid.
    EXPECT_EQ(claim(3), before);
    GamePhase::Set(GameState::Combat);  // the store has answered late
    int opened = 0;
    ScopedConnection payments =
        GetWallet()->GetOnAmountChanged(ItemNames::BlueCoins).Add([&](double) { ++opened; });
    // One of the two takes the last free slot, as 3 + 1 = 4. The other is opened on the spot and
    // pays its coins in a single change of the wallet, which `opened` counts.
    EXPECT_GT(claim(2), before);
    EXPECT_EQ(opened, 1) << "the other one has found a slot";
    // Ends the counting before more chests pay coins.
    payments = {};
    // A second of combat passes without a popup; the opening animation is held back until the
    // state is `Pregame`.
    for (int frame = 0; frame < 10; ++frame) Engine::Step(0.1);
    EXPECT_TRUE(PopupSystem::Current()->IsEmpty()) << "the fight would go on behind them";
    GamePhase::Set(GameState::Pregame);
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<MultiChestOpenAnimationPopup>()); }));
    EXPECT_FALSE(chests->HasAvailableSlot());
    const auto counter = MakeObject(R"({"use": "ui/Counter", "currency": "items/BlueCoins"})")
                             ->FindBelow("Amount")
                             ->GetComponent<Text>();
    const std::string coins = counter->GetText();
    // The slots are full, so both chests open at once, yet the counter on the screen must not run
    // ahead of the icons that fly to it.
    claim(2);
    EXPECT_EQ(counter->GetText(), coins) << "it waits for their icons";
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    // Leaves an opened chest among the closed ones, so that the reset has both kinds to clear.
    chests->OpenChest(0, TransactionLocation::DailyChestOpen);
    const DateTime now = Realtime::UtcNow();
    // Hours from now to the saved reset, and to the one expected after `Refresh`. A reset that is
    // 26 hours late moves on by whole days, -26 + 48 = 22, and so keeps its time of day; one 5
    // hours ahead stays; one 9000 hours ahead is cut to 24. Only the first pair begins with chests
    // to clear.
    const std::pair<int, int> hours[] = {
        {-26, 22}, {5, 5}, {9000, 24}};  // the last one comes from a clock that was far ahead
    for (const auto& [saved, expected] : hours) {
        save->NextReset = Timer::ToBinary(now + TimeSpan::FromHours(saved));
        chests->Refresh();
        EXPECT_EQ(chests->GetFirstChest(), -1);
        EXPECT_EQ(chests->GetEmptySlot(), 0);
        EXPECT_NEAR((Timer::FromBinary(save->NextReset) - now).TotalHours(), expected, 0.01) << saved;
    }
}

TEST_F(DailyChestTest, FewerSlotsKeepTheChestsThatNobodyHasOpened) {
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    GetItemService()->Reward().Claim(ItemNames::ChestWood, 3, TransactionLocation::Packs);
    GetItemService()->Reward().Claim(ItemNames::ChestSteel, 1, TransactionLocation::Packs);
    // Slots 0 to 3 hold wood, wood, wood and steel, and the second is opened. With a maximum of 2
    // only that one goes: three closed chests stay, although they exceed the maximum. Once another
    // is opened, two are left and the limit is met.
    chests->OpenChest(1, TransactionLocation::DailyChestOpen);
    config->SlotsMax = 2;
    // Reads the ID of the chest in each slot, so it works only while no slot is empty.
    const auto left = [&] {
        chests->Refresh();
        std::vector<ItemNames> ids;
        for (int slot = 0; slot < std::ssize(chests->Slots()); ++slot)
            ids.push_back(chests->ChestAt(slot)->Id());
        return ids;
    };
    EXPECT_THAT(left(),
                testing::ElementsAre(ItemNames::ChestWood, ItemNames::ChestWood, ItemNames::ChestSteel));
    chests->OpenChest(0, TransactionLocation::DailyChestOpen);
    EXPECT_THAT(left(), testing::ElementsAre(ItemNames::ChestWood, ItemNames::ChestSteel));
}

TEST_F(DailyChestTest, ANewDayTakesTheChestOutOfItsPopupAndNoGem) {
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    chests->EnsureHasChest();
    GetItemService()->Reward().Claim(ItemNames::BossGem, 1, TransactionLocation::Packs);
    const auto popup = Popup::New<DailyChestPopup>().Build();
    popup->Initialize(0);
    // Brings on the end of the day while the popup is open, so the chest that it shows is gone
    // after `Refresh`.
    chests->ResetTimer()->Complete();
    save->NextReset = 0;
    chests->Refresh();
    // Pressed before another frame has run, when the popup had no step in which to close. The gem
    // must not be spent on a chest that no longer exists.
    popup->Owner()->GetComponentInChildren<PurchaseButton>()->Purchase();
    EXPECT_EQ(chests->Settings().UpgradeCurrency->Amount(), 1);
    Engine::Step(1.0 / 60);
    // The popup may be destroyed or merely closed by now; both will do.
    EXPECT_FALSE(popup && popup->IsOpen());
}

TEST_F(DailyChestTest, ItsVideosComeBackAllTogetherAfterTheirPause) {
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    // Only switched on, without the limit of one video that `AllowVideos` sets.
    GetRemoteConfiguration<RvPlacementRemoteConfig>()->Enabled = true;
    const auto videos = GetRvPlacementService();
    const auto watchAll = [&] {
        int watched = 0;
        for (; videos->IsChestUpgradeChipRvAvailable(); ++watched)
            videos->IncreaseRvCounter(RvPlacementService::PLACEMENT_CHEST_UPGRADE_CHIP_KEY);
        return watched;
    };
    const int first = watchAll();
    // With a single video nobody could tell a joint return from one after another.
    EXPECT_GT(first, 1);
    Engine::Step(24 * 3600, 0.1);
    EXPECT_EQ(watchAll(), first);
}

TEST_F(DailyChestTest, AVideoForAChestThatANewDayTakesPaysItsGem) {
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    AllowVideos();
    chests->EnsureHasChest();
    const auto popup = Popup::New<DailyChestPopup>().Build();
    popup->Initialize(0);
    ASSERT_TRUE(popup->UpgradeViews()[0]->Video->IsShown());
    popup->UpgradeViews()[0]->Video->WatchVideo();
    // A reset time of 0 lies in the past, so `Refresh` takes the chest while its video is still to
    // be rewarded. The reward then has no chest to improve and arrives as one gem, some frames
    // later.
    save->NextReset = 0;
    chests->Refresh();
    EXPECT_TRUE(StepUntil([&] { return chests->Settings().UpgradeCurrency->Amount() == 1; }));
}

TEST_F(DailyChestTest, TheVictoryOnItsLevelBringsTheFirstChestAndNoneBefore) {
    // The fixture has already set the feature up, while this test has to begin before it is
    // reached.
    save->Slots.clear();
    GetData<UIUnlockSave>()->UIAsset.clear();
    GetData<GameParams>()->SceneOn = 1;
    std::string chestAfter;
    for (int levelNow = 0; levelNow < 4; ++levelNow) {  // it has gone up with the victory
        GetData<GameVariables>()->Level = levelNow;
        chests->EarnChestProgress(10, true);
        chestAfter += chests->GetFirstChest() < 0 ? "none " : "chest ";
    }
    EXPECT_EQ(chestAfter, "none none chest chest ");
    // Only the victory that led to level 2 brought a chest. At level 3 the same one is still in
    // slot 0, and no second has joined it.
    EXPECT_EQ(chests->GetEmptySlot(), 1);
}

TEST_F(DailyChestTest, TheNextRoundOfTheCampaignFillsChestsOnThatLevelToo) {
    GetData<GameParams>()->SceneOn = 1;
    // Scene and level are those at which the test above was given its first chest outright. With
    // `OverScene` set the run counts by checkpoints instead: nine waves pass 4 and 8, which makes
    // 50 percent.
    GetData<GameParams>()->OverScene = 6;
    GetData<GameVariables>()->Level = 2;
    EXPECT_THAT(chests->GetLevelDropInfos(), testing::IsEmpty());
    chests->EarnChestProgress(9, false);
    EXPECT_EQ(chests->ChestProgressPercent(), 50);
}

}  // namespace
}  // namespace ombrik
