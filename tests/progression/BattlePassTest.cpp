/*
 * Takes battle passes through their seasons and checks what they open, pay, sell and leave behind.
 * BeginSeason builds an instance from a JSON configuration and hands it to the feature handle,
 * whereupon the service offers a pass as "main". The tests then earn experience, let the store
 * deliver or let time pass, and compare the diamonds with the amount before. Wallet, saved
 * progress and popups outlive a season within a test, so a second season shows what is carried
 * over. The tower's pass at the end is built directly on the service and gets its progress from a
 * provider.
 */
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "liveops/FeatureInstancesManager.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Json.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "progression/battlepass/BattlePassProgress.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/BattlePasses.h"
#include "progression/battlepass/MainBattlePassInstance.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/battlepass/views/BattlePassRewardPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "sdk_bridge/Grindle.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// Item 2 is the diamonds that Gems counts. The free track pays 5 at the start, 10 at 100 points
// and nothing at 250; the premium one pays 100, 200 and 400. So 100 points are worth 15 free and
// 315 with the premium track, and 250 points are worth 715. Item 99999 doesn't exist on purpose:
// it has to be reported and skipped without losing the 10 beside it.
constexpr const char* ThreeTiers = R"({"Tiers": [0, 100, 250], "GracePeriodSeconds": 7200, "Tracks": [
    {"ID": "free", "Type": 0, "TrackRewards": [
        {"TierRewards": [{"Id": 2, "A": 5}]}, {"TierRewards": [{"Id": 99999, "A": 1}, {"Id": 2, "A": 10}]}, {}]},
    {"ID": "premium", "Type": 1, "TrackRewards": [
        {"TierRewards": [{"Id": 2, "A": 100}]}, {"TierRewards": [{"Id": 2, "A": 200}]}, {"TierRewards": [{"Id": 2, "A": 400}]}]}
]})";

class BattlePassTest : public GameTest {
protected:
    BattlePassTest() {
        // Waits until the season of the local server is there, and removes it.
        StepUntil([&] { return handle.Status() == FeatureStatus::Active; });
        service->Unregister("main");
        MainBattlePass::TierUnlocked().Add([this](bool isPaid, int tier, const std::string& id) {
            // An entry reads like "spring free 1": season, track and the index of the tier,
            // counted from 0.
            unlocked.push_back(id + (isPaid ? " paid " : " free ") + std::to_string(tier));
        });
    }
    // Starts a season that ends after so many seconds.
    void BeginSeason(const std::string& id, int seconds, const std::string& config = ThreeTiers) {
        // Ends the earlier season first, so that a season also starts afresh when its id has been
        // used before.
        handle.SetInactive();
        handle.SetActive(Season(id, seconds, config));
    }
    static std::shared_ptr<MainBattlePassInstance> Season(const std::string& id, int seconds,
                                                          const std::string& config = ThreeTiers) {
        FeatureInstance instance;
        instance.ContainerId = id;
        // The second number counts the seconds since the end, hence the minus: 86400 becomes
        // -86400, a day to go, and -1 becomes 1, which is already over.
        instance.TimingData = {0, -seconds};
        return std::make_shared<MainBattlePassInstance>(instance, nullptr, config);
    }
    // Looked up on each call, because every season brings another pass object and a kept reference
    // goes empty.
    Ref<ABattlePass> Pass() const { return service->Get("main"); }
    static double Gems() { return GetWallet()->GetAmount(ItemNames::Diamonds); }
    static void EarnXP(double amount) {
        GetItemService()->Reward().Claim(ItemNames::BattlePassXP, amount,
                                         TransactionLocation::MainBattlePassXPGrant);
    }
    // Acts as the store that hands over a paid product. True means that the game has taken it;
    // after false the store keeps it and may deliver it again.
    static bool Deliver(const std::string& transaction, bool isRestored = false) {
        ProductReceivedInfo product;
        product.ProductId = "com.ombrik.pass.main";
        product.ProductType = PurchaseProductType::Consumable;
        product.TransactionID = transaction;
        product.IsRestorationPurchase = isRestored;
        return IAPPurchaseHandler().OnPurchaseComplete(product);
    }

