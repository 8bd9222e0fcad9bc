/*
 * Tests when a full-screen ad may come, that the game gets control back afterwards, and how a
 * purchase ends the ads. The fixture makes an ad at the end of a match permissible, and the tests
 * then change single conditions. ShowInterstitialAsync() checks configuration and save, may open
 * PreFsPopUp as a warning, plays the ad on the local network and tells its callback whether one
 * was shown. Input stays blocked meanwhile, so several tests check IsInputFree() at the end. An ad
 * has to be loaded before the next can be shown, hence the waits for IsInterstitialAvailable().
 */
#include "commerce/BuyGemsCanvasController.h"
#include "commerce/ads/FullScreenInterstitialService.h"
#include "commerce/ads/InterstitialPopUps.h"
#include "common/localization/Localization.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/popups/WarningPopup.h"
#include "lobby/settings/UISettingsMenuController.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/input/Input.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioSource.h"
#include "platform/system/Preferences.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class InterstitialTest : public GameTest {
protected:
    // Sets every condition so that an ad comes at once. SceneOn 1 satisfies "chapter": 2, while 0
    // does not. With a cooldown of -1 and IsWarningShown set, no warning gets in the way; tests
    // that want one change either of the two.
    InterstitialTest() {
        config = GetRemoteConfiguration<FullScreenInterstitialRemoteConfig>();
        config->TriggerExitGame = false;
        config->Enabled = config->TriggerEndMatch = true;
        config->JsonConfig = R"({"chapter": 2})";
        config->OnRead();
        config->PreFsPopUpCooldown = -1;
        GetData<FullScreenInterstitialSaveData>()->IsWarningShown = true;
        GetData<GameParams>()->SceneOn = 1;
        Network().Settings.InterstitialSeconds = 1;
    }
    // The cast holds because the tests run on the local backend; with another one it would be
    // undefined behaviour.
    static LocalAdNetwork& Network() {
        return static_cast<LocalGrindleBackend&>(Grindle::Backend()).AdNetwork();
    }
    // Returns the value with which the callback is called.
    bool Show(const char* trigger = "triggerEndMatch") {
        std::optional<bool> result;
        const auto flow = service->ShowInterstitialAsync(
            trigger, [&](bool isShown) { result = isShown; }, true);
        EXPECT_TRUE(StepUntil([&] { return result.has_value(); }));
        EXPECT_TRUE(StepUntil(&Grindle::IsInterstitialAvailable));
        return result.value_or(false);
    }

    Ref<FullScreenInterstitialService> service = GetFullScreenInterstitialService();
    Ref<FullScreenInterstitialRemoteConfig> config;
};

TEST_F(InterstitialTest, ComesOnlyWhereAndWhenItMay) {
    EXPECT_TRUE(Show());
    EXPECT_TRUE(service->ShouldActivateNoAdsSign());
    EXPECT_FALSE(Show("triggerExitGame"));
    Preferences::SetInt("triggerExitGame", 1);  // a switch for developers
    EXPECT_TRUE(Show("triggerExitGame"));
    // The player is in wave 1, so this excludes the current one.
    config->ExcludeWaves = {1};
    EXPECT_FALSE(Show());
    config->ExcludeWaves.clear();
    GetData<GameParams>()->SceneOn = 0;  // a player who has once fulfilled the conditions keeps getting ads
    EXPECT_TRUE(Show());
    const auto save = GetData<FullScreenInterstitialSaveData>();
    // The ads shown above have left this flag set, and it outweighs the conditions. Once it is
    // cleared, SceneOn 0 counts again and no ad comes.
    save->AllConditionsSatisfied = false;
    save->Save();
    EXPECT_FALSE(Show());
}

TEST_F(InterstitialTest, ThePopupBeforeItLetsGoOfTheInputWhicheverWayItEnds) {
    const auto context = BaseGameContext::Instance();
    // Starts the flow, waits for the warning and checks that it holds the input. The flow object
    // is gone when this returns, but the callback still comes later, so the result has to live
    // outside.
    const auto open = [&](std::optional<bool>& result) {
        GetData<FullScreenInterstitialSaveData>()->IsWarningShown = false;
        const auto flow =
            service->ShowInterstitialAsync("triggerEndMatch", [&](bool isShown) { result = isShown; });
        EXPECT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<PreFsPopUp>()); }));
        EXPECT_FALSE(context->IsInputFree());
        return Scenes::FindFirst<PreFsPopUp>();
    };
    std::optional<bool> result;
    open(result)->ContinueWithAds();
    EXPECT_TRUE(StepUntil([&] { return result && context->IsInputFree(); }));
    EXPECT_EQ(result, true);
    EXPECT_TRUE(StepUntil(&Grindle::IsInterstitialAvailable));
    result.reset();
    // No answer is given here, so just the input is checked, not the result.
    Destroy(open(result)->Owner());  // the popup was closed from outside
    EXPECT_TRUE(StepUntil([&] { return context->IsInputFree(); }));
    result.reset();
    open(result)->RemoveAds();
    // Read without a step in between: the choice to remove ads reports false at once, and the
    // purchase goes on after that.
    EXPECT_EQ(result, false);
    EXPECT_TRUE(StepUntil([&] { return context->IsInputFree() && service->IsAdFree(); }));
}

