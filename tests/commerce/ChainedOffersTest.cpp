/*
 * Plays chained offers in a running game: their runs and saves, steps that are free, cost gems or
 * come from the store, the popup, and the banners in the shop. The fixture boots the game and puts
 * the clock under the tests' control. A test then moves the clock, gives steps through the manager
 * or clicks the popup's buttons, and reads the outcome from the run's save and the wallet. Game
 * state is global, so it is reset before and after each test, and many effects need frames to run
 * between an act and its check.
 */
#include "commerce/chains/ChainedOfferPopup.h"

#include <unicode/locid.h>

#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "commerce/chains/EventButton.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/prices/GetMoreService.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/GameState.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/screens/UIManager.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/views/RewardPopup.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/Countdown.h"
#include "liveops/package/TeskerLive.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/input/Input.h"
#include "platform/system/Device.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "server_client/local/LocalGameServer.h"
#include "tests/commerce/Minor.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// The game with the chains that come with it, and a clock that tests can set.
class ChainedOffersTest : public testing::Test {
protected:
    // The settings come before the Boot scene, which starts with them. Both the popups and the
    // time source must be up before SetTime can be used. A failure is thrown because googletest's
    // ASSERT macros can't be used in a constructor.
    ChainedOffersTest() {
        Engine::Reset();
        AccessProcess::Trust();
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        if (!StepUntil([] { return PopupSystem::Current() && Realtime::Source().IsInitialized(); }))
            throw Error("The game does not start.");
        // A Saturday, since the chain of the weekend can't be had in the last minute of a week.
        SetTime("2026-01-03T12:00:00Z");
    }
    ~ChainedOffersTest() override {
        // This path is static and would otherwise send the next test's game to the same answer.
        LocalGameServer::OffersFile.clear();
        Engine::Reset();
    }

    // The text must be a valid ISO time, as the parsed value is taken without a check, and the
    // source must be the one for cheats. The two seconds of frames let the game react, so callers
    // can look at saves right away.
    static void SetTime(const char* utc) {
        static_cast<CheatTimeSource&>(Realtime::Source()).SetManualTime(*DateTime::TryParseIso(utc));
        Play(2);
    }
    static void Play(double seconds) {
        // Frames have a fixed length of a sixtieth of a second, so Play(2) is about 120 of them,
        // however fast the machine is.
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) Engine::Step(1.0 / 60);
    }
    // Gives null if the id is unknown or belongs to another kind of feature. The callers
    // dereference it at once, so they must name a chain that exists.
    static std::shared_ptr<Tesker::NPO> Chain(const char* id) {
        return std::dynamic_pointer_cast<Tesker::NPO>(
            Tesker::TeskerLive::FeatureClient()->GetFeatureById(id));
    }
    // Describes the run that the chain has at this moment. After the clock has moved the same call
    // can give another run, so tests keep the first result to look up the old save.
    static LiveFeatureDefinition Run(const char* id) { return LiveFeatureDefinition(*Chain(id)); }
    // The index is that of the next step: once step 0 is given it is 1. Tests also use -1 to see
    // that the save of an ended run is gone.
    static int StepOf(const LiveFeatureDefinition& run) {  // -1 if there is no save
        const auto save = SaveHandler::TryGetSave<ChainedOfferSave>(run);
        return save ? save->CurrentStepIndex : -1;
    }
    // Gives the step without any payment. The step is built from the weekend chain whatever the
    // run is, so only a run of that chain may be passed.
    static void BuyStep(const LiveFeatureDefinition& run, int index) {
        GetLiveOpsManager()->GiveStep(run, ChainedOfferUtility::ToStep(*Chain("weekend"), index));
    }
    static double Amount(ItemNames item) { return GetWallet()->GetAmount(item); }
    // Goes the way of a press on the badge. The result is empty if no popup has come up after a
    // second, and some tests expect just that.
    static Ref<ChainedOfferPopup> Open(const char* id) {
        GetLiveOpsManager()->SetTrackingEventSource("badge", "main_menu");
        Chain(id)->TryTrigger("", true);
        Play(1);
        return Popup::TryGetActive<ChainedOfferPopup>();
    }

    // Members are built before the constructor's body, so this also holds what was logged during
    // the boot.
    LogCapture log;
    IAPPurchaseHandler store;
};