    Ref<BattlePassService> service = GetBattlePassService();
    // This is the manager's own handle and not a copy, so the service notices what a test sets on
    // it.
    FeatureHandle<MainBattlePassInstance>& handle =
        NakamaManager::Instance()->FeatureInstancesManager()->Get<MainBattlePassInstance>();
    std::vector<std::string> unlocked;
};

TEST_F(BattlePassTest, TiersOpenWithTheSeasonsExperienceAndPayOnce) {
    EarnXP(50);  // without a season
    BeginSeason("spring", 86400);
    // The 50 points earned without a season aren't kept for this one, unlike the pending ones in
    // the next test.
    EXPECT_EQ(Pass()->GetProgress(), 0);
    EarnXP(99);
    EXPECT_EQ(Pass()->GetTierProgress(), 0);
    // Experience goes into the pass and doesn't pile up in the wallet.
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::BattlePassXP), 0);
    EarnXP(1);
    // The hundredth point opens tier 1. The premium track is told of it too, though nobody has
    // bought it. Tier 0 is open from the start and isn't told.
    EXPECT_THAT(unlocked, ElementsAre("spring free 1", "spring paid 1"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "unknown item 99999"));

    const auto badge = MakeObject(R"({"use": "lobby/RoundButton", "lock": "MainBattlePassUnlock",
        "BattlePassOpener": {"accessButton": "AccessControlButton", "notificationPill": "Notif",
                             "featureLocker": "LevelFeatureLocker"}})")
                           ->FindBelow("Notif");
    EXPECT_TRUE(badge->IsActive());
    const double before = Gems();
    const auto claimed = Pass()->ClaimAllAvailableRewards();
    // 5 of the first tier and 10 of the second.
    EXPECT_EQ(Gems(), before + 15);
    // The second entry shows what the premium track would have given, one reward for each of the
    // two open tiers. It is only shown and not paid.
    EXPECT_TRUE(claimed.at(1).IsPreview);
    EXPECT_EQ(claimed.at(1).Rewards.size(), 2u);
    EXPECT_FALSE(Pass()->HasUnclaimedRewards());
    EXPECT_FALSE(badge->IsActive());
    Pass()->ClaimAllAvailableRewards();
    EarnXP(1000);  // the last tier of the free track is empty
    // The badge lights up for the new tier although its free part is empty, and claiming it adds
    // nothing to the 15.
    EXPECT_TRUE(badge->IsActive());
    Pass()->ClaimAllAvailableRewards();
    EXPECT_EQ(Gems(), before + 15);
}

// The lobby may pay a run before the server has told of the season, or without a connection.
TEST_F(BattlePassTest, TheExperienceOfARunWaitsForItsSeason) {
    RewardSystem& rewards = GetItemService()->Reward();
    rewards.AddPending(ItemNames::BattlePassXP, 13, TransactionLocation::MainBattlePassXPGrant);
    rewards.AddPending(ItemNames::Diamonds, 5, TransactionLocation::LevelWinningRewards);
    const double before = Gems();
    rewards.ClaimPendingRewards(true);
    // The diamonds are paid at once, while the experience stays pending because no season can take
    // it.
    EXPECT_EQ(Gems(), before + 5);
    // Handling the rewards of another run mustn't drop or change the 13 points that still wait.
    rewards.MultiplyPendingRewards(1, TransactionLocation::RVMultiplyEarnings);  // those of the next run
    constexpr int isOver = -1;
    BeginSeason("winter", isOver);
    rewards.ClaimPendingRewards(true);
    // A season that is over doesn't take the points, and they aren't lost to it either.
    EXPECT_EQ(Pass()->GetProgress(), 0);
    BeginSeason("spring", 86400);
    // The start of the season is enough to pay them; nobody has to claim again.
    EXPECT_EQ(Pass()->GetProgress(), 13);
    EXPECT_FALSE(rewards.HasPendingRewards());
}