// "End run" lies where the popup then sells the end of all ads.
TEST_F(InterstitialTest, TheSecondTouchOfADoubleTapBuysNothing) {
    for (int frame = 0; frame < 20; ++frame) Engine::Step(0.1);  // until the start's cover has gone
    GetData<FullScreenInterstitialSaveData>()->IsWarningShown = false;
    const auto flow = service->ShowInterstitialAsync("triggerEndMatch");
    ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<PreFsPopUp>()); }));
    const auto popup = Scenes::FindFirst<PreFsPopUp>();
    // Taps the place of the price on the screen, as a finger would, and tells whether the popup
    // has gone, be it destroyed or merely hidden. The first tap comes about 0.4 seconds after the
    // popup and is ignored. The second comes after about 1 second (0.4 + 0.2 + 0.4) and counts.
    const auto isClosedByATap = [&] {
        for (int frame = 0; frame < 4; ++frame) Engine::Step(0.1);
        Input::Tap(RectTransform::Of(*popup->Owner()->FindBelow("Price"))->WorldRect().Center());
        for (int frame = 0; frame < 4; ++frame) Engine::Step(0.05);
        return !popup || !popup->IsVisible();
    };
    EXPECT_FALSE(isClosedByATap());
    EXPECT_TRUE(isClosedByATap());
}

TEST_F(InterstitialTest, TheWarningHasItsPauseWhichAClockThatWasAYearAheadDoesNotProlong) {
    config->PreFsPopUpCooldown = 60'000;
    const DateTime now = Realtime::UtcNow();
    // With a pause of 60 seconds, a warning 20 seconds ago is too recent and one 61 seconds ago is
    // not. A time in the future doesn't count as recent, and the default DateTime stands for a
    // warning that was never shown.
    for (const auto& [last, isWarned] : {std::pair(now - TimeSpan::FromSeconds(20), false),
                                         {now - TimeSpan::FromSeconds(61), true},
                                         {now + TimeSpan::FromDays(370), true},
                                         {DateTime(), true}}) {
        GetData<FullScreenInterstitialSaveData>()->PreFsPopUpShownTime = last;
        const auto flow = service->ShowInterstitialAsync("triggerEndMatch");
        // The flow is done while the warning is still open, so this waits for the decision, not
        // for the ad.
        EXPECT_TRUE(StepUntil([&] { return flow.IsDone(); }));
        const auto warning = Scenes::FindFirst<PreFsPopUp>();
        EXPECT_EQ(bool(warning), isWarned) << (last - now).TotalSeconds();
        if (warning) {
            warning->ContinueWithAds();
            // Waits until the loaded ad is used up. Otherwise the wait below would be satisfied by
            // the old one, and the next round would begin during this ad.
            EXPECT_TRUE(StepUntil([&] { return !warning && !Grindle::IsInterstitialAvailable(); }));
        }
        EXPECT_TRUE(StepUntil(&Grindle::IsInterstitialAvailable));
    }
    bool isOver = false;
    // The last round has just stored a new time, so the ad must run through without anyone
    // answering a popup.
    const auto next = service->ShowInterstitialAsync("triggerEndMatch", [&](bool) { isOver = true; });
    EXPECT_TRUE(StepUntil([&] { return isOver; })) << "he was warned just now";
}

TEST_F(InterstitialTest, TheGameWaitsForTheEndOfALongOne) {
    Network().Settings.InterstitialSeconds = 15;
    const double start = Clock::UnscaledTime();
    EXPECT_TRUE(Show());
    // The callback may not come before the ad has run its full 15 seconds.
    EXPECT_GE(Clock::UnscaledTime() - start, 15);
    // An ad that never ends by itself: the service has to give up waiting, call back and free the
    // input.
    Network().Settings.InterstitialSeconds = 1e9;  // as if the network forgot to tell its end
    bool isOver = false;
    const auto flow = service->ShowInterstitialAsync("triggerEndMatch", [&](bool) { isOver = true; });
    EXPECT_TRUE(StepUntil([&] { return isOver; }, 0.5));
    EXPECT_TRUE(BaseGameContext::Instance()->IsInputFree());
}

TEST_F(InterstitialTest, ANetworkThatNeverAnswersGivesTheGameBack) {
    Network().Settings.NeverAnswers = 1;
    const double start = Clock::UnscaledTime();
    std::optional<bool> result;
    const auto flow =
        service->ShowInterstitialAsync("triggerEndMatch", [&](bool isShown) { result = isShown; });
    EXPECT_TRUE(StepUntil([&] { return result.has_value(); }));
    // The answer false means that no ad was shown, and it must come within 6 seconds.
    EXPECT_EQ(result, false);
    EXPECT_LT(Clock::UnscaledTime() - start, 6);
    EXPECT_TRUE(BaseGameContext::Instance()->IsInputFree());
}

