/*
 * Uses the purchase views as a player would: it builds buttons, counters and popups from game
 * assets or short JSON objects, fills the wallet, taps, and reads back texts, active flags and
 * amounts. Buttons report through a callback whether the price was paid. Counters may lag behind
 * the wallet while icons fly, so text and amount are checked apart. Popups shown by the UI service
 * are ready only after some frames, so cases step the engine until the task is done before they
 * use its result.
 */
#include "commerce/BuyGemsCanvasController.h"
#include "commerce/prices/ConfirmationPurchasePopUp.h"
#include "commerce/prices/GetItemPopups.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/EconomyVariants.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/prices/Transactions.h"
#include "items/rewards/RewardSystem.h"
#include "items/views/CurrencyViews.h"
#include "items/views/RewardPopup.h"
#include "platform/content/Assets.h"
#include "platform/motion/Particles.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "progression/locks/InfoPopupController.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class PurchaseViewsTest : public GameTest {
protected:
    // The object must exist below the given one and carry a Text, since neither is checked here.
    static std::string TextOf(const SceneObject& object, std::string_view name) {
        return object.FindBelow(name)->GetComponent<Text>()->GetText();
    }
    Ref<CurrencySO> gems = GetWallet()->Get(ItemNames::Diamonds);
    Ref<CurrencySO> coins = GetWallet()->Get(ItemNames::BlueCoins);
};

TEST_F(PurchaseViewsTest, APriceTurnsRedInTheMomentInWhichItCantBePaidAndIsPaidOnce) {
    gems->Add(15);
    const auto button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    std::vector<bool> answers;
    button->Initialize(std::make_shared<CurrencyTransaction>(gems, 10),
                       [&](bool paid) { answers.push_back(paid); });
    // Kept for comparison, because the change of colour shows in the text string itself.
    const std::string payable = TextOf(*button->Owner(), "PriceText");
    button->Purchase();
    EXPECT_NE(TextOf(*button->Owner(), "PriceText"), payable);
    EXPECT_TRUE(button->Owner()->Find("NotPurchasableRoot")->IsActive());
    // Only 5 of the 15 gems are left for a price of 10. The second try must answer false, take
    // nothing and open the gem shop.
    button->Purchase();
    EXPECT_THAT(answers, ElementsAre(true, false));
    EXPECT_EQ(gems->Amount(), 5);
    EXPECT_TRUE(Popup::TryGetActive<BuyGemsCanvasController>());
}

TEST_F(PurchaseViewsTest, ARevivalLooksPayableOnceTheGemsAreThere) {
    const auto price = MakeObject(R"({"use": "run/ReviveButton",
        "GemTransactionHelper": {"gemCurrency": "items/Diamonds", "defaultGemCost": 30}})");
    // The first pass sees an empty wallet. The gems are added after the check, so the second pass
    // sees 30 of them and the button has to have changed without being set up again.
    for (const bool isPayable : {false, true}) {
        EXPECT_NE(price->FindBelow("NotPurchasable")->IsActive(), isPayable);
        gems->Add(30);
    }
}

TEST_F(PurchaseViewsTest, NothingIsTakenForWhatNobodyCanGive) {
    gems->Add(100);
    // A clone, because its Result is removed below and the shared asset must not change.
    const auto offer = Assets::Clone(Assets::Load<TransactionSO>("shop/CoinPacks/Small"));
    const auto button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    std::vector<bool> answers;
    const auto note = [&](bool paid) { answers.push_back(paid); };
    button->Initialize(offer, note);
    button->Purchase();
    EXPECT_EQ(gems->Amount(), 90);
    EXPECT_GT(coins->Amount(), 0);
    // Taken away after Initialize, so the button has to look at the offer again when it is tapped.
    // The gems stay at 90 and the answer is false.
    offer->Result = nullptr;
    button->Purchase();
    EXPECT_EQ(gems->Amount(), 90);
    EXPECT_THAT(answers, ElementsAre(true, false));
}

TEST_F(PurchaseViewsTest, WhoeverBindsAPriceBeforeItIsShownHearsOfThePurchase) {
    gems->Add(100);
    const auto button =
        MakeObject(R"({"active": false, "use": "ui/PurchaseButton"})")->GetComponent<PurchaseButton>();
    int answers = 0;
    button->Initialize(Assets::Load<TransactionSO>("shop/CoinPacks/Small"), [&](bool) { ++answers; });
    button->Owner()->SetActive(true);
    button->Purchase();
    EXPECT_EQ(gems->Amount(), 90);
    EXPECT_EQ(answers, 1);
}