TEST_F(BattlePassTest, ARandomGearIsShownAsTheOneThatWasDrawn) {
    BeginSeason("spring", 86400, R"({"Tiers": [0], "Tracks": [{"ID": "free", "TrackRewards": [
        {"TierRewards": [{"Id": 173, "A": 1}]}]}]})");
    const auto& gears = GetGearService()->Inventory();
    const int before = gears.Count();
    const auto claimed = Pass()->ClaimAllAvailableRewards();
    ASSERT_EQ(gears.Count(), before + 1);
    // The inventory is a live reference and the new gear is appended, so it stands at the old
    // count. The claim has to name that gear, not the 173 of the configuration.
    EXPECT_EQ(claimed.at(0).Rewards.at(0).Id, gears[before]->Id());
}

TEST_F(BattlePassTest, GivesGemsInPlaceOfFoodThatNobodyNeeds) {
    BeginSeason("spring", 86400, R"({"Tiers": [0], "Tracks": [{"ID": "free", "TrackRewards": [
        {"TierRewards": [{"Id": "GearRandomDummyRare", "A": 3}, {"Id": "BlueCoins", "A": 7}]}]}]})");
    // Peeks afresh each time, since the replacement depends on whether the item is of use at that
    // moment.
    const auto open = [&] { return Pass()->PeekUnclaimedRewards().at(0).Rewards; };
    EXPECT_EQ(open().at(0).Id, ItemNames::GearRandomDummyRare);
    // From here on the item counts as useless, and the open reward turns into diamonds before it
    // is claimed.
    GetWallet()->SetUse(ItemNames::GearRandomDummyRare, [] { return false; });
    EXPECT_EQ(open().at(0).Id, ItemNames::Diamonds);
    const double gems = open().at(0).Amount, before = Gems();
    Pass()->ClaimAllAvailableRewards();
    // The exchange isn't one for one: three pieces bring more than three diamonds.
    EXPECT_GT(gems, 3);
    // What was shown is exactly what is paid.
    EXPECT_EQ(Gems(), before + gems);
}

TEST_F(BattlePassTest, WhoBuysThePassWhereItIsOfferedSeesWhichGearWasDrawn) {
    BeginSeason("spring", 86400, R"({"Tiers": [0], "GracePeriodSeconds": 0, "Tracks": [
        {"ID": "free", "Type": 0, "TrackRewards": [{"TierRewards": [{"Id": 2, "A": 5}]}]},
        {"ID": "premium", "Type": 1, "TrackRewards": [{"TierRewards": [{"Id": 173, "A": 1}]}]}]})");
    // Claims the free reward and shows it together with the offer of the premium track.
    BattlePassRewardPopup::ClaimAndShow(Pass());
    Engine::Step(1.0 / 60);
    const auto offer = Popup::TryGetActive<MainBattlePassPopup>();
    ASSERT_TRUE(offer);
    EXPECT_TRUE(Deliver("a"));  // for a press in an earlier window
    Engine::Step(1.0 / 60);
    EXPECT_FALSE(offer->Owner()->GetComponentInChildren<PurchaseButton>());
    const auto& gears = GetGearService()->Inventory();
    const auto shown = offer->Owner()->GetComponentsInChildren<RewardView>();
    EXPECT_EQ(shown.size(), 2u) << "a free one and a paid one";
    // The newest gear is the last in the inventory. The popup must show that one and not a
    // placeholder for a random gear.
    EXPECT_TRUE(std::ranges::any_of(shown, [&](const auto& view) {
        return view->ItemView()->ItemSO()->Id == gears[gears.Count() - 1]->Id();
    }));
}

