/*
 * Runs offer packs through the whole game, from start and purchase to daily claims and expiry. A
 * test changes the config or the saved dates, acts through IOfferService, an open popup or the
 * purchase handler, and reads the result from the offer state, the wallet, the gears or the
 * widgets. Config, saves and context variables are shared and change in place, so the order of
 * steps within a test matters. Days pass either by stepping the engine or by moving saved dates
 * back. The test of remote values boots the game itself, because its backend must be in place
 * before the boot.
 */
#include "commerce/ads/RvPlacementService.h"
#include "commerce/offers/CustomizableOfferPopup.h"
#include "commerce/offers/OfferPackTabPopup.h"
#include "commerce/offers/OfferVariants.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/GameState.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/InfoPopup.h"
#include "items/ContextVariables.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "lobby/chain/LobbySequenceItems.h"
#include "persistence/local/SaveGameService.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/TextCase.h"
#include "platform/input/Input.h"
#include "platform/system/Device.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/layout/LayoutElement.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Content.h"
#include "tests/commerce/Minor.h"

namespace ombrik {
namespace {

constexpr OfferType Shade = OfferType::STARTER_SHADE;

// Starts each test with two features unlocked and, if it comes in time, a known real time. The
// result of that wait is not checked, so tests that can't do without the time source assert it
// themselves.
class OfferPacksTest : public GameTest {
protected:
    OfferPacksTest() {
        StepUntil([] { return Realtime::IsKnown(); }, 1);
        for (const char* lock : {"IAPShopDisplay", "BossesUnlock"}) GetData<UIUnlockSave>()->Unlock(lock);
    }