TEST_F(PurchaseViewsTest, BlockedAndFreePricesShowIt) {
    const auto button = Instantiate(Assets::Load<PurchaseButton>("ui/PurchaseButton"));
    bool isPaid = false;
    button->Initialize(std::make_shared<FreeTransaction>(), [&](bool paid) { isPaid = paid; });
    EXPECT_TRUE(button->Owner()->Find("FreeRoot")->IsActive());
    // The block has to win even over a price that is free, and lifting it must make the same
    // button work again.
    button->ForceBlockPurchase(true);
    EXPECT_TRUE(button->Owner()->Find("NotPurchasableRoot")->IsActive());
    button->Purchase();
    EXPECT_FALSE(isPaid);
    button->ForceBlockPurchase(false);
    button->Purchase();
    EXPECT_TRUE(isPaid);
    gems->Add(15);
    button->Initialize(std::make_shared<CurrencyTransaction>(gems, 10), nullptr);
    button->Purchase();
    Engine::Step(0.1);
    // The price changes while the question about the former one is open. The confirmation was
    // given for 10, so it must not pay 15, although the wallet holds just that much.
    button->Initialize(std::make_shared<CurrencyTransaction>(gems, 15), nullptr);
    EventSystem::Click(Popup::TryGetActive<ConfirmationPopup>()->Owner()->FindBelow("ConfirmButton"));
    EXPECT_EQ(gems->Amount(), 15) << "it asks first, since it was free a moment ago, and then for each price";
}

TEST_F(PurchaseViewsTest, ACounterCountsAsIconsArrive) {
    gems->Add(100);
    const auto view =
        MakeObject(R"({"use": "ui/Counter", "currency": "items/Diamonds"})")->GetComponent<CurrencyView>();
    const auto amount = [&] { return TextOf(*view->Owner(), "Amount"); };
    EXPECT_EQ(amount(), "100");
    // Holds the shown amount back, so the 60 gems added next are in the wallet but not yet in the
    // text.
    GetWallet()->PrepareAnimate(ItemNames::Diamonds);
    gems->Add(60);
    EXPECT_EQ(amount(), "100");
    float progress = 0.5f;
    view->OnBurstStarted([&] { return progress; });
    view->GetAttractor()->ParticleArrived.Raise();
    // The text shows the old amount plus the share that has arrived: 100 + 0.5 * 60 = 130, and 100
    // + 0.25 * 60 = 115 below. The view follows whatever progress it is given, even backwards.
    EXPECT_EQ(amount(), "130");
    progress = 0.25f;
    view->GetAttractor()->ParticleArrived.Raise();
    EXPECT_EQ(amount(), "115");
    // With the burst over, the text has to end at the full amount, whatever the last progress was.
    gems->Animate(0, {});
    view->OnBurstEnded();
    EXPECT_EQ(amount(), "160");
}

TEST_F(PurchaseViewsTest, ACounterWaitsForWhatAPopupShowsButNotForOneThatNeverComes) {
    gems->Add(100);
    const auto view =
        MakeObject(R"({"use": "ui/Counter", "currency": "items/Diamonds"})")->GetComponent<CurrencyView>();
    const auto amount = [&] { return TextOf(*view->Owner(), "Amount"); };
    // Claims first and shows afterwards, so the wallet has the gems while the counter still waits
    // for the popup.
    const auto present = [] {
        return RewardPopup::Present(
            GetItemService()->Reward().Claim(ItemNames::Diamonds, 10, TransactionLocation::Freebies));
    };
    const auto pass = [](double seconds) {
        for (double time = 0; time < seconds; time += 0.05) Engine::Step(0.05);
    };
    present();
    EXPECT_EQ(amount(), "100");
    pass(3);
    // One long frame must not use up the time that the counter is ready to wait.
    Engine::Step(2);  // after an ad, or on a slow device
    pass(1);
    EXPECT_EQ(amount(), "100");
    Popup::TryGetActive<RewardPopup>()->Close();
    pass(4);
    EXPECT_EQ(amount(), "110");

    view->OnBurstStarted([] { return 0.5f; });
    // Switching the view off in the middle of a burst must not leave it stuck at half the
    // progress.
    view->Owner()->SetActive(false);  // the icons go on to another place
    view->Owner()->SetActive(true);
    // This popup is cancelled, so no icons will come. The counter waits at 110 and has to move on
    // to 120 by itself within 2 seconds.
    present().Cancel();
    EXPECT_EQ(amount(), "110");
    pass(2);
    EXPECT_EQ(amount(), "120");
}