TEST_F(BattlePassTest, WhatWasBoughtIsOpenWheneverTheStoreDelivers) {
    EXPECT_FALSE(Deliver("a")) << "without a pass the store keeps it";
    BeginSeason("spring", 86400);
    EarnXP(100);
    const auto hub = Pass()->OpenHubPopup();
    const auto price = hub->Owner()->GetComponentInChildren<PurchaseButton>();
    ASSERT_TRUE(price);
    // A restored purchase doesn't open the premium track of the present season.
    Deliver("earlier", true);
    EXPECT_FALSE(Pass()->IsPremiumBought()) << "it was that of another season";
    EXPECT_TRUE(Deliver("a"));
    Engine::Step(1.0 / 60);
    EXPECT_FALSE(price->Owner()->IsActive()) << "of an answer to an earlier press";
    // The store may deliver the same transaction twice. It is confirmed again, but the track is
    // bought only once, as the saved list shows.
    EXPECT_TRUE(Deliver("a"));
    // A second transaction can't buy what is already bought, so the store has to keep it.
    EXPECT_FALSE(Deliver("b")) << "it is for the next season";
    EXPECT_THAT(Pass()->Save().PurchasedTracks, ElementsAre("premium"));
    const double before = Gems();
    Pass()->ClaimAllAvailableRewards();
    // 5 + 10 of the free track and 100 + 200 of the premium one.
    EXPECT_EQ(Gems(), before + 315);
}

TEST_F(BattlePassTest, APassThatIsOverTakesNoMoney) {
    BeginSeason("spring", 600);
    // With 600 seconds left the season is already within its 7200 seconds of grace, where no
    // experience is earned. So the points are added to the pass directly.
    Pass().As<MainBattlePass>()->AddProgress(100);
    BattlePassRewardPopup::ClaimAndShow(Pass());
    Engine::Step(1.0 / 60);
    const auto price =
        Popup::TryGetActive<MainBattlePassPopup>()->Owner()->GetComponentInChildren<PurchaseButton>(true);
    EXPECT_TRUE(price->Owner()->IsActive());
    // A single step of 700 seconds goes past the 600 that were left, with no frame in between for
    // the page to notice.
    Engine::Step(700, 0.1);  // asleep
    EXPECT_FALSE(Deliver("a")) << "what was paid just before is for the next season";
    EXPECT_TRUE(StepUntil([&] { return !price->Owner()->IsActive(); }));
    BeginSeason("summer", 86400);
    // The same transaction that was refused before is taken now, so the money isn't lost.
    EXPECT_TRUE(Deliver("a"));
    EXPECT_TRUE(Pass()->IsPremiumBought());
}

TEST_F(BattlePassTest, NobodyPaysForASingleTierInTheLastDaysOfASeason) {
    BeginSeason("spring", 3 * 3600);  // its last two hours are only for claiming
    const auto price = Pass()->OpenHubPopup()->Owner()->GetComponentInChildren<PurchaseButton>();
    ASSERT_TRUE(price);
    // Three hours minus two of grace leave one hour in which the pass is sold. Nothing has been
    // earned, so only the first tier is open, and then the grace phase doesn't sell the pass. With
    // 100 points it still does, as other tests here show.
    EXPECT_TRUE(StepUntil([&] { return service->GetPhase("main") == BattlePassPhase::Grace; }, 60));
    Engine::Step(1);
    EXPECT_FALSE(price->Owner()->IsActive()) << "though its page is open";
    Grindle::Purchase(Bundle("com.ombrik.pass.main"));  // it was paid just before
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
    // The purchase arrives too late for this season and stays with the store.
    EXPECT_FALSE(Pass()->IsPremiumBought());
    BeginSeason("summer", 86400);
    // The new season gets it without another purchase.
    EXPECT_TRUE(StepUntil([&] { return Pass()->IsPremiumBought(); }));
}