    // A reference into the save, not a copy: tests write dates through it, and IOfferService sees
    // them at its next call.
    static OfferPackSave& Save() { return GetData<IapOfferSave>()->Offers[Shade]; }
    // Reports a finished purchase straight to the handler, with no store or popup involved. The
    // transaction id is fixed, so a second call in one test would repeat the same transaction, not
    // report a new one.
    static void Buy() {
        ProductReceivedInfo product;
        product.ProductId = "com.ombrik.pack.shade";
        product.TransactionID = "a";
        IAPPurchaseHandler().OnPurchaseComplete(product);
    }
    // Counts in frames of 1/60 s, so Step(60) is one second. Tests use it where a popup needs a
    // few frames to react.
    static void Step(int frames) {
        while (frames-- > 0) Engine::Step(1.0 / 60);
    }
    // The live config: a change through this handle counts from the next question to
    // IOfferService, with no reload.
    static Ref<ABOfferPacks> Packs() { return ABOfferPacks::GetConfig(); }
};

// Takes one pack through its whole life with the same popup open: for sale, a cancelled purchase,
// a paid one, three daily claims, and then inactive.
TEST_F(OfferPacksTest, AStarterPackGivesSomethingOnEachOfItsDays) {
    Packs()->RevampStarterPackEnabled = false;
    EXPECT_FALSE(IOfferService::CanAutoShow(Shade));
    Packs()->RevampStarterPackEnabled = true;
    EXPECT_TRUE(IOfferService::CanAutoShow(Shade));
    IOfferService::StartOffer(Shade);
    bool isClosed = false;
    const auto popup = IOfferService::Open(Shade, [&] { isClosed = true; });
    ASSERT_TRUE(popup);
    EXPECT_FALSE(IOfferService::CanAutoShow(Shade)) << "once after each start";
    // A started pack is for sale for four days, 96 hours. The tolerance of 0.1 h leaves six
    // minutes for the time that the test itself takes.
    EXPECT_NEAR((*IOfferService::TryGetTimedOfferEnd(Shade) - Realtime::UtcNow()).TotalHours(), 96, 0.1);
    EXPECT_EQ(IOfferService::GetOfferState(Shade), OfferState::Purchasable);

    const int gears = GetGearService()->Inventory().Count();
    const auto view = popup->Owner()->GetComponentInChildren<IapOfferView>();
    view->Claim();
    EXPECT_EQ(GetGearService()->Inventory().Count(), gears) << "it isn't paid";
    const auto countdown = popup->Owner()->FindBelow("CountdownText");
    EXPECT_TRUE(countdown->IsActive());
    // The false marks a purchase that came to nothing. It is raised on the handler's static event,
    // so it needs no transaction, and the pack must stay for sale.
    IAPPurchaseHandler::OnPurchaseConcluded().Raise({.ProductId = "com.ombrik.pack.shade"}, false);
    EXPECT_EQ(IOfferService::GetOfferState(Shade), OfferState::Purchasable) << "it was cancelled";
    Buy();
    // The purchase came in past the popup, which gets one step to swap its countdown and price for
    // the claim.
    Engine::Step(0.1);
    EXPECT_FALSE(countdown->IsActive());
    EXPECT_FALSE(popup->Owner()->FindBelow("PurchaseButton")->IsActive())
        << "of an answer to an earlier press";
    Packs()->RevampStarterPackEnabled = false;  // purchases must survive this
    const auto days = view->Owner()->GetComponentsInChildren<IapOfferDailyView>();
    // On each pass the second Claim must change nothing, so the claimed amount equals the day: 1,
    // 2, 3. A day then goes by, which makes the next reward claimable, and the short step after it
    // lets the open popup catch up. After the third pass nothing is left and the pack is inactive.
    for (int day = 1; day <= 3; ++day) {
        EXPECT_EQ(IOfferService::GetOfferState(Shade), OfferState::Claimable);
        EXPECT_TRUE(days.at(day - 1)->Owner()->FindBelow("Highlight")->IsActive());
        view->Claim();
        view->Claim();
        EXPECT_EQ(IOfferService::GetClaimedAmount(Shade), day) << "one a day";
        Engine::Step(24 * 3600, 0.1);  // it stays open
        Engine::Step(0.1);
    }
    EXPECT_EQ(GetGearService()->Inventory().Count(), gears + 1);
    EXPECT_EQ(GetWallet()->GetAmount(ItemNames::Diamonds), 300);
    EXPECT_EQ(IOfferService::GetOfferState(Shade), OfferState::Inactive);
    // The flag belongs to the open popup, not to the offer: it stays set though the pack is used
    // up, and goes only after Close.
    EXPECT_TRUE(FlyingCurrencyService::Instance()->ForceSideInventory) << "the popup hides the counters";
    popup->Close();
    EXPECT_TRUE(isClosed);
    Engine::Step(0.1);
    EXPECT_FALSE(FlyingCurrencyService::Instance()->ForceSideInventory);
    // For a type like this one Open throws. A pyramid that just isn't available gives an empty
    // popup instead, so callers must tell the two cases apart.
    EXPECT_THROW(IOfferService::Open(OfferType::SPEED_X2, [] {}), OutOfRangeError);
}

// Checks the content against the config. The expectations in the loop don't stop it, so one run
// names every pack that lacks a tab or a product.
TEST_F(OfferPacksTest, EveryPackHasAProductAndATabInAPopup) {
    std::vector<OfferType> tabs{OfferType::CUSTOMIZABLE_OFFER};  // has a popup of its own
    for (const char* popup : {"RevampStarterPackPopup", "RankPyramidPopup", "SummonPyramidPopup"}) {
        // The tabs are read from the assets and not from an open popup, since that one can leave
        // tabs out, as it does for minors.
        const auto content = Assets::Load<SceneObject>(std::string("popups/") + popup);
        for (const auto& tab : content->GetComponentsInChildren<OfferPackTab>(true))
            tabs.push_back(tab->OfferType);
    }
    const auto packs = BaseGameContext::Get<OfferPackConfigService>();
    for (const OfferType type : packs->GetConfiguredOfferTypes()) {
        EXPECT_TRUE(std::ranges::count(tabs, type)) << NameOf(type) << " has no tab";
        EXPECT_TRUE(Grindle::GetProduct(packs->GetOfferConfig(type).ProductKey))
            << NameOf(type) << " has no product in assets/sdk/LocalSdk.json";
    }
}

TEST_F(OfferPacksTest, AStarterPackThatNobodyBoughtGoes) {
    Packs()->RevampStarterPackEnabled = true;
    IOfferService::StartOffer(Shade);
    EXPECT_TRUE(IOfferService::IsActive(Shade));
    const auto popup = IOfferService::Open(Shade, [] {})->Owner();
    const auto price = popup->GetComponentInChildren<PurchaseButton>();
    EXPECT_TRUE(price);
    Engine::Step(50 * 3600, 0.1);
    // A second start must not move the end. 50 + 47 = 97 hours is just past the 96 of the first
    // start; if this call began a new period, the pack would last until hour 146 and still be
    // active below.
    IOfferService::StartOffer(Shade);  // its button does so all the time
    Engine::Step(47 * 3600, 0.1);
    EXPECT_FALSE(IOfferService::IsActive(Shade));
    // The popup was opened before the end, so it has to notice the end by itself and take back the
    // price.
    EXPECT_FALSE(price->Owner()->IsActive()) << "its window is still open";
    EXPECT_EQ(popup->FindBelow("ClaimButton")->GetComponentInChildren<Text>()->GetText(), "Over");
}

// Covers saved dates that lie in the future, as a device clock set wrong leaves them. They must
// count as now at the latest, both for the sale and for the claims.
TEST_F(OfferPacksTest, AClockThatWasAYearAheadNeitherProlongsAnOfferNorHoldsBackWhatWasPaidFor) {
    Packs()->RevampStarterPackEnabled = true;
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    const DateTime nextYear = Realtime::UtcNow() + TimeSpan::FromDays(370);
    // Taken at its word, this date would put the end some 374 days away; the expected answer is 96
    // hours from now.
    Save().StartDate = nextYear;
    EXPECT_NEAR((*IOfferService::TryGetTimedOfferEnd(Shade) - Realtime::UtcNow()).TotalHours(), 96, 0.1);
    Save().PurchaseDate = nextYear;
    EXPECT_EQ(IOfferService::GetOfferState(Shade), OfferState::Claimable);
    // Replaces the whole entry, so the start date set above is gone too. With two days claimed the
    // third has to wait, but 24 hours from now, not from next year.
    Save() = {.ClaimedAmount = 2, .PurchaseDate = nextYear};
    EXPECT_NEAR((*IOfferService::GetCooldownEndTime(Shade) - Realtime::UtcNow()).TotalHours(), 24, 0.1);
}

TEST_F(OfferPacksTest, APyramidIsThereOnItsDaysAndBeginsAnew) {
    // Begins with Sunday so that the index equals the number of DayOfWeek; the calendars in the
    // config use the same lower-case names.
    constexpr const char* names[] = {"sunday",   "monday", "tuesday", "wednesday",
                                     "thursday", "friday", "saturday"};
    // The weekday is that of the player's local time, so the offset is added before the day is
    // taken from UTC.
    const DateTime now = Realtime::UtcNow() + Clock::LocalOffset(Realtime::UtcNow());
    const int today = static_cast<int>(now.DayOfWeek());
    // Only tomorrow is in the calendar, so nothing remains today. The modulo wraps the week: on
    // Saturday, 6, it gives (6 + 1) % 7 = 0, Sunday.
    Packs()->PyramidRankCalendar = {names[(today + 1) % 7]};
    EXPECT_EQ(IOfferService::GetRemainingUntilEndOfStreak(OfferType::RANK_PYRAMID_1), TimeSpan());
    Packs()->PyramidRankCalendar.push_back(names[today]);
    // Today and tomorrow form one streak, which ends at the second midnight from now. At 15:00
    // that is 48 - 15 = 33 hours.
    EXPECT_NEAR(IOfferService::GetRemainingUntilEndOfStreak(OfferType::RANK_PYRAMID_1).TotalHours(),
                48 - now.TimeOfDay().TotalHours(), 0.1);
    // With all seven days in the calendar the streak has no end, so the answer has to be capped at
    // a week.
    Packs()->PyramidRankCalendar.assign(std::begin(names), std::end(names));
    EXPECT_LE(IOfferService::GetRemainingUntilEndOfStreak(OfferType::RANK_PYRAMID_1).TotalDays(), 7);

    auto& save = GetData<IapOfferSave>()->Offers[OfferType::RANK_PYRAMID_1];
    // A purchase of 150 hours ago, over six days, with two of its three days claimed. What is
    // still owed must keep the old count from being cleared.
    save = {.ClaimedAmount = 2, .PurchaseDate = Realtime::UtcNow(), .StartDate = Realtime::UtcNow()};
    *save.StartDate -= TimeSpan::FromHours(150);
    *save.PurchaseDate -= TimeSpan::FromHours(150);
    EXPECT_EQ(IOfferService::GetClaimedAmount(OfferType::RANK_PYRAMID_1), 2) << "one day of it is still owed";
    save.ClaimedAmount = 3;
    // The snapshot holds the days as they were at the purchase and goes before the config: three
    // claimed of four leaves one owed. Without it the config's three days count, all are claimed,
    // and the pyramid begins anew with 0.
    save.RewardsSnapshot.emplace(4);
    EXPECT_EQ(IOfferService::GetClaimedAmount(OfferType::RANK_PYRAMID_1), 3)
        << "it had a day more when he paid";
    save.RewardsSnapshot.reset();
    EXPECT_EQ(IOfferService::GetClaimedAmount(OfferType::RANK_PYRAMID_1), 0);
    // A paid pack can be claimed at any later time.
    IOfferService::Purchase(OfferType::RANK_PYRAMID_1);
    *save.PurchaseDate -= TimeSpan::FromHours(500);
    *save.StartDate -= TimeSpan::FromHours(500);
    EXPECT_TRUE(IOfferService::TryGetPurchaseDate(OfferType::RANK_PYRAMID_1));
}

// Owning a pack and its being on sale are separate: an empty calendar shuts the popup to everybody
// but a player with a purchase to claim.
TEST_F(OfferPacksTest, WhoHasBoughtAPyramidCanClaimOnDaysWhenItIsNotForSale) {
    Packs()->PyramidRankCalendar = {};
    // A restored purchase must not grant the days again, unlike the fresh one further down, which
    // does open the popup.
    IAPPurchaseHandler().OnPurchaseComplete(
        {.ProductId = "com.ombrik.pack.rank.1", .TransactionID = "a", .IsRestorationPurchase = true});
    EXPECT_FALSE(IOfferService::TryGetPurchaseDate(OfferType::RANK_PYRAMID_1)) << "he had all of it long ago";
    EXPECT_FALSE(IOfferService::Open(OfferType::RANK_PYRAMID_1, [] {}));
    IOfferService::Purchase(OfferType::RANK_PYRAMID_1);
    const auto popup = IOfferService::Open(OfferType::RANK_PYRAMID_1, [] {});
    ASSERT_TRUE(popup);
    popup->Owner()->GetComponentInChildren<IapOfferView>()->Claim();
    EXPECT_EQ(IOfferService::GetClaimedAmount(OfferType::RANK_PYRAMID_1), 1);
}

// A purchase is started on one tab and answered when another is shown. The view must stay with the
// pack of the current tab.
TEST_F(OfferPacksTest, ALateAnswerOfTheStoreShowsNoPackUnderTheTabOfAnother) {
    Packs()->PyramidSummonCalendar = {"sunday",   "monday", "tuesday", "wednesday",
                                      "thursday", "friday", "saturday"};
    constexpr OfferType late = OfferType::SUMMON_PYRAMID_1, shown = OfferType::SUMMON_PYRAMID_2;
    // Bought beforehand, so that the second tab has something to claim when the late answer comes.
    IOfferService::Purchase(shown);
    const auto popup = IOfferService::Open(late, [] {});
    Step(60);
    popup->Owner()->FindBelow("PurchaseButton")->GetComponent<PurchaseButton>()->Purchase();
    popup->OpenTab(shown);
    // The pack can't be bought any more once the store's answer is in, so this waits for exactly
    // the moment that could upset the tabs.
    EXPECT_TRUE(StepUntil([] { return !IOfferService::CanPurchase(late); }));
    Step(3);
    // Claims whatever pack the view holds. Had the answer switched it to the other pack, the two
    // amounts below would be swapped.
    popup->Owner()->GetComponentInChildren<IapOfferView>()->Claim();
    EXPECT_EQ(IOfferService::GetClaimedAmount(late), 0);
    EXPECT_EQ(IOfferService::GetClaimedAmount(shown), 1);
}

TEST_F(OfferPacksTest, WhoHasClaimedMoreDaysThanThereAreGetsNothing) {
    constexpr OfferType pyramid = OfferType::RANK_PYRAMID_1;
    IOfferService::Purchase(pyramid);
    // Far beyond the pyramid's three days. Claim has to answer such a count with an empty list and
    // not look for a day 1001.
    GetData<IapOfferSave>()->Offers[pyramid].ClaimedAmount = 1000;
    EXPECT_FALSE(IOfferService::CanClaim(pyramid));
    EXPECT_TRUE(IOfferService::Claim(pyramid).empty());
}

// The player begins as an adult, buys, and becomes a minor in mid-test. Restrictions therefore
// have to reach packs that are already paid for, not just those on sale.
TEST_F(OfferPacksTest, MinorsSeeNothingThatTheyMayNotHave) {
    constexpr OfferType pyramid = OfferType::SUMMON_PYRAMID_1;
    Packs()->PyramidSummonCalendar = Packs()->PyramidRankCalendar = {
        "sunday", "monday", "tuesday", "wednesday", "thursday", "friday", "saturday"};
    EXPECT_TRUE(IOfferService::IsActive(OfferType::SUMMON_PYRAMID_2));
    IOfferService::Purchase(pyramid);
    const auto popup = IOfferService::Open(pyramid, [] {});
    const auto view = popup->Owner()->GetComponentInChildren<IapOfferView>();
    const auto shown = [&] { return view->Owner()->GetComponentsInChildren<RewardView>().size(); };
    EXPECT_EQ(shown(), 3u);

    MakePlayerAMinor();
    EXPECT_FALSE(IOfferService::IsActive(OfferType::SUMMON_PYRAMID_2)) << "nothing in it is for them";
    EXPECT_TRUE(IOfferService::IsActive(OfferType::RANK_PYRAMID_1));
    // Opened anew, because the tabs are to be those that a minor gets; the earlier popup was built
    // for an adult.
    const auto tabs = IOfferService::Open(pyramid, [] {})->Owner()->GetComponentsInChildren<OfferPackTab>();
    EXPECT_TRUE(std::ranges::none_of(
        tabs, [](const auto& tab) { return tab->OfferType == OfferType::SUMMON_PYRAMID_2; }));
    IOfferService::Purchase(Shade);
    EXPECT_EQ(IOfferService::GetRewards(Shade).back().size(), 1u) << "gems, but no token";
    // The purchase above has filled the snapshot, so it can be dereferenced. Its days are what the
    // view shows, whatever the config says.
    auto& days = *GetData<IapOfferSave>()->Offers[pyramid].RewardsSnapshot;
    // Of these three a minor sees just the diamonds, hence one reward view. When pop_back takes
    // that day away, nothing is left to show and the view hides itself.
    days = {{{"MysterySummonToken", 1}}, {{"BossGem", 5}}, {{"Diamonds", 5}}};
    view->Refresh(pyramid);
    EXPECT_EQ(shown(), 1u);
    days.pop_back();
    view->Refresh(pyramid);
    EXPECT_FALSE(view->Owner()->IsActive());

    const auto own = Popup::New<CustomizableOfferPopup>().Build();
    Step(3);
    const auto allowed = own->Owner()->GetComponentsInChildren<SelectableOfferItemView>();
    ASSERT_EQ(allowed.size(), 3u) << "of six";
    // Two picks fill the offer, so the third item is disabled. Pressing the first again takes it
    // back and frees a place.
    for (const int pick : {0, 1}) allowed[pick]->SelectPressed.Raise();
    EXPECT_EQ(allowed[2]->State(), SelectableItemState::Disabled);
    allowed[0]->SelectPressed.Raise();
    EXPECT_EQ(allowed[2]->State(), SelectableItemState::Deselected) << "he may change his mind";
    // Items that the player has no use for are left out as well. That takes two of the three
    // allowed ones away, and the next popup has a single choice.
    for (const int useless : {1, 2})
        GetWallet()->SetUse(allowed[useless]->Reward().Reward->Id, [] { return false; });
    own->Close();
    const auto last = Popup::New<CustomizableOfferPopup>().Build();
    Step(3);
    const auto choice = last->Owner()->GetComponentsInChildren<SelectableOfferItemView>();
    ASSERT_EQ(choice.size(), 1u);
    choice[0]->SelectPressed.Raise();
    // Two items can be picked as a rule, but with one on offer a single pick must be enough to
    // buy.
    EXPECT_TRUE(last->Owner()->GetComponentInChildren<PurchaseButton>()->IsPurchasable())
        << "there is nothing else to pick";
}

TEST_F(OfferPacksTest, OneOpensByItselfAfterAStartAlsoAfterADefeat) {
    auto& shown = GetContextVariables()->ShownOffers;
    // Acts out a fresh start for the list of shown offers, then runs the lobby step. The answer is
    // read without stepping the engine, so StartAsync has to record the offer before it first
    // waits.
    const auto opensByItself = [&] {
        shown.clear();
        std::make_shared<OfferSequenceItem>("Offer", Shade)->StartAsync().Forget();
        return shown.contains(Shade);
    };
    GetRvPlacementService()->CurrentLevel = 3;  // lost
    bool& hasRun = GetSaveGameService()->ResumeRunSave.HasPendingMatch;
    hasRun = true;
    EXPECT_FALSE(opensByItself()) << "right after the question for a run that still waits";
    hasRun = false;
    EXPECT_TRUE(opensByItself());
    PopupSystem::Current()->ActivePopups().back()->Close();
    // Clears what would hold this pack back by itself; the assertion below proves it. The refusal
    // after it can then come only from another offer having opened since the start.
    Save().SeenDate.reset();
    shown.clear();
    ASSERT_TRUE(IOfferService::CanAutoShow(Shade));
    EXPECT_FALSE(opensByItself()) << "one is enough";
}

// Its price lies where Play was.
TEST_F(OfferPacksTest, OneThatOpensByItselfIsNotBoughtByAHastyTap) {
    const auto question = Popup::New<InfoPopup>().Build();
    // Gives the popup that the lobby step opened, or an empty handle if it opened none.
    const auto open = [] {
        std::make_shared<OfferSequenceItem>("Offer", Shade)->StartAsync().Forget();
        return Popup::TryGetActive<OfferPackTabPopup>();
    };
    EXPECT_FALSE(open()) << "over a question";
    question->Close();
    Step(60);
    const auto price = open()->Owner()->FindBelow("PurchaseButton");
    int purchases = 0;
    const auto button = price->GetComponent<Button>();
    // The real handlers are taken off, so a tap is counted and starts no purchase.
    button->Clicked.RemoveAll();
    button->Clicked.Add([&] { ++purchases; });
    const auto tap = [&] {
        // Taps the screen at the button's centre instead of raising Clicked, so that a popup that
        // ignores early input is tested too.
        Input::Tap(RectTransform::Of(*price)->WorldRect().Center());
        Step(3);
    };
    // 36 frames are 0.6 s, and the tap then is ignored. It steps 3 frames itself, so after 12 more
    // the second tap comes at frame 51, 0.85 s, and counts. The delay must end between the two.
    Step(36);
    tap();
    EXPECT_EQ(purchases, 0);
    Step(12);
    tap();
    EXPECT_EQ(purchases, 1);
}

TEST_F(OfferPacksTest, OneThatWasClosedOpensByItselfOnlyWithSomethingNew) {
    // Forgets what was shown since the start, so the answer depends on the saved SeenDate and on
    // the offer's state.
    const auto mayOpenAfterAStart = [](OfferType type) {
        GetContextVariables()->ShownOffers.clear();
        return IOfferService::CanAutoShow(type);
    };
    Device::SetInternetReachable(false);
    EXPECT_FALSE(mayOpenAfterAStart(Shade)) << "nobody could sell it";
    Device::SetInternetReachable(true);
    EXPECT_TRUE(mayOpenAfterAStart(Shade));
    EXPECT_TRUE(mayOpenAfterAStart(OfferType::STARTER_JIRO));
    // Opening one starter pack marks the other tab of the popup as seen too, which is why both are
    // refused afterwards.
    IOfferService::Open(Shade, [] {})->Close();
    EXPECT_FALSE(mayOpenAfterAStart(Shade));
    EXPECT_FALSE(mayOpenAfterAStart(OfferType::STARTER_JIRO)) << "he has seen both of their tabs";
    *Save().SeenDate -= TimeSpan::FromHours(1);
    // SeenDate has just been moved an hour back, so the purchase is clearly newer than the last
    // look at the pack.
    Buy();
    EXPECT_TRUE(mayOpenAfterAStart(Shade)) << "what was bought waits";
    IOfferService::Claim(Shade);
    EXPECT_FALSE(mayOpenAfterAStart(Shade));
    // 25 hours is just over the 24 between two claims, so the second day is ready. Both dates
    // move, or the pack would seem to have been looked at since.
    for (auto* date : {&Save().PurchaseDate, &Save().SeenDate}) **date -= TimeSpan::FromHours(25);
    EXPECT_TRUE(mayOpenAfterAStart(Shade));
    IOfferService::MarkAsShown(Shade);
    EXPECT_FALSE(mayOpenAfterAStart(Shade));

    constexpr OfferType pyramid = OfferType::RANK_PYRAMID_1;
    const DateTime now = Realtime::UtcNow() + Clock::LocalOffset(Realtime::UtcNow());
    const std::vector today{ToLower(NameOf(now.DayOfWeek()))};
    Packs()->PyramidRankCalendar = today;
    // Seen today, it has nothing new until it returns. With SeenDate a week back, that look
    // belongs to an earlier round of the calendar.
    IOfferService::MarkAsShown(pyramid);
    EXPECT_FALSE(mayOpenAfterAStart(pyramid));
    *GetData<IapOfferSave>()->Offers[pyramid].SeenDate -= TimeSpan::FromDays(7);
    EXPECT_TRUE(mayOpenAfterAStart(pyramid)) << "it has come anew";

    constexpr OfferType forLosers = OfferType::CUSTOMIZABLE_OFFER;
    GetRemoteConfiguration<CustomizableOfferConfig>()->OfferCalendar = today;
    // Being in the calendar is not enough for this offer: with no lost mission on record it
    // doesn't open by itself.
    EXPECT_FALSE(mayOpenAfterAStart(forLosers));
    GetData<TutorialData>()->MissionResults["LastMissionResult_0"] = false;
    IOfferService::MarkAsShown(forLosers);
    EXPECT_TRUE(mayOpenAfterAStart(forLosers)) << "as long as the last mission was lost";
    IOfferService::MarkAsShown(forLosers);
    // Asks directly, without the helper that clears ShownOffers. That list alone makes the
    // difference to the line above, where the same offer may open.
    EXPECT_FALSE(IOfferService::CanAutoShow(forLosers)) << "not twice until the next start";
    IOfferService::Purchase(forLosers);
    EXPECT_FALSE(mayOpenAfterAStart(forLosers));
}

TEST_F(OfferPacksTest, TheCardOfAnOfferThatOpensNoMoreGoes) {
    ASSERT_TRUE(StepUntil([] { return Realtime::Source().IsInitialized(); }));
    const DateTime now = Realtime::UtcNow() + Clock::LocalOffset(Realtime::UtcNow());
    GetRemoteConfiguration<CustomizableOfferConfig>()->OfferCalendar = {ToLower(NameOf(now.DayOfWeek()))};
    // A purchase from an earlier week must not keep today's offer from being sold, so the card is
    // expected to be visible at first.
    IOfferService::Purchase(OfferType::CUSTOMIZABLE_OFFER);  // some weeks ago
    *GetData<IapOfferSave>()->Offers[OfferType::CUSTOMIZABLE_OFFER].PurchaseDate -= TimeSpan::FromDays(21);
    const auto card = MakeObject(
        R"({"use": "shop/OfferCard", "picture": "icons/Gift", "key": "l_your_offer", "family": "Customizable"})");
    const auto root = card->FindBelow("Root");
    EXPECT_TRUE(root->IsActive());
    const auto popup = Popup::New<CustomizableOfferPopup>().Build();
    Step(3);
    EXPECT_TRUE(FlyingCurrencyService::Instance()->ForceSideInventory);
    // Neither the card nor the open popup made this purchase, and both have to find out about it
    // by themselves.
    IOfferService::Purchase(OfferType::CUSTOMIZABLE_OFFER);  // the store answers to an earlier press
    EXPECT_TRUE(StepUntil([&] { return !root->IsActive(); }));
    // The handle turns false once the popup is gone. However it goes, it also has to release the
    // flag checked next.
    EXPECT_FALSE(popup) << "he would pay twice";
    EXPECT_FALSE(FlyingCurrencyService::Instance()->ForceSideInventory);
    // Only Root is hidden; the card object stays, so it must leave the layout for its neighbours
    // to close up.
    EXPECT_TRUE(card->GetComponent<LayoutElement>()->IgnoresLayout()) << "it leaves a gap";
}

// Picks live in the save and not in the popup, so a purchase that is delivered after the popup has
// gone still finds them.
TEST_F(OfferPacksTest, WhatWasPickedIsSoldAlsoAfterTheNextStart) {
    const auto reward = [](const char* item, double amount) {
        return RewardAmountPair{Assets::Load<ItemSO>(item), amount, {}};
    };
    ASSERT_TRUE(IOfferService::SavePicks(
        OfferType::CUSTOMIZABLE_OFFER,
        {reward("items/GreenCoins", 70), {GetItemService()->Get(ItemNames::ChestSteel), 2, {}}}));
    const double coins = GetWallet()->GetAmount(ItemNames::GreenCoins);
    ProductReceivedInfo product;  // the popup has been closed
    product.ProductId = "com.ombrik.pack.custom";
    product.TransactionID = "b";
    EXPECT_TRUE(IAPPurchaseHandler().OnPurchaseComplete(product));
    // The same transaction again, as a store may send it until it is confirmed. It must be
    // accepted too, or the store would go on sending it.
    EXPECT_TRUE(IAPPurchaseHandler().OnPurchaseComplete(product));
    EXPECT_GE(GetWallet()->GetAmount(ItemNames::GreenCoins), coins + 70);
    // Chests open at once, but not over a run: first one animation for both, and then their contents.
    GamePhase::Set(GameState::Pregame);
    ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<MultiChestOpenAnimationPopup>()); }));
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<CustomizableOfferRewardPopup>()); }));

    // While one purchase is being delivered, the store starts no other one.
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store.Next = {"Late"};
    Grindle::Purchase(Bundle(product.ProductId));
    // The new pick is accepted, but GetRewards still lists the two rewards of the paid purchase,
    // not this single one.
    EXPECT_TRUE(IOfferService::SavePicks(OfferType::CUSTOMIZABLE_OFFER, {reward("items/Diamonds", 1)}));
    EXPECT_EQ(IOfferService::GetRewards(OfferType::CUSTOMIZABLE_OFFER).at(0).size(), 2u);
}

