/*
 * Checks how a blessing is started by a video or owned for good after a purchase, and what the
 * popup does to the run behind it. The tests call the purchase entry points directly and then step
 * the engine, because rewards, closing and redrawing take frames. The blessing service, the pause
 * settings and the saves outlive a popup, so results are read there, and a pause or purchase made
 * by a test is taken back at its end.
 */
#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/GameStateManager.h"
#include "board/input/GearInputController.h"
#include "commerce/prices/PurchaseButton.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/records/BlessingData.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/timers/Timer.h"
#include "run/WorldSettingsManager.h"
#include "run/blessings/BlessingActivationListener.h"
#include "run/blessings/BlessingsButton.h"
#include "run/blessings/BlessingsPopUp.h"
#include "sdk_bridge/Grindle.h"
#include "tests/Content.h"
#include "tests/modes/Run.h"

namespace ombrik {
namespace {

class BlessingsTest : public RunTest {
protected:
    // Steps one frame after building, so that the popup has been updated once before a test looks
    // into it.
    static Ref<BlessingsPopUp> Open() {
        const auto popup = Popup::New<BlessingsPopUp>().Build();
        Engine::Step(1.0 / 60);
        return popup;
    }
    // The lambda holds the caller's own reference and waits until that reads as empty, so the
    // popup must not be used afterwards.
    static void Close(const Ref<BlessingsPopUp>& popup) {
        popup->Close();
        StepUntil([&] { return !popup; });
    }
    // Both lookups are dereferenced unchecked: the popup must have a child named like the
    // blessing, with an RvButton somewhere below it.
    static PurchaseButton& VideoOf(const BlessingsPopUp& popup, const char* blessing) {
        return *popup.Owner()->FindBelow(blessing)->FindBelow("RvButton")->GetComponent<PurchaseButton>();
    }

    // A reference into the service's own record, so a test sees a blessing start or end without
    // fetching it again.
    BlessingData& speed = GetBlessingsService()->GetBlessingData(BlessingType::Speed);
};

TEST_F(BlessingsTest, AVideoStartsOneOnceAlsoWhenThePopupHasGone) {
    ASSERT_TRUE(StepUntil(&Grindle::IsRewardedVideoAvailable));
    const auto popup = Open();
    VideoOf(*popup, "Speed").Purchase();
    EXPECT_FALSE(speed.IsActive()) << "nobody has seen the video yet";
    // Closes the popup while the reward is still outstanding; the blessing must start without it.
    Close(popup);
    ASSERT_TRUE(StepUntil([&] { return speed.IsActive(); }));
    EXPECT_EQ(speed.SubLevel(), 1);
    // The listener is made after the blessing has begun and its child starts inactive, so the sign
    // can only show if the listener also reports a state it didn't see change.
    const auto sign = MakeObject(R"({
        "BlessingActivationListener": {"blessingType": "Speed", "onActivated": {"call": "Sign.SetActive", "argument": true},
                                       "onDeactivated": {"call": "Sign.SetActive", "argument": false}},
        "children": [{"name": "Sign", "active": false}]})");
    EXPECT_TRUE(sign->Find("Sign")->IsActive()) << "also on what comes later";
    const auto again = Open();
    EXPECT_FALSE(VideoOf(*again, "Speed").Owner()->IsActiveInHierarchy());
    EXPECT_TRUE(VideoOf(*again, "Health").Owner()->IsActiveInHierarchy());
    speed.Timer->Complete();
    EXPECT_FALSE(sign->Find("Sign")->IsActive());
}

TEST_F(BlessingsTest, ThePopupStopsARunAndLeavesAPausedOnePaused) {
    const auto settings = WorldSettingsManager::Instance();
    Close(Open());
    EXPECT_FALSE(WorldSettingsManager::IsPaused());
    GameStateManager::Instance()->SetGameState(GameState::Store);
    // The second pass pauses under another name first. Closing the popup may lift its own pause
    // but not that one, so the game has to stay paused.
    for (const bool wasPaused : {false, true}) {
        settings->SetPause(wasPaused, "somebody");
        const auto popup = Open();
        EXPECT_TRUE(WorldSettingsManager::IsPaused());
        Close(popup);
        EXPECT_EQ(WorldSettingsManager::IsPaused(), wasPaused);
        // A false answer means that no block under this name was left to lift, because closing had
        // already done so.
        EXPECT_FALSE(Scenes::FindFirst<GearInputController>()->UnblockInput("BlessingsPopUp")) << "it was";
    }
    settings->SetPause(false, "somebody");
}

TEST_F(BlessingsTest, WhoeverHasBoughtThemHasThemAlwaysAndIsNotedOnce) {
    ProductReceivedInfo product;
    product.ProductId = BlessingsService::UnlimitedProduct;
    product.TransactionID = "bought";
    const auto popup = Open();
    EXPECT_TRUE(popup->Owner()->FindBelow("Unlimited")->IsActive());
    const auto button = Scenes::FindFirst<BlessingsButton>()->Owner();
    EXPECT_FALSE(button->FindBelow("ActiveGlow")->IsActive());
    IAPPurchaseHandler handler;
    // A purchase of some other product must leave the unlimited offer in place.
    handler.OnPurchaseComplete({.ProductId = "com.ombrik.gems.80", .TransactionID = "another"});
    EXPECT_TRUE(popup->Owner()->FindBelow("Unlimited")->IsActive());
    handler.OnPurchaseComplete(product);
    EXPECT_TRUE(button->FindBelow("ActiveGlow")->IsActive());
    EXPECT_GT(button->FindBelow("Label")->SiblingIndex(), button->FindBelow("ActiveGlow")->SiblingIndex());
    // Delivers the same transaction a second time, as a store may do; the purchase must stay noted
    // and the blessings must stay owned.
    handler.OnPurchaseComplete(product);
    EXPECT_FALSE(popup->Owner()->FindBelow("Unlimited")->IsActive());
    EXPECT_TRUE(GetData<CurrencySave>()->HasPurchase("bought"));
    EXPECT_EQ(GetBlessingsService()->GetActiveBlessingsAnalyticsString(), "speed,currency,health");
    // No shortest timer is reported to an owner, although speed still has a timer that can run
    // out, as the steps below show.
    EXPECT_EQ(GetBlessingsService()->GetShortestActiveTimer(), nullptr);
    EXPECT_EQ(speed.SubLevel(), 1);
    speed.Timer->Complete();  // it begins anew
    EXPECT_EQ(speed.SubLevel(), 2);
    Engine::Step(1.0 / 60);
    EXPECT_FALSE(VideoOf(*popup, "Speed").Owner()->IsActive());
    // The purchase is withdrawn before the reset, since an owner's blessing starts again when its
    // timer ends.
    GetBlessingsService()->UnBuyIAP();
    GetBlessingsService()->ResetBlessings();
    EXPECT_FALSE(GetBlessingsService()->HasActiveBlessings());
}

// Minutes and seconds in second place keep two digits: 65 minutes are 1 h and 5 min, and 247
// seconds are 4 * 60 + 7.
TEST(BlessingsButtonTest, SaysHowLongTheNextOneRuns) {
    EXPECT_EQ(BlessingsButton::Format(TimeSpan::FromMinutes(65)), "1h05");
    EXPECT_EQ(BlessingsButton::Format(TimeSpan::FromSeconds(247)), "4:07");
}

}  // namespace
}  // namespace ombrik
