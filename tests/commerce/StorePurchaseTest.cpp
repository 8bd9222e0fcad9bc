/*
 * Takes purchases with real money from the press on a price to the gems in the wallet. Some tests
 * go through a transaction or a button and let the local store answer in later frames; others hand
 * a receipt straight to the purchase handler, to fix the order of its messages. The transaction id
 * ties both ways together: a receipt is given once, however often it is delivered. The handler's
 * answer tells the store whether it may forget the purchase. The last test carries this rule
 * across two devices that share one saved wallet.
 */
#include "commerce/prices/PurchaseButton.h"
#include "common/GameState.h"
#include "common/names/ItemNames.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/popups/WarningPopup.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "items/prices/IAPTransaction.h"
#include "items/prices/TransactionSO.h"
#include "items/views/RewardPopup.h"
#include "items/views/RewardView.h"
#include "persistence/RecordText.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "server_client/messages/Storage.h"
#include "tests/Content.h"
#include "tests/Game.h"
#include "tests/server_client/ServerTesting.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class StorePurchaseTest : public GameTest {
protected:
    static double Gems() { return GetWallet()->GetAmount(ItemNames::Diamonds); }
    static ProductReceivedInfo Purchase(const std::string& transactionId,
                                        const std::string& productId = "com.ombrik.gems.80") {
        ProductReceivedInfo product;
        product.ProductId = productId;
        product.TransactionID = transactionId;
        return product;
    }
    // The store answers in later frames, so the engine has to be stepped until no purchase is left
    // open. The three frames after that leave time for what follows the answer.
    static void WaitForStore() {
        StepUntil([] { return Grindle::Backend().UnfinishedPurchases().empty(); });
        for (int frame = 0; frame < 3; ++frame) Engine::Step(1.0 / 60);
    }
    // Called directly where a test needs a certain receipt or order of messages, without waiting
    // for the backend.
    IAPPurchaseHandler handler;
    const Ref<TransactionSO> pack = Assets::Load<TransactionSO>("shop/GemPacks/Gems80");
};

TEST_F(StorePurchaseTest, GivesOnceWhatWasPaidAndRefusesASecondPressMeanwhile) {
    std::vector<std::string> answers;
    const auto buy = [&](const std::string& name) {
        // The answer comes after this function has returned, so the name is copied into the
        // callback, while the list of answers is held by reference.
        pack->Transaction->ExecuteTransaction(
            [&, name](bool paid) {
                answers.push_back(name + (paid ? " paid" : " refused"));
                if (paid) pack->Give({}, TransactionLocation::MainShop);
            },
            TransactionLocation::MainShop);
    };
    // The second press finds the first still open and is refused at once, before the store has
    // answered anybody. That is why its answer stands first in the list, and why 80 gems arrive
    // and not 160.
    buy("first");
    buy("second");
    WaitForStore();
    EXPECT_THAT(answers, ElementsAre("second refused", "first paid"));
    EXPECT_EQ(Gems(), 80);
    static_cast<LocalGrindleBackend&>(Grindle::Backend()).PurchaseFailure =
        TeskerPurchaseFailureReason::UserCancelled;
    buy("third");
    WaitForStore();
    EXPECT_EQ(answers.back(), "third refused");
    EXPECT_EQ(Gems(), 80);
}

// Such as one in a popup that Escape closes in the frame in which its price is tapped, or one in whose place the next is shown.
TEST_F(StorePurchaseTest, APriceThatGoesMeanwhileDoesNotLeaveThePlayerWaiting) {
    for (const bool goesAtOnce : {true, false}) {
        auto price = std::make_unique<IAPTransaction>("com.ombrik.gems.80", OfferType::None, true);
        // In the first round the price is destroyed before the store answers, and its 80 gems must
        // still arrive. In the second it is destroyed by its own callback, so nothing of the
        // transaction may be touched after the callback has been called. That round brings the sum
        // to 160.
        price->ExecuteTransaction([&](bool) { price.reset(); }, TransactionLocation::MainShop);
        if (goesAtOnce) price.reset();
        WaitForStore();
        EXPECT_FALSE(price);
        EXPECT_FALSE(Popup::TryGetActive<ProcessingPopup>());
        EXPECT_EQ(Gems(), goesAtOnce ? 80 : 160);
    }
    const auto& records = static_cast<LocalGrindleBackend&>(Grindle::Backend()).Records();
    EXPECT_TRUE(std::ranges::any_of(records, [](const auto& record) {
        return record.Name == "iap_purchased" &&
               record.Properties.ToText().find("com.ombrik.gems.80") != std::string::npos;
    }));
}