TEST_F(ChainedOffersTest, AChainHasOneSaveForEachOfItsRunsHoweverTheClockMoves) {
    const double coins = Amount(ItemNames::BlueCoins);
    SetTime("2026-01-01T23:59:59Z");  // a Thursday, just before the start of the weekend offer
    const auto run = Run("weekend");
    SetTime("2026-01-02T00:00:00Z");
    BuyStep(run, 0);
    // The clock goes backwards here, from Sunday evening to Saturday to the first moment of
    // Friday. All three lie in one run, so the definition stays equal and the save stays at step
    // 1.
    for (const char* time : {"2026-01-04T23:58:50Z", "2026-01-03T12:00:30Z", "2026-01-02T00:00:00Z"}) {
        SetTime(time);
        EXPECT_EQ(Run("weekend"), run) << time;
        EXPECT_EQ(StepOf(run), 1) << time;
    }
    SetTime("2026-01-04T23:59:10Z");  // the last minute: no new run begins
    EXPECT_EQ(StepOf(run), -1);
    EXPECT_FALSE(ChainedOfferUtility::ShouldShowButton(*Chain("weekend")));
    // The next Friday has a run of its own, which starts without a save.
    SetTime("2026-01-09T08:00:00Z");
    EXPECT_NE(Run("weekend"), run);
    EXPECT_EQ(StepOf(Run("weekend")), -1);
    // The 3000 coins of the first step came once, though the clock passed through the same run
    // several times.
    EXPECT_EQ(Amount(ItemNames::BlueCoins), coins + 3000);
}

TEST_F(ChainedOffersTest, OnlyAnAnswerOfTheServiceTakesAChainAway) {
    SetTime("2026-01-03T12:00:00Z");
    const auto run = Run("weekend");
    const LiveFeatureDefinition own("pass", run.EndDate);  // an offer that isn't in any list of the service
    BuyStep(run, 0);
    SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(own);
    Play(2);
    // The file must be set before the reload that reads it. The further two seconds leave time for
    // saves to be dropped after the answer is in.
    const auto answer = [](const std::string& file) {
        LocalGameServer::OffersFile = Assets::Folder() + "/../tests/liveops/offers/" + file;
        const auto reload = Tesker::TeskerLive::Reload();
        StepUntil([&] { return reload.IsDone(); });
        Play(2);
    };
    answer("NoJson.json");
    // This answer leaves the save alone, whereas the next one removes it.
    EXPECT_EQ(StepOf(run), 1);
    answer("Ids.json");
    EXPECT_EQ(StepOf(run), -1);
    // The service doesn't list this offer, so its answer says nothing about it. The save goes only
    // when the offer's own end date, borrowed from the weekend, has passed.
    EXPECT_EQ(StepOf(own), 0);
    SetTime("2026-01-05T12:00:00Z");
    EXPECT_EQ(StepOf(own), -1);
}

// For who never closes the game.
TEST_F(ChainedOffersTest, TheServiceIsAskedAgainAtTheFirstTouchAfterLong) {
    const auto isAsked = [](double hours) {
        // The version is read before the wait and again after the tap, so a new answer at any
        // point between them counts.
        const int before = Tesker::TeskerLive::FeatureClient()->Version();
        Engine::Step(hours * 3600, 0.1);
        Input::Tap({1, 1});
        Play(1);
        return Tesker::TeskerLive::FeatureClient()->Version() != before;
    };
    EXPECT_FALSE(isAsked(3));
    EXPECT_FALSE(isAsked(3));
    EXPECT_TRUE(isAsked(5));
}

TEST_F(ChainedOffersTest, StepsWithOneIdAndAMisspeltTagAreNamed) {
    // The log reaches back to the boot, so this also shows that the chains that come with the game
    // raise no such warning.
    EXPECT_FALSE(log.Contains(LogLevel::Warning, "The chain"));
    const auto chain = Chain("weekend");
    chain->Tags = {"ApearAt:1|4"};
    // The loaded chain itself is changed, and the check is then called by hand because the one at
    // loading is already over.
    chain->Features[1]->Id = chain->Features[0]->Id;
    ChainedOfferUtility::NameMistakes(*chain);
    EXPECT_TRUE(log.Contains(LogLevel::Warning, R"(such as "AppearAt:1|4", and "ApearAt:1|4" is none)"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "two steps have the id \"" + chain->Features[0]->Id + '"'));
}

