#include "commerce/CurrencyFreebieController.h"
#include "commerce/ads/AdConfigs.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "commerce/ads/RvPlacementService.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/ui/EventSystem.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class FreebiesTest : public GameTest {
protected:
    static double Amount(ItemNames item) { return GetWallet()->GetAmount(item); }
    template <class T>
    Ref<T> Show(const std::string& name) {
        const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"));
        Engine::Step(0.1);
        return shop->FindBelow(name)->template GetComponent<T>();
    }
};

TEST_F(FreebiesTest, GiveOnceADay) {
    const auto coins = Show<CurrencyFreebieController>("FreeBlueCoins");
    int times = 0;
    coins->FreebiesAvailable.Add([&] { ++times; });
    const double before = Amount(ItemNames::BlueCoins);
    coins->OnPressed();
    coins->OnPressed();
    const double gift =
        GetWallet()->GetConversion(ItemNames::Diamonds, ItemNames::BlueCoins)->GetAmountOut(3);
    EXPECT_EQ(Amount(ItemNames::BlueCoins), before + gift);
    EXPECT_FALSE(coins->IsClaimable());
    Timer::TryGet("BlueCoinFreebie")->Complete();
    EXPECT_TRUE(coins->IsClaimable());
    EXPECT_EQ(times, 1);
}

TEST_F(FreebiesTest, TheSurpriseIsPaidByAVideoAlsoWhenTheShopHasGone) {
    const auto placements = GetRvPlacementService();
    const auto config = GetRemoteConfiguration<RvPlacementRemoteConfig>();
    config->JsonConfig = R"({"placements": [{"id": "rotating_daily", "limits": {"period_ms": 3600000},
                             "rewards": {"Diamonds": 8, "Nothing": 5}}]})";
    config->OnRead();
    placements->ResetAllData();
    const auto surprise = Show<RandomFreebieController>("FreeSurprise");
    const double before = Amount(ItemNames::Diamonds);
    surprise->OnPressed();
    Destroy(surprise->Owner());
    ASSERT_TRUE(StepUntil([] { return Timer::TryGet("RandomFreebie") != nullptr; }));
    EXPECT_EQ(Amount(ItemNames::Diamonds), before + 8);
    const auto again = Show<RandomFreebieController>("FreeSurprise");
    EXPECT_FALSE(again->IsClaimable());
}

TEST_F(FreebiesTest, AVideoButtonShowsWhatAPressTakes) {
    const auto button = Instantiate(Assets::Load<SceneObject>("run/VideoButton"));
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
    button->SetActive(false);
    button->SetActive(true);
    EXPECT_EQ(shown(), "Ticket");
    button->GetComponent<RewardedADButtonController>()->OnClick();
    EXPECT_EQ(Amount(ItemNames::SkipTicket), 0);
    EXPECT_NE(shown(), "Ticket");
}

}  // namespace
}  // namespace ombrik