TEST_F(BattlePassTest, ASeasonRunsHasItsGraceAndMakesRoomForTheNextOne) {
    GetFeatureUnlockerService()->StoreUnlock(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID);
    int changes = 0;
    service->OnPhaseChanged.Add([&] { ++changes; });
    struct Case {
        int SecondsLeft;
        BattlePassPhase Phase;
    };
    // The grace lasts 7200 seconds: 7400 left is just before it, 7000 is within it, and at -100
    // the season has ended.
    for (const auto& [left, phase] : {Case{7400, BattlePassPhase::Active}, Case{7000, BattlePassPhase::Grace},
                                      Case{-100, BattlePassPhase::Inactive}}) {
        BeginSeason("season" + std::to_string(left), left);
        EXPECT_EQ(service->GetPhase("main"), phase) << left;
        EXPECT_EQ(service->IsXPEarningAllowed(), phase == BattlePassPhase::Active) << left;
        EXPECT_EQ(service->TryGetPhaseEndUtc(Pass()).has_value(), phase != BattlePassPhase::Inactive);
        // Without any points there is nothing to sell in the grace phase, so only the active one
        // has a transaction.
        EXPECT_EQ(bool(Pass()->GetIAPTransaction()), phase == BattlePassPhase::Active);
    }
    EXPECT_GE(changes, 3);

    BeginSeason("spring", 86400);
    EarnXP(100);
    const auto spring = Pass();
    BeginSeason("summer", 86400);
    // The reference goes empty once its pass has been replaced.
    EXPECT_FALSE(spring);
    EXPECT_EQ(Pass()->GetProgress(), 0);
    BeginSeason("spring", 86400);
    // Progress is saved under the id of the season, so spring comes back with its 100 points
    // although summer ran in between.
    EXPECT_EQ(Pass()->GetProgress(), 100);
    const auto over = handle.Instance();
    // Replaces spring without ending it first, unlike BeginSeason.
    handle.SetActive(Season("autumn", 86400));  // began while the phone slept
    // Spring's end arrives late, when autumn already runs. It must close only its own pass.
    SaveHandler::TerminateLiveFeature(over->FeatureDefinition());
    ASSERT_TRUE(Pass());
    EXPECT_EQ(Pass()->GetProgress(), 0);
    SaveHandler::TerminateLiveFeature(handle.Instance()->FeatureDefinition());
    EXPECT_FALSE(Pass());
}

TEST_F(BattlePassTest, AConfigurationThatCannotWorkIsNoPass) {
    // The second text of each pair is part of the expected error and also serves as the id of the
    // season. Having no track at all counts the same as having a paid one first.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"Tiers": [], "Tracks": [{"ID": "free"}]})", "no tiers"},
        {R"({"Tiers": [5, 3], "Tracks": [{"ID": "free"}]})", "don't ascend"},
        {R"({"Tiers": [1]})", "first track isn't free"},
        {R"({"Tiers": [1], "Tracks": [{"ID": "premium", "Type": 1}]})", "first track isn't free"}};
    for (const auto& [config, error] : cases) {
        BeginSeason(error, 86400, config);
        EXPECT_FALSE(Pass()) << config;
        EXPECT_TRUE(log.Contains(LogLevel::Error, error)) << config;
    }
}

TEST_F(BattlePassTest, RewardsBeyondTheLastTierAreLeftOut) {
    BeginSeason("spring", 86400, R"({"Tiers": [0], "Tracks": [{"ID": "free", "TrackRewards": [
        {"TierRewards": [{"Id": 2, "A": 5}]}, {"TierRewards": [{"Id": 2, "A": 10}]}]}]})");
    // The second entry has no tier that could open it, so it is cut off while the pass itself
    // still works.
    EXPECT_EQ(Pass()->Config().Tracks.at(0).TrackRewards.size(), 1u);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "free has rewards for 2 tiers, but there are 1"));
}