TEST_F(ChainedOffersTest, OffersThatTheGameDoesntShowMakeRoomForTheNext) {
    const auto other = Tesker::TeskerLive::FeatureClient()->GetFeatureById("demoGems");
    // Triggered first, this offer would keep its place and block the chain if it weren't closed
    // for having nothing to show.
    other->TryTrigger("", true);
    EXPECT_TRUE(Open("weekend"));
    EXPECT_EQ(other->Status(), "Closed");
}

TEST_F(ChainedOffersTest, AChainThatIsOpenEndsWhenItCloses) {
    SetTime("2026-01-04T23:50:00Z");
    const auto run = Run("weekend");
    const auto popup = Open("weekend");
    ASSERT_TRUE(popup);
    // Ten minutes past the end of the run, with the popup open since before it.
    SetTime("2026-01-05T00:10:00Z");
    const auto first = popup->GetFirstButton();
    EXPECT_TRUE(first->IsPurchasable());
    EventSystem::Click(first->PurchaseButtonComponent()->Owner());
    EXPECT_EQ(StepOf(run), 1);
    EXPECT_FALSE(first->IsPurchasable());  // or a lesson would wait for it again
    Play(2);
    // The save has to outlast these two seconds, since the popup is still working with it. Only
    // closing it lets the run end.
    EXPECT_EQ(StepOf(run), 1);
    popup->Close();
    Play(2);
    EXPECT_EQ(StepOf(run), -1);
    EXPECT_EQ(Chain("weekend")->Status(), "Closed");
}

TEST_F(ChainedOffersTest, TheStoreGivesAStepWheneverItAnswersAndOnce) {
    // Every answer is for the same product, so only the transaction id tells one purchase from
    // another.
    const auto answer = [&](const char* transactionId) {
        ProductReceivedInfo product;
        product.ProductId = "com.ombrik.chained_offer.2";
        product.TransactionID = transactionId;
        return product;
    };
    SetTime("2026-01-04T12:00:00Z");
    const auto run = Run("weekend");
    const double gems = Amount(ItemNames::Diamonds);
    const ChainStep step{2, false, "com.ombrik.chained_offer.2", {{ItemNames::Diamonds, 500, 0}}};
    // Puts the player at the step that the store is about to sell, without going through the two
    // before it.
    SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(run)->CurrentStepIndex = 2;
    EXPECT_TRUE(GetLiveOpsManager()->NoteStoreStep(run, step));
    store.OnPurchaseFailure(TeskerPurchaseFailureReason::UserCancelled, answer("a"), "");
    // A cancelled purchase takes the note back, so nothing is waited for any longer.
    EXPECT_FALSE(SaveHandler::TryGetSave<ChainedOfferSave>(run)->StoreStep);

    EXPECT_TRUE(GetLiveOpsManager()->NoteStoreStep(run, step));
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store.Next = {"Late"};
    Grindle::Purchase(Bundle(step.ProductId));
    // Unlike a cancellation, a pending purchase keeps the note, because the store may still answer
    // with success.
    store.OnPurchaseFailure(TeskerPurchaseFailureReason::ExistingPurchasePending, answer(""), "");
    SetTime("2026-01-06T12:00:00Z");  // the weekend is over, but the store hasn't answered yet
    store.OnPurchaseComplete({.ProductId = "com.ombrik.bundle.rankup", .TransactionID = "another"});
    // The run is over, yet its save is kept for the awaited step. The purchase of another product
    // neither moves it nor uses up the note.
    EXPECT_EQ(StepOf(run), 2);
    EXPECT_TRUE(store.OnPurchaseComplete(answer("b")));
    // The same transaction is reported twice. Both calls must return true, but the gems rise by
    // 500 only once and the step goes from 2 to 3.
    EXPECT_TRUE(store.OnPurchaseComplete(answer("b")));
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems + 500);
    EXPECT_EQ(StepOf(run), 3);
    Play(2);
    // With the answer in, nothing holds the save of the ended run any more.
    EXPECT_EQ(StepOf(run), -1);
}