TEST_F(InterstitialTest, WhoEndsTheAdsIsToldHowThatWentAlsoOnASecondDevice) {
    auto& store = static_cast<LocalGrindleBackend&>(Grindle::Backend());
    // Waits for the message, checks the start of its text and its sound, and closes it so that the
    // next call can't find the same one. A failed ASSERT leaves just this lambda, and the test
    // goes on.
    const auto expectMessage = [](const char* key, const char* sound = "sounds/Bought") {
        ASSERT_TRUE(StepUntil([] { return bool(Popup::TryGetActive<WarningPopup>()); })) << key;
        const auto popup = Popup::TryGetActive<WarningPopup>();
        const std::string text = popup->Owner()->FindBelow("Description")->GetComponent<Text>()->GetText();
        EXPECT_THAT(text, testing::StartsWith(Localization::GetTranslation(key)));
        EXPECT_EQ(popup->Owner()->GetComponent<AudioSource>()->Clip(), Assets::Load<AudioClip>(sound));
        popup->Close();
        Engine::Step(0.1);
    };
    store.PurchaseFailure = TeskerPurchaseFailureReason::PaymentDeclined;
    service->OnRemoveAdsButtonClicked();
    expectMessage("PaymentDeclined", "sounds/Refused");
    EXPECT_FALSE(Popup::TryGetActive<ProcessingPopup>());
    // A declined payment must leave the ads as they were.
    EXPECT_TRUE(Show());
    // Two offers in different places stay open during the purchase. Both have to vanish by
    // themselves, without being built again.
    const auto open = {
        Instantiate(Assets::Load<SceneObject>("shop/NoAds"))->FindBelow("NoAdsCard"),
        BuyGemsCanvasController::Open(TransactionLocation::GetMore, BackdropUsage::TriggerEvent)
            ->Owner()
            ->FindBelow("NoAds1")};
    Engine::Step(0.1);
    for (const auto& offer : open) EXPECT_TRUE(offer->IsActive());
    store.PurchaseFailure.reset();
    service->OnRemoveAdsButtonClicked();
    expectMessage("l_no_ads_info");
    for (const auto& offer : open) EXPECT_FALSE(offer->IsActive());
    EXPECT_FALSE(Show());
    // The store may answer while the run is left. It kept the purchase as one that nobody had handled.
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
    ASSERT_TRUE(StepUntil([] { return !PopupSystem::Current(); }));
    service->OnRemoveAdsButtonClicked();
    expectMessage("l_no_ads_info");
    // It isn't enough to tell the player: the purchase must also be settled with the store.
    EXPECT_THAT(store.UnfinishedPurchases(), testing::IsEmpty());

    // As if the account was loaded on another device, without the purchase.
    service->SetAdFree(false);
    GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased = false;
    const auto settings = Popup::New<UISettingsMenuController>().Build();
    settings->OnRestorePurchasesPressed();
    Destroy(settings->Owner());  // who doesn't wait for the store is told all the same
    expectMessage("l_restored");
    EXPECT_FALSE(Show());
}

TEST_F(InterstitialTest, WhoPaysEnoughSeesNoneAnyMore) {
    EXPECT_EQ(config->MinimumPurchaseUsd, 0) << "a popup says that any purchase ends them";
    // The limit is inclusive: 4.98 is too little and 4.99 is enough. Both sides come from the same
    // float literal, so the comparison at the limit is exact.
    config->MinimumPurchaseUsd = 4.99f;
    const auto buy = [&](const char* id, float price) {
        ProductReceivedInfo product;
        product.ProductId = id;
        product.UsdPrice = price;
        service->OnPurchaseComplete(product);
        return service->IsAdFree();
    };
    EXPECT_FALSE(buy("small", 4.98f));
    EXPECT_TRUE(buy("large", 4.99f));
    EXPECT_FALSE(Show());
    service->SetAdFree(false);
    // While ads are switched off, an ordinary purchase doesn't end them, not even one of 9.99. The
    // product made for it does, although its 2.99 lies below the minimum.
    config->Enabled = false;
    EXPECT_FALSE(buy("large", 9.99f));
    EXPECT_TRUE(buy("com.ombrik.noads", 2.99f));  // also possible while there are no ads
    EXPECT_TRUE(GetData<FullScreenInterstitialSaveData>()->NoAdsPurchased);
    // The freedom from ads belongs to the player, so the service has to drop it when another one
    // takes over.
    NakamaManager::OnPlayerChanged().Raise();
    EXPECT_FALSE(service->IsAdFree()) << "the next one hasn't paid";
}

}  // namespace
}  // namespace ombrik