TEST_F(PurchaseViewsTest, ACounterCanHintAtLimitedRewards) {
    const auto counter = MakeObject(R"({
        "Button": {}, "CurrencyShopShortcut": {},
        "ABLimitedRewardCurrencyViewComponent": {"event": "SimpleLockPopupHelper.OnClick", "shortcut": "CurrencyShopShortcut"},
        "SimpleLockPopupHelper": {"transformUsed": "Place", "localizationString": "l_ok"},
        "children": [{"name": "Place"}]})");
    const auto hint = [] { return Popup::TryGetActive<InfoPopupController>(); };
    // Switching the object off and on makes the component look at the setting again; the steps
    // give the popup time to appear.
    const auto checkTheShop = [&] {
        counter->SetActive(false), counter->SetActive(true);
        Engine::Step(0.1);
        Engine::Step(0.1);
    };
    checkTheShop();
    EXPECT_FALSE(hint());
    // Set after the counter was built, so the setting has to be read on activation and not only
    // once at creation.
    GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards = true;
    checkTheShop();
    EXPECT_TRUE(hint());
}

TEST_F(PurchaseViewsTest, MissingCoinsCostTheirPriceInGems) {
    gems->Add(1000);
    coins->Add(5);
    const auto counter = MakeObject(R"({"use": "ui/Counter", "currency": "items/BlueCoins"})");
    const auto popup = Popup::New<GetCurrencyPopup>().Build();
    const auto conversion = popup->Owner()->FindBelow("Conversion");
    // Nothing is missing at a price of 0, so there is nothing to convert into gems.
    popup->Initialize(coins, 0, {GetMoreOption::CompleteQuest});
    EXPECT_FALSE(conversion->IsActive());
    EXPECT_FALSE(popup->Owner()->GetComponentInChildren<QuestOptionView>()) << "quests are still closed";
    popup->Initialize(coins, 12.7, {});
    EXPECT_TRUE(conversion->IsActive());
    EXPECT_THAT(TextOf(*popup->Owner(), "Owned"), HasSubstr("1K"));
    // The popup is open while the gems change, so its text has to follow from 1K to 900 without a
    // new Initialize.
    gems->Add(-100);
    EXPECT_THAT(TextOf(*popup->Owner(), "Owned"), HasSubstr("900"));
    conversion->GetComponentInChildren<PurchaseButton>()->Purchase();
    // 5 coins and 12.7 more are seen as 17, while the price in gems below is computed from the
    // full 12.7.
    EXPECT_EQ(coins->Amount(), 17);
    EXPECT_EQ(gems->Amount(), 900 - GetWallet()->GetConversion(gems->Id, coins->Id)->GetAmountIn(12.7));
    EXPECT_FALSE(popup->IsOpen());
    // The wallet has the coins already, but the counter behind the popup still shows 5 and catches
    // up over the following frames.
    EXPECT_EQ(TextOf(*counter, "Amount"), "5");
    ASSERT_TRUE(StepUntil([&] { return TextOf(*counter, "Amount") == "17"; }));
}

TEST_F(PurchaseViewsTest, AsksForAWholeBundleWithItsPrice) {
    bool isConfirmed = false;
    const auto bundle = std::make_shared<ConfirmationPurchaseOverlayViewData>();
    bundle->Price = "250";
    bundle->Icons = {gems->Icon, coins->Icon};
    bundle->Amounts = {"5", "700"};
    bundle->OnPurchaseButtonClick = [&] { isConfirmed = true; };
    const auto data = std::make_shared<ConfirmationPurchasePopUpViewData>();
    data->IsBundle = true;
    data->ConfirmationOverlayData = bundle;
    const auto showing = GetUIService()->ShowPopUp<ConfirmationPurchasePopUp>(data);
    // Has to stop the case on failure, because the result is used right after it.
    ASSERT_TRUE(StepUntil([&] { return showing.IsDone(); }));
    const auto overlay = showing.Result()->Owner()->Find("Bundle");
    EXPECT_EQ(TextOf(*overlay, "FixedPrice"), "250");
    EXPECT_EQ(TextOf(*overlay, "Amount2"), "700");
    // The bundle has two icons and two amounts, so the third place must be hidden.
    EXPECT_FALSE(overlay->FindBelow("Thing3")->IsActive());
    EventSystem::Click(overlay->FindBelow("PurchaseButton"));
    // A tap right after opening is ignored. Half a second later, after five steps of 0.1, the same
    // tap counts.
    EXPECT_FALSE(isConfirmed) << "the tap was meant for what lay there before";
    for (int i = 0; i < 5; ++i) Engine::Step(0.1);
    EventSystem::Click(overlay->FindBelow("PurchaseButton"));
    EXPECT_TRUE(isConfirmed);
}