TEST_F(ChainedOffersTest, AStepIsGivenThoughNoSaveHasAskedForIt) {
    const double gems = Amount(ItemNames::Diamonds);
    // Nothing has been noted for the store here, so the step must be found from the product id
    // alone.
    const auto run = Run("seasonStart");
    ProductReceivedInfo product;
    product.ProductId = "com.ombrik.chained_offer.2";
    product.TransactionID = "a";
    EXPECT_TRUE(store.OnPurchaseComplete(product));
    // The repeated transaction is accepted but adds nothing: 450 gems in all.
    EXPECT_TRUE(store.OnPurchaseComplete(product));
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems + 450);
    EXPECT_EQ(StepOf(run), 0) << "the steps before it are still to be had";
    // The fourth is paid by a video, during which another device's copy has come.
    // The second one is given again: two devices have paid for it.
    for (const int index : {3, 0, 1, 2, 1}) GetLiveOpsManager()->GiveStep(run, {.Index = index});
    // The store has already given step 4, and the loop gives 3 ahead of its turn. Once 0, 1 and 2
    // are there, the index passes over both and lands on 5. Giving 1 a second time doesn't move
    // it.
    EXPECT_EQ(StepOf(run), 5) << "but it needn't be paid again";
    // Set back by hand, so that a new transaction can pay for step 4 again. The steps in the loop
    // added no gems, so two payments of 450 make 900.
    SaveHandler::TryGetSave<ChainedOfferSave>(run)->CurrentStepIndex = 4;
    product.TransactionID = "b";
    EXPECT_TRUE(store.OnPurchaseComplete(product));
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems + 900);
    EXPECT_EQ(StepOf(run), 5);
    // What was given outside the popup is shown once the game is in this phase and some frames
    // have passed.
    GamePhase::Set(GameState::Pregame);
    Play(3);
    EXPECT_TRUE(Popup::TryGetActive<RewardPopup>()) << "he sees what the first one gave";
}

TEST_F(ChainedOffersTest, LeadsFromItsBadgeToTheGrandPrize) {
    GetData<GameVariables>()->Level = 1;
    EXPECT_FALSE(ChainedOfferUtility::ShouldShowButton(*Chain("welcome")));
    GetData<GameVariables>()->Level = 2;
    EXPECT_TRUE(ChainedOfferUtility::ShouldShowButton(*Chain("welcome")));
    const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"), UIManager::Instance()->Owner());
    Play(0.1);
    EXPECT_TRUE(shop->GetComponentInChildren<ChainedOfferShopEventButton>());
    // Enough for all prices, so that no step fails for want of gems.
    GetWallet()->Add(ItemNames::Diamonds, 1000);
    const double gems = Amount(ItemNames::Diamonds), tokens = Amount(ItemNames::MysterySummonToken);
    // Counted before the chain begins, so that the prize shows up as exactly one more gear.
    const auto gears = GetGearService()->Unequipped().size();
    const auto popup = Open("welcome");
    ASSERT_TRUE(popup);
    EXPECT_TRUE(FlyingCurrencyService::Instance()->ForceSideInventory) << "it covers the counters";
    const auto steps = popup->Owner()->GetComponentsInChildren<ChainedOfferButton>();
    ASSERT_EQ(steps.size(), 5u);
    EventSystem::Click(steps[2]->PurchaseButtonComponent()->Owner());  // not the next step of the chain
    EXPECT_EQ(StepOf(Run("welcome")), 0);
    for (int index = 0; index < 5; ++index) {
        EventSystem::Click(steps[index]->PurchaseButtonComponent()->Owner());
        Play(0.1);
        // Gems after a free step: the player may not have seen that yet.
        const auto question = Popup::TryGetActive<ConfirmationPopup>();
        // Only steps 2 and 4 ask before they take gems. The other three must go through on the
        // first click.
        EXPECT_EQ(bool(question), index == 2 || index == 4) << index;
        if (question) EventSystem::Click(question->Owner()->FindBelow("ConfirmButton"));
        // Not each way of paying is done at once, so the test waits for the save and not for a
        // fixed time.
        ASSERT_TRUE(StepUntil([&] { return StepOf(Run("welcome")) == index + 1; })) << index;
        EventSystem::Click(steps[index]->PurchaseButtonComponent()->Owner());  // must not pay again
        Play(0.5);
        if (index == 1) {
            const auto next = popup->Owner()->FindBelow("ImportantReward");
            EXPECT_EQ(next->FindBelow("ImportantRewardIcon")->GetComponent<Image>()->Sprite(),
                      GetWallet()->Get(ItemNames::MysterySummonToken)->Icon)
                << "what the next step gives";
            // After index 1 the next step is the third of five, so its mark stands at 3/5 of the
            // bar.
            EXPECT_FLOAT_EQ(RectTransform::Of(*next)->AnchorMin().X, 3 / 5.0f) << "of the bar";
        }
    }
    // The two prices are 60 and 100 and the rewards bring 30, so 130 gems are gone in the end. A
    // second click that paid again would change this sum.
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems - 60 + 30 - 100);
    EXPECT_EQ(Amount(ItemNames::MysterySummonToken), tokens + 2);
    EXPECT_EQ(GetGearService()->Unequipped().size(), gears + 1) << "the prize is owned before it is claimed";
    // With all five steps done, both the button and the banner in the shop must go, although the
    // popup is still open.
    EXPECT_FALSE(ChainedOfferUtility::ShouldShowButton(*Chain("welcome")));
    EXPECT_FALSE(shop->GetComponentInChildren<ChainedOfferShopEventButton>());
    const auto prize = Popup::TryGetActive<GrandPrizeInfoPopup>();
    ASSERT_TRUE(prize);
    EXPECT_FALSE(prize->Owner()->FindBelow("NotClaimableButton")->IsActive());
    prize->Close();
    Play(0.5);
    EXPECT_FALSE(Popup::TryGetActive<RewardPopup>()) << "the prize is claimed twice";
    popup->Close();
    Play(0.5);
    EXPECT_FALSE(FlyingCurrencyService::Instance()->ForceSideInventory) << "nothing covers the counters now";
    // Still one more gear than at the start: closing the popups must not give the prize again.
    EXPECT_EQ(GetGearService()->Unequipped().size(), gears + 1);
}