// Answers two remote names with fixed values and passes the others on to the local backend.
class RemoteOffers : public LocalGrindleBackend {
public:
    // Returns pointers into members, which stay valid as long as the backend lives; the members
    // are const, so nothing changes under a reader.
    const Json* FindRemoteItem(std::string_view name) const override {
        return name == "ABOfferPacks"                  ? &_offers
               : name == "ABTestingStarterPackPricing" ? &_prices
                                                       : LocalGrindleBackend::FindRemoteItem(name);
    }

private:
    const Json _prices = Json::Members{{"HighPricing", true}};
    // One entry for each case: a valid pack, one whose amount of 0 makes its rewards invalid, and
    // a name that is no offer type.
    const Json _offers = Json::Members{{"OfferOverridesJson", R"({
        "STARTER_SHADE": {"Stock": 2, "Days": [[{"Item": "Diamonds", "Amount": 5}]]},
        "STARTER_JIRO": {"Stock": 7, "Days": [[{"Item": "Diamonds", "Amount": 0}]]},
        "Nobody": {"Stock": 1}})"}};
};

TEST(OfferPackConfigServiceTest, RemoteValuesReplaceWholePacks) {
    // Created before the boot, because the errors checked below are logged while the config loads.
    LogCapture log;
    Engine::Reset();
    // Has to come before the boot scene is loaded, which reads the remote values. It comes after
    // the reset, so that the reset can't undo it.
    Grindle::SetBackend(std::make_unique<RemoteOffers>());
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    const auto offers = BaseGameContext::Get<OfferPackConfigService>();
    EXPECT_EQ(offers->GetOfferConfig(Shade).StockAmount, 2);
    EXPECT_EQ(offers->GetOfferConfig(Shade).Rewards.at(0).at(0).Amount, 5);
    // The stock stays at the default 3 and not the remote 7: one invalid part rejects the whole
    // entry, so values of two sources never mix in a pack.
    EXPECT_EQ(offers->GetOfferConfig(OfferType::STARTER_JIRO).StockAmount, 3);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "'STARTER_JIRO' has invalid rewards, keeping defaults"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "'Nobody' is unknown, ignoring it"));
    // The remote config asks for high prices, yet this product id has the medium one. Ids of other
    // price levels must still lead to their pack.
    IAPPurchaseHandler().OnPurchaseComplete(
        {.ProductId = "com.ombrik.pack.shade.mediumprice", .TransactionID = "a"});
    EXPECT_TRUE(IOfferService::TryGetPurchaseDate(Shade)) << "it was paid before the price changed";
    Engine::Reset();
}

}  // namespace
}  // namespace ombrik