TEST_F(PurchaseViewsTest, NobodyConfirmsADealThatHasChangedMeanwhile) {
    const auto deal = Assets::Clone(Assets::Load<TransactionSO>("shop/CoinPacks/Small"));
    const auto data = std::make_shared<ConfirmationPurchasePopUpViewData>();
    data->ConfirmationOverlayData = std::make_shared<ConfirmationPurchaseOverlayViewData>();
    data->ConfirmationOverlayData->PurchaseTransaction = deal;
    const auto showing = GetUIService()->ShowPopUp<ConfirmationPurchasePopUp>(data);
    ASSERT_TRUE(StepUntil([&] { return showing.IsDone(); }));
    // Kept as a number, so the service can still be asked about the popup after it has closed.
    const int popup = showing.Result()->Id();
    // Three seconds without a change prove that the popup does not close merely because time
    // passes; only the new Result below may close it.
    for (int i = 0; i < 30; ++i) Engine::Step(0.1);
    EXPECT_TRUE(GetUIService()->IsShown(popup));
    deal->Result = Assets::Load<TransactionSO>("shop/CoinPacks/Large")->Result;
    EXPECT_TRUE(StepUntil([&] { return !GetUIService()->IsShown(popup); }));
}

TEST_F(PurchaseViewsTest, OffersTheSmallestPackWithTheMissingGems) {
    gems->Add(45);
    const auto data = std::make_shared<GetMoreGemsViewData>();
    // With 45 gems owned, 75, 81 and 49955 are missing. 75 fits the pack of 80, 81 needs the next
    // one, and the last amount still gets an offer, Gems14000.
    for (const auto& [needed, pack] : {std::pair(120, "Gems80"), {126, "Gems500"}, {50000, "Gems14000"}}) {
        data->Amount = needed;
        // Each round needs an empty popup system, so the popup of the round before must be hidden
        // at the end of the loop.
        EXPECT_TRUE(PopupSystem::Current()->IsEmpty());
        const auto showing = GetUIService()->ShowPopUp<GetMoreGemsPopUp>(data);
        EXPECT_FALSE(PopupSystem::Current()->IsEmpty()) << "it comes in the next frame";
        ASSERT_TRUE(StepUntil([&] { return showing.IsDone(); }));
        EXPECT_FALSE(PopupSystem::Current()->IsEmpty());
        const auto popup = showing.Result();
        EXPECT_THAT(TextOf(*popup->Owner(), "GemsDescriptionText"), HasSubstr(std::to_string(needed - 45)));
        const auto button = popup->Owner()->FindBelow("GemsPurchaseButton")->GetComponent<PurchaseButton>();
        EXPECT_EQ(button->Settings()->Name(), pack);
        GetUIService()->HidePopUp(popup->Id());
    }
}

TEST_F(PurchaseViewsTest, TheFirstPurchaseOfAPackCountsTwiceInPassingToo) {
    const auto data = std::make_shared<GetMoreGemsViewData>();
    data->Amount = 60;
    const auto showing = GetUIService()->ShowPopUp<GetMoreGemsPopUp>(data);
    ASSERT_TRUE(StepUntil([&] { return showing.IsDone(); }));
    Engine::Step(0.1);
    const auto pack = showing.Result()->Owner()->FindBelow("PackContainer");
    EXPECT_EQ(TextOf(*pack, "BonusText"), "+80");
    // The purchase is finished some frames later, so the gems are awaited before they are counted.
    pack->FindBelow("GemsPurchaseButton")->GetComponent<PurchaseButton>()->Purchase();
    const int popup = showing.Result()->Id();
    ASSERT_TRUE(StepUntil([&] { return gems->Amount() > 0; }));
    // The pack of 80 and its bonus of 80 make 160. That covers the 60 that were asked for, so the
    // popup has to close on its own.
    EXPECT_EQ(gems->Amount(), 160);
    EXPECT_TRUE(StepUntil([&] { return !GetUIService()->IsShown(popup); })) << "he has what he lacked";
}

}  // namespace
}  // namespace ombrik