TEST_F(ChainedOffersTest, ALongOneShowsTheStepAtWhichThePlayerStands) {
    const auto run = Run("weekend");
    // Steps 0 to 2 are given before the popup opens, so it has to scroll to step 3 by itself.
    for (int step = 0; step < 3; ++step) BuyStep(run, step);
    const auto popup = Open("weekend");
    Play(0.5);
    const auto scroll = popup->Owner()->GetComponentInChildren<ScrollRect>();
    const float before = scroll->VerticalNormalizedPosition();
    EXPECT_LT(before, 1);
    BuyStep(run, 3);
    Play(0.5);
    // Lower values lie further down the chain, so the list has followed the player while it was
    // open.
    EXPECT_LT(scroll->VerticalNormalizedPosition(), before);
    // These are the last steps of the seven, so the popup of the grand prize opens, which the next
    // lines rely on.
    for (const int step : {4, 5, 6}) BuyStep(run, step);
    Play(0.5);
    Popup::TryGetActive<GrandPrizeInfoPopup>()->Close();
    Play(0.5);
    EXPECT_TRUE(Popup::TryGetActive<RewardPopup>()) << "he doesn't know yet which gear he has won";
}

TEST_F(ChainedOffersTest, ChancesHaveTheDecimalSeparatorOfTheDevice) {
    // ICU's default locale belongs to the whole process, so it is kept here and put back at the
    // end. Otherwise later tests would write their numbers with commas.
    const icu::Locale before = icu::Locale::getDefault();
    // ICU functions do nothing if they are handed a code that already holds a failure, so it has
    // to start as zero.
    UErrorCode status = U_ZERO_ERROR;
    icu::Locale::setDefault(icu::Locale("de_AT"), status);
    const auto tooltip = Open("welcome")->Owner()->GetComponentInChildren<DropRatesTooltip>(true);
    tooltip->Show(tooltip->Owner(), *SummonManager::Instance()->GetAllBanners().front());
    const auto lines = tooltip->Owner()->GetComponentsInChildren<Text>();
    // Without lines the loop below would pass without having checked anything.
    EXPECT_FALSE(lines.empty());
    // For example "12,50%" fits, while "12.50%" doesn't.
    for (const auto& line : lines) EXPECT_THAT(line->GetText(), testing::ContainsRegex("[0-9],[0-9][0-9]%"));
    icu::Locale::setDefault(before, status);
}