TEST_F(BattlePassTest, ThePageClaimsOffersTheRestAndPaysWhatIsLeftWhenTheSeasonEnds) {
    const auto frames = [](int count) {
        while (count-- > 0) Engine::Step(1.0 / 60);
    };
    BeginSeason("spring", 86400);
    EarnXP(130);
    const double before = Gems();
    const auto hub = Pass()->OpenHubPopup();
    frames(3);
    // The text counts within the present tier: 130 - 100 = 30 of 250 - 100 = 150.
    EXPECT_EQ(hub->Owner()->FindBelow("Progress")->GetComponent<Text>()->GetText(), "30/150");
    hub->ClaimAllAvailableRewards();
    frames(3);
    // Only the free rewards of the two open tiers.
    EXPECT_EQ(Gems(), before + 15);
    const auto offer = Popup::TryGetActive<MainBattlePassPopup>();
    ASSERT_TRUE(offer);
    const auto price = hub->Owner()->GetComponentInChildren<PurchaseButton>();
    EXPECT_TRUE(price->Owner()->IsActive());
    EXPECT_TRUE(Deliver("a"));
    offer->OnPurchasePremiumPass(true);
    // The purchase pays the premium part of the same tiers, 100 + 200, without claiming the free
    // part again.
    EXPECT_EQ(Gems(), before + 315);
    EXPECT_FALSE(price->Owner()->IsActive()) << "nobody should buy it twice";
    offer->CollectAll();
    frames(3);
    EXPECT_FALSE(Popup::TryGetActive<RewardPopup>()) << "all of it was shown and claimed";
    // The amount on display may lag behind the real one while rewards fly in; at the end both have
    // to agree.
    EXPECT_EQ(GetWallet()->GetDisplayAmount(ItemNames::Diamonds), before + 315);
    // Makes 250 points, the last tier, so there is no next one to count towards.
    EarnXP(120);
    EXPECT_EQ(hub->Owner()->FindBelow("Progress")->GetComponent<Text>()->GetText(),
              Localization::GetTranslation("l_battle_pass_progress_max"));
    SaveHandler::TerminateLiveFeature(handle.Instance()->FeatureDefinition());
    // Ending the season pays the 400 that nobody has claimed, though no popup asks for it.
    EXPECT_EQ(Gems(), before + 715);
    frames(60);
    EXPECT_FALSE(Popup::TryGetActive<MainBattlePassHubPopup>());
    handle.SetFinished();
    EXPECT_FALSE(Pass()) << "it must not begin anew";
}

TEST_F(BattlePassTest, ASeasonIsPlayedThroughWhileItsPageIsOpen) {
    GetFeatureUnlockerService()->StoreUnlock(BattlePassService::MAIN_BP_UNLOCK_LOCK_ID);
    const auto wait = [](int minutes) {
        for (int i = 0; i < 60 * minutes; ++i) Engine::Step(1);
    };
    const double before = Gems();
    BeginSeason("spring", 3 * 3600);  // its last two hours are only for claiming
    Pass()->OpenHubPopup();
    const auto isOpen = [] { return bool(Popup::TryGetActive<MainBattlePassHubPopup>()); };
    // Half of the one hour before the grace phase.
    wait(30);
    const auto bar = [] {
        Engine::Step(0.1);
        const auto page = Popup::TryGetActive<MainBattlePassHubPopup>();
        return page->Owner()->FindBelow("Fill")->GetComponent<Image>()->FillAmount();
    };
    EarnXP(99);
    // The bar at 99 points is almost at the second tier. One point more reaches it, and the bar
    // mustn't jump back to empty, because it spans the whole row of tiers.
    const float almost = bar();
    EarnXP(1);
    EXPECT_NEAR(bar(), almost, 0.02) << "the next tier has only begun";
    EXPECT_EQ(service->GetPhase("main"), BattlePassPhase::Active);
    // Now 70 minutes have passed, and the grace phase began after 60.
    wait(40);
    EXPECT_EQ(service->GetPhase("main"), BattlePassPhase::Grace);
    EXPECT_FALSE(service->IsXPEarningAllowed());
    EXPECT_TRUE(isOpen());
    // With 100 points two tiers are open, so the pass is still sold in the grace phase.
    EXPECT_TRUE(Pass()->GetIAPTransaction());
    EXPECT_TRUE(Deliver("a"));
    Popup::TryGetActive<MainBattlePassHubPopup>()->ClaimAllAvailableRewards();
    EXPECT_EQ(Gems(), before + 315);
    // Ends at 190 minutes, after the 180 of the season, and the page has to close by itself.
    wait(120);
    EXPECT_EQ(service->GetPhase("main"), BattlePassPhase::Inactive);
    EXPECT_FALSE(isOpen());
    BeginSeason("summer", 3 * 3600);
    EXPECT_EQ(Pass()->GetProgress(), 0);
    Pass()->ClaimAllAvailableRewards();  // the first tier is open from the start; nothing of spring is left
    // The 315 of spring and 5 of summer's first free tier. The premium track isn't carried over,
    // or it would pay 100 more.
    EXPECT_EQ(Gems(), before + 320);
}

