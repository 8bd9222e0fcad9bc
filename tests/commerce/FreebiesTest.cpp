/*
 * Tests the gifts a player gets for nothing, for a video or for a ticket, and the gem price that
 * follows when the videos run out. Show() builds a new shop on every call, while wallet, timers
 * and saved placements are shared, so state can be checked across two shops. Placements are set by
 * writing JSON into the configuration, then OnRead() to take it in, then ResetAllData() where the
 * saved state should start anew. Rewards for videos come later than the press, so the tests step
 * the engine until they see them.
 */
#include "actions/blessings/BlessingsService.h"
#include "commerce/CurrencyFreebieController.h"
#include "commerce/ads/AdConfigs.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "commerce/ads/RvPlacementService.h"
#include "commerce/ads/RvSmallPack.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/ConfirmationPopup.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/BlessingData.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "run/blessings/BlessingsPopUp.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "sdk_bridge/zub/LocalAdNetwork.h"
#include "tests/Game.h"
#include "tests/commerce/Minor.h"

namespace ombrik {
namespace {

class FreebiesTest : public GameTest {
protected:
    static double Amount(ItemNames item) { return GetWallet()->GetAmount(item); }
    // Loads the whole product page and returns the part with this name, either the object itself
    // or its component T. The step before the search gives the new objects a frame to start.
    template <class T>
    Ref<T> Show(const std::string& name) {
        const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"));
        Engine::Step(0.1);
        if constexpr (std::is_same_v<T, SceneObject>)
            return shop->FindBelow(name);
        else
            return shop->FindBelow(name)->template GetComponent<T>();
    }
};

TEST_F(FreebiesTest, GiveOnceADay) {
    const auto coins = Show<CurrencyFreebieController>("FreeBlueCoins");
    int times = 0;
    // Connected after the shop has started, so what is raised during the start isn't counted. The
    // one expected call comes from the timer's end below.
    coins->FreebiesAvailable.Add([&] { ++times; });
    int counted = 0;
    const ScopedConnection count =
        GetNotificationService()->Subscribe(NotificationMeta::FreebieClaimed, [&](auto) { ++counted; });
    const double before = Amount(ItemNames::BlueCoins);
    coins->OnPressed();
    // The second press must change nothing: the balance rises by one gift and the notification
    // comes once.
    coins->OnPressed();
    // The gift is worth 3 Diamonds, converted by the wallet itself, so the test holds at whatever
    // rate applies.
    const double gift =
        GetWallet()->GetConversion(ItemNames::Diamonds, ItemNames::BlueCoins)->GetAmountOut(3);
    EXPECT_EQ(Amount(ItemNames::BlueCoins), before + gift);
    EXPECT_EQ(coins->GetRewardValueText(), "+" + NumberExtension::Format(gift));
    EXPECT_FALSE(coins->IsClaimable());
    Timer::TryGet("BlueCoinFreebie")->Complete();
    EXPECT_TRUE(coins->IsClaimable());
    EXPECT_EQ(times, 1);
    EXPECT_EQ(counted, 1) << "for quests";
}

TEST_F(FreebiesTest, TheSurpriseIsPaidByAVideoAlsoWhenTheShopHasGone) {
    const auto placements = GetRvPlacementService();
    const auto config = GetRemoteConfiguration<RvPlacementRemoteConfig>();
    // "Nothing" can't be given, so the draw has a certain result: 8 Diamonds.
    config->JsonConfig = R"({"placements": [{"id": "rotating_daily", "limits": {"period_ms": 3600000},
                             "rewards": {"Diamonds": 8, "Nothing": 5}}]})";
    config->OnRead();
    placements->ResetAllData();
    const auto surprise = Show<RandomFreebieController>("FreeSurprise");
    const double before = Amount(ItemNames::Diamonds);
    // The 8 here is the length of the word "Diamonds", not the amount, which stays 8 in the JSON.
    // The reward already drawn must still be paid in Diamonds, and BlueCoins follow with the next
    // draw.
    config->JsonConfig.replace(config->JsonConfig.find("Diamonds"), 8, "BlueCoins");  // it is drawn anew
    config->OnRead();
    surprise->OnPressed();
    // The controller goes while its video is under way, so the payment may not depend on it. The
    // timer's appearance shows that the claim has gone through.
    Destroy(surprise->Owner());
    ASSERT_TRUE(StepUntil([] { return Timer::TryGet("RandomFreebie") != nullptr; }));
    EXPECT_EQ(Amount(ItemNames::Diamonds), before + 8);
    const auto again = Show<RandomFreebieController>("FreeSurprise");
    // A newly built shop must find the running timer, not start with a fresh gift.
    EXPECT_FALSE(again->IsClaimable());
    EXPECT_EQ(placements->RotatingDaily()->Item, ItemNames::BlueCoins);

    // A saved reward that has become useless to the player is replaced when it is read. BlueCoins
    // are the one usable entry in the configuration.
    GetData<RvPlacementsSaveData>()->Placements["rotating_daily"].Rewards = {{"RankToken", 5}};
    GetWallet()->SetUse(ItemNames::RankToken, [] { return false; });
    EXPECT_EQ(placements->RotatingDaily()->Item, ItemNames::BlueCoins);

    // A saved reward that is still usable is kept, even though the configuration doesn't list it.
    // That changes once the player is a minor.
    GetData<RvPlacementsSaveData>()->Placements["rotating_daily"].Rewards = {{"MysterySummonToken", 1}};
    EXPECT_EQ(placements->RotatingDaily()->Item, ItemNames::MysterySummonToken);
    MakePlayerAMinor();
    config->JsonConfig.replace(config->JsonConfig.find("Nothing"), 7, "MysterySummonToken");
    config->OnRead();
    // Now the JSON offers BlueCoins and a MysterySummonToken, and a minor may get only the first.
    // One draw could be right by luck; with even odds, nine in a row would be so once in 512
    // times.
    for (int draw = 0; draw < 9; ++draw) {
        EXPECT_EQ(placements->RotatingDaily()->Item, ItemNames::BlueCoins);
        placements->SetNextRandomRotatingReward();
    }
}