TEST_F(StorePurchaseTest, WhoHearsNothingFromTheStoreMayGoOnAfterAMinute) {
    // This applies to one purchase: the first gets no answer, and the second is answered as usual.
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store.Next = {"Never"};
    int answers = 0;
    const auto buy = [&] {
        pack->Transaction->ExecuteTransaction([&](bool) { ++answers; }, TransactionLocation::MainShop);
        Engine::Step(0.1);
    };
    buy();
    EXPECT_TRUE(Popup::TryGetActive<ProcessingPopup>());
    // Just over a minute passes in steps of one second. The waiting popup then goes, but the
    // callback isn't called, since the store could still deliver. The player must be able to press
    // again, and only that second press is answered.
    for (int second = 0; second < 61; ++second) Engine::Step(1);
    EXPECT_FALSE(Popup::TryGetActive<ProcessingPopup>());
    EXPECT_EQ(answers, 0);
    buy();
    WaitForStore();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(Gems(), 80);
}

TEST_F(StorePurchaseTest, SaysWhyAPaymentFailedButNotThatItWasCancelled) {
    handler.OnPurchaseFailure(TeskerPurchaseFailureReason::UserCancelled, Purchase("a"), "");
    // These 60 frames make 1.2 seconds, enough for a warning to show itself if one had been asked
    // for. A player who cancels knows why nothing was bought.
    for (int frame = 0; frame < 60; ++frame) Engine::Step(0.02);
    EXPECT_FALSE(Popup::TryGetActive<WarningPopup>());
    handler.OnPurchaseFailure(TeskerPurchaseFailureReason::PaymentDeclined, Purchase("a"), "");
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WarningPopup>()); }));
    EXPECT_THAT(Popup::TryGetActive<WarningPopup>()
                    ->Owner()
                    ->FindBelow("Description")
                    ->GetComponent<Text>()
                    ->GetText(),
                testing::EndsWith("declined. (err: 5)"));
}

TEST_F(StorePurchaseTest, WhatNobodyWaitsForIsGivenFromTheShopAndOnlyOnce) {
    // True means that the store may drop the receipt. The second delivery has to return true as
    // well, although it gives nothing, or the store would keep on delivering it. The restored
    // purchase is likewise accepted without a gift.
    EXPECT_TRUE(handler.OnPurchaseComplete(Purchase("a")));
    EXPECT_TRUE(handler.OnPurchaseComplete(Purchase("a")));
    EXPECT_EQ(Gems(), 80);
    ProductReceivedInfo restored = Purchase("b");
    restored.IsRestorationPurchase = true;
    EXPECT_TRUE(handler.OnPurchaseComplete(restored));
    EXPECT_EQ(Gems(), 80);
}

TEST_F(StorePurchaseTest, TheStoreKeepsAPurchaseUntilItIsOnTheDisk) {
    // With each write failing, the handler must answer false, so that the store keeps the receipt.
    // The same id then comes again and has to end at 80 gems: the failed attempt may neither count
    // as given nor leave its gems in the wallet.
    Files::Observe([](const Files::Path&) { throw FileError("The disk is full."); });
    EXPECT_FALSE(handler.OnPurchaseComplete(Purchase("a")));
    Files::Observe({});
    EXPECT_TRUE(handler.OnPurchaseComplete(Purchase("a")));
    EXPECT_EQ(Gems(), 80);
}

// Each character in turn, in a file with three receipts.
TEST_F(StorePurchaseTest, ADamagedReceiptTakesNoOtherAlong) {
    const LocalPurchases all{
        {"com.ombrik.gems.80", "com.ombrik.noads"},
        {{"4f1c-1", "com.ombrik.gems.80"}, {"4f1c-2", "com.ombrik.noads"}, {"4f1c-3", "com.ombrik.gems.80"}}};
    all.Write();
    const std::string whole = *Files::Read("purchases.json");
    // One changed character may spoil the receipt in which it stands, so two of the three must be
    // found again, with id and product unchanged. This also holds when it hits a bracket or a
    // comma between them.
    for (std::size_t i = 0; i < whole.size(); ++i) {
        std::string text = whole;
        text[i] = '#';
        Files::Write("purchases.json", text);
        const LocalPurchases read = LocalPurchases::Read();
        int found = 0;
        for (const auto& [id, product] : all.Unfinished) {
            const auto same = read.Unfinished.find(id);
            found += same != read.Unfinished.end() && same->second == product;
        }
        EXPECT_GE(found, 2) << text;
        // A second reading has to find as many receipts as the first, so reading a damaged file
        // may not lose more of it.
        EXPECT_EQ(LocalPurchases::Read().Unfinished.size(), read.Unfinished.size())
            << "read again at the next start";
    }
}