TEST_F(ChainedOffersTest, EachSummonTellsItsOwnChances) {
    SetTime("2026-03-11T12:00:00Z");  // a Wednesday
    const auto popup = Open("midweek")->Owner();
    const auto tooltip = popup->GetComponentInChildren<DropRatesTooltip>(true);
    // Joins all lines into one text, so that two showings of the tooltip can be compared as a
    // whole.
    const auto told = [&] {
        std::string text;
        for (const auto& line : tooltip->Owner()->GetComponentsInChildren<Text>())
            text += line->GetText() + "\n";
        return text;
    };
    const auto steps = popup->GetComponentsInChildren<ChainedOfferButton>();
    for (const auto& [step, token] :
         {std::pair(3, ItemNames::MysterySummonToken), {4, ItemNames::SpecialSummonToken}}) {
        // The click shows what the step tells by itself. The same tooltip is then shown for the
        // banner that takes the expected token, and both texts must agree.
        EventSystem::Click(steps.at(step)->Owner()->FindBelow("DropRatesButton"));
        const std::string chances = told();
        const auto banners = SummonManager::Instance()->GetAllBanners();
        tooltip->Show(tooltip->Owner(), **std::ranges::find_if(banners, [&](const auto& banner) {
                          // The first condition guards the second: only a banner with a currency
                          // of its own is asked for its token. One must match, since the result is
                          // dereferenced at once.
                          return banner->HasSpecificCurrency() && banner->Token()->Id == token;
                      }));
        EXPECT_EQ(chances, told()) << step;
        // Hidden again, so that the text read for the next step comes from its own click.
        tooltip->Owner()->SetActive(false);
    }
}

TEST_F(ChainedOffersTest, MinorsSeeNoneThatGivesWhatTheyMayNotHave) {
    // At this level the chain is shown, so its absence further down can only come from the
    // player's age.
    GetData<GameVariables>()->Level = 2;
    EXPECT_TRUE(ChainedOfferUtility::ShouldShowButton(*Chain("welcome")));
    MakePlayerAMinor();
    EXPECT_FALSE(ChainedOfferUtility::ShouldShowButton(*Chain("welcome")));
    // Hiding the button isn't enough: a direct trigger must not open the chain either.
    EXPECT_FALSE(Open("welcome"));
}

TEST_F(ChainedOffersTest, WhoNeedsNothingMoreKeepsThoseThatSellHimNothingUseless) {
    GetData<GameVariables>()->Level = 4;
    for (const ItemNames item : {ItemNames::RankToken, ItemNames::BlueCoins})
        GetWallet()->SetUse(item, [] { return false; });
    SetTime("2026-01-03T12:00:00Z");
    EXPECT_TRUE(ChainedOfferUtility::ShouldShowButton(*Chain("weekend"))) << "they are free, as its gems";
    for (int step = 0; step < Chain("weekend")->TotalChainSteps(); ++step)
        for (const auto& reward : ChainedOfferUtility::GetStepRewards(*Chain("weekend"), step)) {
            EXPECT_TRUE(GetWallet()->HasUse(reward.Reward()->Id))
                << "gems take their place, in step " << step;
            // The first step normally gives 3000 coins. Were only the item exchanged and the
            // number kept, this would be 3000 gems.
            EXPECT_LE(reward.Amount(), 100) << "not as many as there were coins, in step " << step;
        }
    SetTime("2026-03-11T12:00:00Z");  // a Wednesday
    EXPECT_FALSE(ChainedOfferUtility::ShouldShowButton(*Chain("midweek"))) << "they cost gems";
    GetLiveOpsManager()->GiveStep(Run("midweek"), ChainedOfferUtility::ToStep(*Chain("midweek"), 0));
    EXPECT_TRUE(ChainedOfferUtility::ShouldShowButton(*Chain("midweek"))) << "he has begun it";
}

TEST_F(ChainedOffersTest, WhoLacksGemsSeesTheShop) {
    BuyStep(Run("weekend"), 0);  // the next step costs gems
    // Takes exactly what is there, which leaves no gems for the next step.
    GetWallet()->Get(ItemNames::Diamonds)->Consume(Amount(ItemNames::Diamonds));
    const auto popup = Open("weekend");
    ASSERT_TRUE(popup);
    // The buttons are looked up anew for each press, and a second passes so that the popup can
    // close or the shop can open.
    const auto press = [&](int index) {
        const auto step = popup->Owner()->GetComponentsInChildren<ChainedOfferButton>().at(index);
        EventSystem::Click(step->PurchaseButtonComponent()->Owner());
        Play(1);
    };
    press(1);
    EXPECT_TRUE(popup) << "the shop isn't open yet";
    GetData<UIUnlockSave>()->Unlock(GetMoreService::ShopUnlockID);
    press(4);  // not the next step of the chain
    EXPECT_TRUE(popup);
    press(1);
    // The reference turns false once the popup is gone: it has made way for the shop.
    EXPECT_FALSE(popup);
}