TEST_F(FreebiesTest, AVideoThatIsLeftBeforeItsEndGivesNothing) {
    const auto surprise = Show<RandomFreebieController>("FreeSurprise");
    const auto pack = Show<SceneObject>("VideoPacks")->GetComponentInChildren<RvSmallPack>();
    const auto blessing =
        Popup::New<BlessingsPopUp>().Build()->Owner()->FindBelow("Speed")->FindBelow("RvButton");
    // Puts the amounts of all currencies and the state of the blessing into one string, so that a
    // gain in any of them shows, not just in the expected one.
    const auto owned = [] {
        std::string all;
        for (const auto& item : GetItemService()->GetAll<CurrencySO>()) all += Format("{0} ", item->Amount());
        return all +
               (GetBlessingsService()->GetBlessingData(BlessingType::Speed).IsActive() ? "blessed" : "");
    };
    const std::string before = owned();
    for (const std::function<void()>& press :
         {std::function<void()>([&] { surprise->OnPressed(); }), {[&] { pack->WatchVideo(); }}, {[&] {
              blessing->GetComponent<PurchaseButton>()->Purchase();
          }}}) {
        // Each press uses up a video, and without a loaded one there would be no advert to close.
        ASSERT_TRUE(StepUntil(&Grindle::IsRewardedVideoAvailable));
        press();
        ASSERT_TRUE(StepUntil([] { return bool(Scenes::FindFirst<LocalAdvert>()); }));
        Scenes::FindFirst<LocalAdvert>()->Close();
        // Three seconds in which a reward that comes late would still be noticed.
        for (int frame = 0; frame < 30; ++frame) Engine::Step(0.1);
        EXPECT_EQ(owned(), before);
    }
}

