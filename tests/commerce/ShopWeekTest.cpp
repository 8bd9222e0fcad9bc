#include "commerce/CurrencyFreebieController.h"
#include "commerce/deals/DailyDealsService.h"
#include "commerce/offers/CustomizableOfferPopup.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/Realtime.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/system/Preferences.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

// A player whose clock is put forward by an hour on a Sunday night, for summer time.
class ShopWeekTest : public testing::Test {
protected:
    ShopWeekTest() {
        Engine::Reset();
        const DateTime thursday(2026, 3, 26, 9), summer(2026, 3, 29, 1);
        Clock::ReplaceUtc([=] { return thursday + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
        Clock::ReplaceLocalOffset([=](DateTime utc) { return TimeSpan::FromHours(utc < summer ? 1 : 2); });
        Preferences::SetText("TimeServers", "");
        CheatSettings::PlayWithoutLessons();
        Scenes::Load("Boot");
        if (!StepUntil([] { return Scenes::Find("MainScene") && Realtime::IsKnown(); }))
            throw Error("The game does not start.");
        for (const char* lock : {"IAPShopDisplay", "BossesUnlock"}) GetData<UIUnlockSave>()->Unlock(lock);
    }
    ~ShopWeekTest() override { Engine::Reset(); }

    // "b": can be bought, "c": can be claimed, "w": wait, "-": not there.
    static char StateOf(OfferType type) {
        if (!IOfferService::IsActive(type) && !IOfferService::TryGetPurchaseDate(type)) return '-';
        return IOfferService::CanPurchase(type) ? 'b' : IOfferService::CanClaim(type) ? 'c' : 'w';
    }
    static void Wait(int hours) {
        for (int i = 0; i < hours; ++i) Engine::Step(3600);
    }
};

TEST_F(ShopWeekTest, EachDayBringsWhatIsItsOwnAlsoWhileTheShopIsClosed) {
    const auto deals = GetDailyDealsService();
    const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"));
    const auto gift = shop->FindBelow("FreeGems")->GetComponent<CurrencyFreebieController>();
    const auto deal = shop->FindBelow("Deal50");
    constexpr OfferType ranks = OfferType::RANK_PYRAMID_1, summons = OfferType::SUMMON_PYRAMID_1;
    std::string days;
    bool isOpen = true;
    for (const char* day : {"thursday", "friday", "saturday", "sunday", "monday", "tuesday", "wednesday",
                            "thursday", "friday"}) {
        SCOPED_TRACE(day);
        shop->SetActive(true);
        Engine::Step(0.1);
        EXPECT_EQ(deals->GetTodayAndRemaining().first, day);
        EXPECT_TRUE(deal->FindBelow("Price")->IsActive()) << "yesterday it was sold out";
        EXPECT_FALSE(deals->IsPurchased("pack_50"));
        deals->MarkPurchased("pack_50");
        EXPECT_TRUE(gift->IsClaimable());
        gift->OnPressed();
        for (const OfferType type : {ranks, summons}) {
            days += StateOf(type);
            if (days.back() == '-') continue;
            IOfferService::StartOffer(type);
            if (IOfferService::CanPurchase(type)) IOfferService::Purchase(type);
            if (IOfferService::CanClaim(type)) IOfferService::Claim(type);
        }
        days += " ";
        shop->SetActive(false);
        shop->SetActive(true);
        EXPECT_TRUE(deal->FindBelow("Done")->IsActive());
        shop->SetActive(isOpen = !isOpen);
        Wait(25);
    }
    // Both pyramids pay on three days, and can be bought again as soon as their days of the week come again.
    EXPECT_EQ(days, "b- cb cc wc bw cw cw ww wb ");

    Wait(24);  // until Saturday
    const auto offer = Popup::New<CustomizableOfferPopup>().Build();
    Engine::Step(0.1);
    const auto price = offer->Owner()->GetComponentInChildren<PurchaseButton>();
    EXPECT_TRUE(price->Owner()->IsActive());
    Wait(48);
    EXPECT_FALSE(price->Owner()->IsActive()) << "it stands open past its end";
}

}  // namespace
}  // namespace ombrik