TEST_F(ChainedOffersTest, OneThatIsOpenPastItsEndGivesWhatIsFreeAndSellsNothing) {
    // With this many gems, a step that can't be bought at the end is refused for the time and not
    // for the price.
    GetWallet()->Add(ItemNames::Diamonds, 9000);
    const auto popup = Open("weekend");
    ASSERT_TRUE(popup);
    const auto steps = popup->Owner()->GetComponentsInChildren<ChainedOfferButton>();
    SetTime("2026-01-05T12:00:00Z");
    // The first step is free and can still be had after the end, while the second costs gems and
    // can't.
    EXPECT_TRUE(steps.at(0)->IsPurchasable());
    EventSystem::Click(steps.at(0)->PurchaseButtonComponent()->Owner());
    Play(1);
    EXPECT_EQ(popup->GetStateForIndex(0), ChainedOfferButton::State::Bought);
    EXPECT_FALSE(steps.at(1)->IsPurchasable());
}

TEST_F(ChainedOffersTest, APriceInOneThatIsOpenGoesWithItsEnd) {
    GetWallet()->Add(ItemNames::Diamonds, 9000);
    // Makes the step with a price the next one, so that it can be bought before the clock moves.
    BuyStep(Run("weekend"), 0);
    const auto popup = Open("weekend");
    const auto step = popup->Owner()->GetComponentsInChildren<ChainedOfferButton>().at(1);
    EXPECT_TRUE(step->IsPurchasable());
    SetTime("2026-01-05T12:00:00Z");
    // The popup was neither closed nor opened again, so the button itself has to notice the end.
    EXPECT_FALSE(step->IsPurchasable());
}

TEST_F(ChainedOffersTest, StandInTheShopWithTheLatestOnTop) {
    GetData<GameVariables>()->Level = 4;
    SetTime("2026-03-11T12:00:00Z");  // a Wednesday
    const auto& steps = Chain("midweek")->Features;
    // Gives the last step a second reward, to show below that the banner names only its first one.
    steps.back()->GetReward()->Items.push_back(steps.front()->GetReward()->Items.front());
    const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"), UIManager::Instance()->Owner());
    Play(0.1);
    const auto titles = [&] {
        // The banners are searched for anew at each call, so the list shows what stands in the
        // shop at that moment, from top to bottom.
        std::vector<std::string> all;
        for (const auto& banner : shop->GetComponentsInChildren<ChainedOfferShopEventButton>())
            all.push_back(banner->Owner()->Find("Title")->GetComponent<Text>()->GetText());
        return all;
    };
    EXPECT_THAT(titles(), ElementsAre("Midweek", "Welcome"));
    const auto timers = shop->GetComponentsInChildren<Tesker::Countdown>();
    ASSERT_EQ(timers.size(), 1u) << "only one of them has an end";
    EXPECT_EQ(timers.front()->Owner()->GetComponent<Text>()->GetText(), "1d");
    Localization::SetLanguage("DE");
    // No frame has run since the language changed, so the titles must follow at once.
    EXPECT_THAT(titles(), ElementsAre("Wochenmitte", "Willkommen"));
    Localization::SetLanguage("EN");
    const auto texts =
        shop->GetComponentInChildren<ChainedOfferShopEventButton>()->Owner()->GetComponentsInChildren<Text>();
    EXPECT_TRUE(std::ranges::count(texts, "2500+", [](const auto& text) { return text->GetText(); }))
        << "the last step gives only its first thing";
    // The banners are built again on this event, and no frame runs before the next check. Old ones
    // that lingered would appear twice in the list.
    GetLiveOpsManager()->OnLiveFeatureUpdate.Raise();
    EXPECT_THAT(titles(), ElementsAre("Midweek", "Welcome"))
        << "the old ones aren't seen beside the new ones";

    // After another start of the package they open its new offers.
    const auto reload = Tesker::TeskerLive::Reload();
    GetLiveOpsManager()->OnLiveFeatureUpdate.Raise();
    EXPECT_THAT(titles(), ElementsAre("Midweek", "Welcome")) << "while the service is asked";
    ASSERT_TRUE(StepUntil([&] { return reload.IsDone(); }));
    Play(3);
    // The banners have to lead to the offers that the reload brought, not to those from before it.
    EventSystem::Click(shop->GetComponentInChildren<ChainedOfferShopEventButton>()->Owner());
    Play(1);
    EXPECT_TRUE(Popup::TryGetActive<ChainedOfferPopup>());
}