// When the event of the tower ends, unclaimed rewards are granted exactly once.
class Checkpoints : public IBattlePassProgressProvider {
public:
    int GetCurrentValue() const override { return Count; }
    // Setting this alone tells nobody; raise OnValueChanged afterwards.
    int Count = 0;
};

TEST_F(BattlePassTest, TheEndOfATowerPaysWhatWasLeftOnce) {
    const auto checkpoints = std::make_shared<Checkpoints>();
    const LiveFeatureDefinition event("tower-5", Realtime::UtcNow() + TimeSpan::FromDays(3));
    const auto config = ReadJson<BattlePassConfig>(
        R"({"Tiers": [1, 2], "Tracks": [{"ID": "free", "TrackRewards": [{"TierRewards": [{"Id": 2, "A": 5}]}, {"TierRewards": [{"Id": 2, "A": 10}]}]}]})");
    service->BuildTowerBattlePass(event, config, checkpoints);
    const auto pass = service->Get("tower");
    // Tiers are counted from 0, so index 1 is the second and last one, and index 2 has no value.
    EXPECT_EQ(service->GetTierValue("tower", 1), 2);
    EXPECT_EQ(service->GetTierValue("tower", 2), std::nullopt);
    EXPECT_FALSE(pass->HasUnclaimedRewards());
    checkpoints->Count = 1;
    checkpoints->OnValueChanged.Raise();
    EXPECT_TRUE(pass->HasUnclaimedRewards());

    // After a restart, the event may have another end, if the clock has changed.
    service->Unregister("tower");
    // The same event id with another end must lead to the same saved progress.
    service->BuildTowerBattlePass({"tower-5", event.EndDate + TimeSpan::FromDays(1)}, config, checkpoints);
    const double before = Gems();
    // Claims in the middle of the ending, when the service pays the rest itself. Together they
    // mustn't pay the 5 twice.
    service->OnPhaseChanged.Add([&] {
        if (pass) pass->ClaimAllAvailableRewards();  // an open popup may do this
    });
    // The pass is saved under its own name, the id of the event with "_battlepass", and with the
    // later end.
    LiveFeatureDefinition its("tower-5_battlepass", event.EndDate + TimeSpan::FromDays(1));
    SaveHandler::TerminateLiveFeature(its);
    EXPECT_EQ(Gems(), before + 5);
    EXPECT_FALSE(service->Get("tower"));

    // The clock was wrong, and the event hasn't ended.
    SaveHandler::CleanupSave();
    service->BuildTowerBattlePass(event, config, checkpoints);
    // The count is still 1, but that tier was paid at the end and isn't open for claiming again.
    EXPECT_FALSE(service->Get("tower")->HasUnclaimedRewards());
    checkpoints->Count = 2;
    checkpoints->OnValueChanged.Raise();
    service->Get("tower")->ClaimAllAvailableRewards();
    // Only the 10 of the second tier are added to the 5 paid before.
    EXPECT_EQ(Gems(), before + 15);
}

}  // namespace
}  // namespace ombrik