TEST_F(FreebiesTest, WhereAFreeButtonStoodAPriceInGemsAsksFirst) {
    const auto config = GetRemoteConfiguration<RvPlacementRemoteConfig>();
    config->JsonConfig =
        R"({"placements": [{"id": "small_pack_blue_coins", "limits": {"max_per_period": 2, "period_ms": 3600000}}]})";
    config->OnRead();
    GetRvPlacementService()->ResetAllData();
    const auto pack = Show<SceneObject>("VideoPacks")->GetComponentInChildren<RvSmallPack>();
    // The price is hidden while videos are left, so the search has to include inactive objects.
    const auto price = pack->Owner()->GetComponentInChildren<PurchaseButton>(true);
    std::string left;
    // Each round notes the count before it watches. With two videos per period that is "2 " and "1
    // ", and then the price takes the place of the button.
    while (!price->Owner()->IsActive()) {
        left += pack->Owner()->FindBelow("VideoCount")->GetComponent<Text>()->GetText() + " ";
        const double coins = Amount(ItemNames::BlueCoins);
        pack->WatchVideo();  // also while the next one is still loading
        ASSERT_TRUE(StepUntil([&] { return Amount(ItemNames::BlueCoins) > coins; }));
    }
    EXPECT_EQ(left, "2 1 ");

    GetWallet()->Add(ItemNames::Diamonds, 100);
    const double gems = Amount(ItemNames::Diamonds);
    // The steps after the click let the question open or the purchase go through before anything
    // is compared.
    const auto press = [&](const Ref<SceneObject>& button) {
        EventSystem::Click(button);
        Engine::Step(0.1);
        Engine::Step(0.1);
    };
    press(price->Button()->Owner());
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems);
    const auto question = Popup::TryGetActive<ConfirmationPopup>();
    ASSERT_TRUE(question);
    press(question->Owner()->FindBelow("ConfirmButton"));
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems - 10);
    // Of the 100 added gems, the first press takes none, its confirmation 10, and this press
    // another 10 without a question.
    press(price->Button()->Owner());
    EXPECT_EQ(Amount(ItemNames::Diamonds), gems - 20) << "it has asked";
    // 61 minutes in steps of one minute, just past the period of 3600000 ms, which is 60 minutes.
    for (int minute = 0; minute < 61; ++minute) Engine::Step(60);
    EXPECT_FALSE(price->Owner()->IsActive()) << "the next videos are there";
}

TEST_F(FreebiesTest, AVideoButtonShowsWhatAPressTakes) {
    const auto button = Instantiate(Assets::Load<SceneObject>("run/VideoButton"));
    // Joins the names of all icons that are active, so comparing with a single name also proves
    // that the other two are hidden.
    const auto shown = [&] {
        Engine::Step(0.1);
        std::string all;
        for (const char* icon : {"Video", "Wait", "Ticket"}) {
            if (button->FindBelow(icon)->IsActive()) all += icon;
        }
        return all;
    };
    Grindle::Backend().RewardedVideoLoaded.Raise(true);
    EXPECT_EQ(shown(), "Video");
    Grindle::Backend().RewardedVideoLoaded.Raise(false);
    EXPECT_EQ(shown(), "Wait");
    GetWallet()->Add(ItemNames::SkipTicket, 1);
    EXPECT_EQ(shown(), "Ticket");
    // Switching the button off and on must not lose the state, as no new event comes to tell it.
    button->SetActive(false);
    button->SetActive(true);
    EXPECT_EQ(shown(), "Ticket");
    int watched = 0;
    const ScopedConnection count =
        GetNotificationService()->Subscribe(NotificationMeta::RVWatched, [&](auto) { ++watched; });
    button->GetComponent<RewardedADButtonController>()->OnClick();
    EXPECT_EQ(watched, 1) << "quests count a skipped video, too";
    EXPECT_EQ(Amount(ItemNames::SkipTicket), 0);
    // The last ticket is spent. Whether a video is loaded by now is left open, so just the ticket
    // is ruled out.
    EXPECT_NE(shown(), "Ticket");
}

}  // namespace
}  // namespace ombrik