// As after going back to an older version of the game.
TEST_F(ChainedOffersTest, OneWhoseSaveIsOfAnotherVersionIsLeftOutAndKept) {
    GetData<GameVariables>()->Level = 4;
    SetTime("2026-03-11T12:00:00Z");
    // A reference into the saves, read again at the end, so the entry must stay in place through
    // the test.
    auto& save = GetData<LiveOpsSave>()->LiveFeatureSaves[Run("welcome").DictionaryID];
    // The type isn't one that the game can turn into a save, so its content is held as plain JSON.
    save.Unknown = Json::Parse(R"({"$type": "WindingChainSave", "CurrentStepIndex": 2})");
    GetData<LiveOpsSave>()->Save();
    log.Clear();
    const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"), UIManager::Instance()->Owner());
    Play(0.1);
    // Only the midweek banner is left; one save that can't be read must not take the other chains
    // with it.
    EXPECT_EQ(shop->GetComponentsInChildren<ChainedOfferShopEventButton>().size(), 1u);
    EXPECT_FALSE(Open("welcome"));
    EXPECT_TRUE(Open("midweek"));
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
    // Neither the shop nor the attempt to open the chain has replaced the content with a new save.
    EXPECT_EQ(save.Unknown.At("CurrentStepIndex").AsInteger(), 2);
}

// The clock may be days ahead: then what was paid for would go.
TEST(ChainedOffersClockTest, NoChainEndsBeforeAServerHasToldTheTime) {
    // The fixture sets a manual time, which would count as known, so this test starts and resets
    // the game itself.
    Engine::Reset();
    // The device's clock is tied to the engine's time, so it moves with the steps below and not
    // with real time.
    Clock::ReplaceUtc(
        [start = Clock::UtcNow()] { return start + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
    Device::SetInternetReachable(false);
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return PopupSystem::Current() && Realtime::IsKnown(); }));
    // By the device's clock this run ended yesterday, so its save would go at once if that clock
    // were believed.
    const LiveFeatureDefinition run("weekend", Realtime::UtcNow() - TimeSpan::FromDays(1));
    SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(run)->CurrentStepIndex = 1;
    const auto isThere = [&] { return bool(SaveHandler::TryGetSave<ChainedOfferSave>(run)); };
    // More than two minutes offline: waiting alone must not make the time count as confirmed.
    for (int second = 0; second < 130; ++second) Engine::Step(1);
    EXPECT_TRUE(isThere());
    // The server inside the program goes by the same clock.
    LocalGameServer::CanConfirmTime = false;
    Device::SetInternetReachable(true);
    const auto server = Assets::Load<NakamaServer>("persistence/NakamaServer");
    ASSERT_TRUE(StepUntil([&] { return server->IsUserAuthenticated(); }, 0.1));
    for (int frame = 0; frame < 200; ++frame) {
        // Lets answers from other threads arrive between frames. The 200 frames make 20 seconds of
        // game time, in which the login alone must not end the run.
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(0.1);
    }
    EXPECT_TRUE(isThere());
    LocalGameServer::CanConfirmTime = true;
    // A new login lets the server confirm the time, and only then may the save of the ended run
    // go.
    server->ReAuthenticate();
    EXPECT_TRUE(StepUntil([&] { return !isThere(); }, 0.1));
    Engine::Reset();
}

TEST_F(ChainedOffersTest, AmountsAreShownInRoundNumbers) {
    // Amounts are cut and not rounded up: 1234 becomes 1200 and 10099 becomes 10000, not 10100.
    // The plus tells that there may be more, and from 10100 on the short form with K is used.
    for (const auto& [amount, text] : std::map<double, std::string>{
             {950, "950"}, {999, "999"}, {1234, "1200+"}, {10099, "10000+"}, {10100, "10.1K+"}})
        EXPECT_EQ(ChainedOfferUtility::ToRoundedDisplay(amount), text);
}

}  // namespace
}  // namespace ombrik