TEST_F(StorePurchaseTest, WhatABundleHeldIsOwnedAndThenShown) {
    GamePhase::Set(GameState::Pregame);  // a run would go on behind the popup
    // The 200 gems are in the wallet at once, so they aren't lost if the game ends before the
    // popup. The displayed amount stays at 0 until the popup closes and then catches up.
    EXPECT_TRUE(handler.OnPurchaseComplete(Purchase("a", "com.ombrik.bundle.firststeps")));
    EXPECT_EQ(Gems(), 200);
    for (int frame = 0; frame < 100; ++frame) Engine::Step(0.02);
    const auto popup = Popup::TryGetActive<RewardPopup>();
    ASSERT_TRUE(popup);
    EXPECT_EQ(popup->Owner()->GetComponentsInChildren<RewardView>().size(), 4u)
        << "equal cards are one entry";
    const auto shownGems = [] { return GetWallet()->GetDisplayAmount(ItemNames::Diamonds); };
    EXPECT_EQ(shownGems(), 0);
    popup->Close();
    for (int frame = 0; frame < 100; ++frame) Engine::Step(0.02);
    EXPECT_EQ(shownGems(), 200);
}

TEST_F(StorePurchaseTest, WhatTheStoreDeliversAtTheStartIsShown) {
    // Both receipts are written before the game starts anew, as if the last session had ended
    // between payment and gift. They are held back until the main scene is there and then give 80
    // and 200 gems.
    LocalPurchases{{}, {{"a", "com.ombrik.gems.80"}, {"b", "com.ombrik.bundle.firststeps"}}}.Write();
    Engine::Reset();
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    ASSERT_TRUE(StepUntil([] { return Scenes::Find("MainScene") != nullptr; }));
    EXPECT_EQ(Gems(), 0) << "nobody would see where they come from";
    WaitForStore();
    EXPECT_EQ(Gems(), 280);
    GamePhase::Set(GameState::Pregame);
    EXPECT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<RewardPopup>()); }));
}

TEST_F(StorePurchaseTest, TheFirstPurchaseOfAPackCountsTwice) {
    const auto card =
        MakeObject(R"({"use": "shop/Pack", "picture": "icons/Gem", "settings": "shop/GemPacks/Gems80"})");
    const auto button = card->GetComponentInChildren<PurchaseButton>();
    // The button can't be pressed as soon as it is made, so the test waits until the pack can be
    // bought.
    ASSERT_TRUE(StepUntil([&] { return button->IsPurchasable(); }));
    const auto banner = MakeObject(R"({"use": "shop/FirstPurchaseBanner"})")->FindBelow("Banner");
    // The first purchase gives 80 gems and a bonus of 80, the second 80 alone, hence 160 and 240.
    // The marks on the card and the banner may promise the bonus only before the first one.
    for (const double gems : {160, 240}) {
        EXPECT_EQ(card->FindBelow("Bonus")->IsActive(), gems == 160);
        EXPECT_EQ(banner->IsActive(), gems == 160);
        button->Purchase();
        WaitForStore();
        EXPECT_EQ(Gems(), gems);
    }
}

TEST_F(StorePurchaseTest, TheCounterNeverRunsBackWhileAPackAndItsBonusArrive) {
    GetWallet()->Add(ItemNames::Diamonds, 100);
    const auto counter = MakeObject(R"({"use": "ui/Counter", "currency": "items/Diamonds"})");
    const auto card =
        MakeObject(R"({"use": "shop/Pack", "picture": "icons/Gem", "settings": "shop/GemPacks/Gems80"})");
    const auto button = card->GetComponentInChildren<PurchaseButton>();
    ASSERT_TRUE(StepUntil([&] { return button->IsPurchasable(); }));
    button->Purchase();
    std::vector<int> shown;
    bool hasFlown = false;
    // The condition also serves to note the counter at each step. It must have seen something fly
    // before it may end, because nothing flies yet at the beginning. From 100 the counter has to
    // reach 260, and a lower number on the way would break the order.
    EXPECT_TRUE(StepUntil([&] {
        shown.push_back(std::stoi(counter->FindBelow("Amount")->GetComponent<Text>()->GetText()));
        const bool isFlying = FlyingCurrencyService::Instance()->HasActiveAnimations();
        hasFlown = hasFlown || isFlying;
        return hasFlown && !isFlying;
    }));
    EXPECT_TRUE(std::ranges::is_sorted(shown));
    EXPECT_EQ(shown.back(), 260);
}

TEST_F(StorePurchaseTest, TheBonusComesWithThePurchaseAlsoWhenTheShopHasGone) {
    const auto card =
        MakeObject(R"({"use": "shop/Pack", "picture": "icons/Gem", "settings": "shop/GemPacks/Gems80"})");
    const auto button = card->GetComponentInChildren<PurchaseButton>();
    ASSERT_TRUE(StepUntil([&] { return button->IsPurchasable(); }));
    // The store stays silent, so the promise of a bonus is still open when the card is destroyed.
    // It must be kept outside the button and belong to the pack that was pressed: the 500 gems of
    // another product come without it, the next 80 come doubled and make 660, and the following 80
    // come alone and make 740.
    Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Store.Next = {"Never"};
    button->Purchase();
    Destroy(card);
    Engine::Step(1.0 / 60);
    EXPECT_TRUE(handler.OnPurchaseComplete(Purchase("other", "com.ombrik.gems.500")));
    EXPECT_EQ(Gems(), 500) << "nobody has seen a bonus of that one";
    for (const double gems : {660, 740}) {
        EXPECT_TRUE(handler.OnPurchaseComplete(Purchase(std::to_string(gems))));
        EXPECT_EQ(Gems(), gems);
    }
}

TEST_F(StorePurchaseTest, ADeferredPurchaseBlocksNothingAndIsGivenWhenItComes) {
    IAPTransaction price("com.ombrik.gems.80", OfferType::None, true);
    int paid = 0;
    const auto count = [&](bool isPaid) { paid += isPaid; };
    price.ExecuteTransaction(count, TransactionLocation::MainShop);
    // A deferred purchase may take days to be approved, so it must free the price for the next
    // one. Its callback is still called when the receipt arrives. No frame is stepped here, so the
    // local store can't answer in between.
    handler.OnPurchaseDeferred(Purchase("a"));
    handler.OnPurchaseComplete(Purchase("a"));
    EXPECT_EQ(paid, 1);
    price.ExecuteTransaction(count, TransactionLocation::MainShop);
    handler.OnPurchaseComplete(Purchase("b"));
    EXPECT_EQ(paid, 2);
}

// Both play without hearing of each other, and whoever has saved later keeps his wallet.
TEST_F(StorePurchaseTest, WhatTwoDevicesBoughtIsGivenOnceWhicheverWalletCounts) {
    const auto manager = NakamaManager::Instance();
    manager->CanReload = nullptr;  // a new player is in his first run at once
    DateTime now = Clock::UtcNow();
    Clock::ReplaceUtc([&] { return now; });
    double gems = 0;
    // In the first round the other device saves last and its wallet counts; in the second this one
    // does. The round is part of each transaction id, since a repeated id would give nothing.
    for (const bool isOtherLater : {true, false}) {
        const std::string round = isOtherLater ? "1" : "2";
        ASSERT_TRUE(Await(manager->Data()->SendPendingData()));
        const auto buy = [&] {
            // Without a connection the purchase stays on this device, so that the server's wallet
            // can change without knowing of it. Touch marks the data as changed at the new time,
            // which decides whose wallet is later.
            Device::SetInternetReachable(false);
            now = now + TimeSpan::FromMinutes(1);
            manager->Data()->Touch();
            EXPECT_TRUE(handler.OnPurchaseComplete(Purchase("here" + round)));
            EXPECT_EQ(Gems(), gems + 80);
            Device::SetInternetReachable(true);
        };
        if (isOtherLater) buy();
        now = now + TimeSpan::FromMinutes(1);
        const ReadStorageObjectsRequest request{{{"PlayerData", "CurrencySave", manager->UserId()}}};
        StorageObject other = Await(manager->GetClient().ReadStorageObjectsAsync(request))->Objects.at(0);
        CurrencySave wallet;
        ReadRecord(wallet, *other.Value);
        wallet.GetOrCreateData(ItemNames::Diamonds).Amount += 500;
        // The gems and the receipt are written together, as the other device would do it. The
        // receipt is what lets this device see that a purchase is missing from its own wallet, or
        // already paid in the other.
        wallet.NotePurchase("there" + round, "com.ombrik.gems.500");
        Await(manager->GetClient().WriteStorageObjectsAsync(
            WriteStorageObjectsRequest{{{other.Collection, other.Key, WriteRecord(wallet), other.Version}}}));
        if (!isOtherLater) buy();

        manager->SavePendingData().Forget();
        // Each round must add 80 and 500, whichever wallet is kept. The sum alone could be right
        // for a moment, so another 300 frames, about five seconds, must leave it unchanged.
        gems += 580;
        EXPECT_TRUE(StepUntil([&] { return !NakamaManager::ReloadingGame() && Gems() == gems; })) << Gems();
        for (int frame = 0; frame < 300; ++frame) Engine::Step(1.0 / 60);
        EXPECT_EQ(Gems(), gems);
    }
    // The clock reads a local variable of this test and must be released before that goes.
    Clock::ReplaceUtc(nullptr);
}

}  // namespace
}  // namespace ombrik
