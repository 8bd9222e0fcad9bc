/*
 * Plays nine visits to the shop, each 25 hours after the last, in three time zones, and writes
 * what the offers allow on each day into one string. The fixture puts its own clock and local
 * offset in place before the game boots, so that the start already sees the simulated time. A
 * visit takes what can be bought or claimed, and later days depend on that, so the expected string
 * has to be read as one course from Thursday on.
 */
#include "commerce/CurrencyFreebieController.h"
#include "commerce/deals/DailyDealsService.h"
#include "commerce/offers/CustomizableOfferPopup.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/Realtime.h"
#include "items/ContextVariables.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/system/Preferences.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

struct Place {
    const char* Name;
    // The start in UTC is FirstVisit minus Zone: 9:00 on Thursday for Vienna, 15:30 on Wednesday
    // for Tokyo, 22:30 on Thursday for LosAngeles, whose ninth visit comes at 23:30 and so still
    // on the right day.
    double Zone, FirstVisit;  // hours of his clock
    bool HasSummerTime = false;
};

// He comes an hour later each day: in the east after midnight, long before that of UTC, in the west long after it.
class ShopWeekTest : public testing::TestWithParam<Place> {
protected:
    ShopWeekTest() {
        Engine::Reset();
        const Place& place = GetParam();
        const DateTime thursday(2026, 3, 26), summer(2026, 3, 29, 1);
        const DateTime start = thursday + TimeSpan::FromHours(place.FirstVisit - place.Zone);
        // Both functions outlive this constructor and therefore capture by copy, which copies
        // place too although it is a reference.
        Clock::ReplaceUtc([=] { return start + TimeSpan::FromSeconds(Clock::UnscaledTime()); });
        Clock::ReplaceLocalOffset([=](DateTime utc) {
            return TimeSpan::FromHours(place.Zone + (place.HasSummerTime && utc >= summer ? 1 : 0));
        });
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
        // The purchase date counts too, so that a bought pyramid still shows its state when it is
        // no longer on sale. CanPurchase is asked before CanClaim, so "b" wins if both hold.
        if (!IOfferService::IsActive(type) && !IOfferService::TryGetPurchaseDate(type)) return '-';
        return IOfferService::CanPurchase(type) ? 'b' : IOfferService::CanClaim(type) ? 'c' : 'w';
    }
    // Whether it opens by itself after a start.
    static bool OpensByItself(OfferType type) {
        GetContextVariables()->ShownOffers.clear();
        return IOfferService::CanAutoShow(type);
    }
    static void Wait(int hours) {
        for (int i = 0; i < hours; ++i) Engine::Step(3600);
    }
};

TEST_P(ShopWeekTest, EachDayBringsWhatIsItsOwnAlsoWhileTheShopIsClosed) {
    const auto deals = GetDailyDealsService();
    const auto shop = Instantiate(Assets::Load<SceneObject>("shop/Products"));
    const auto gift = shop->FindBelow("FreeGems")->GetComponent<CurrencyFreebieController>();
    const auto deal = shop->FindBelow("Deal50");
    constexpr OfferType ranks = OfferType::RANK_PYRAMID_1, summons = OfferType::SUMMON_PYRAMID_1,
                        unwanted = OfferType::RANK_PYRAMID_2;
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
            if (OpensByItself(type)) days += '!';
            IOfferService::MarkAsShown(type);
            IOfferService::StartOffer(type);
            // The claim is asked for after the purchase, so the first gift comes on the day of
            // buying. Ranks bought on Thursday give b, c, c up to Saturday, w on Sunday and b
            // again on Monday.
            if (IOfferService::CanPurchase(type)) IOfferService::Purchase(type);
            if (IOfferService::CanClaim(type)) IOfferService::Claim(type);
        }
        if (IOfferService::IsActive(OfferType::CUSTOMIZABLE_OFFER)) {
            days += " own";
            IOfferService::Purchase(OfferType::CUSTOMIZABLE_OFFER);
        }
        if (OpensByItself(unwanted)) days += " new";
        IOfferService::MarkAsShown(unwanted);
        days += ", ";
        shop->SetActive(false);
        shop->SetActive(true);
        EXPECT_TRUE(deal->FindBelow("Done")->IsActive());
        // Every other wait is spent with the shop closed, beginning with the first, so the change
        // of day is met both by an open shop and by one that opens later.
        shop->SetActive(isOpen = !isOpen);
        Wait(25);
    }
    // Both pyramids pay on three days, and can be bought again as soon as their days of the week come again. The offer that
    // players put together is there twice a week, for two days. What nobody wants opens by itself once a week.
    EXPECT_EQ(days, "b!- new, c!b!, c!c! own, wc!, b!w new, c!w own, c!w, ww, wb!, ");

    // The ninth wait has led to Saturday, or to 0:30 on Sunday in LosAngeles, so the offer of
    // these two days stands again. After 48 more hours they are over in each place.
    const auto offer = Popup::New<CustomizableOfferPopup>().Build();
    Engine::Step(0.1);
    const auto price = offer->Owner()->GetComponentInChildren<PurchaseButton>();
    EXPECT_TRUE(price->Owner()->IsActive());
    Wait(48);
    EXPECT_FALSE(price->Owner()->IsActive()) << "it stands open past its end";
}

// Vienna changes to summer time on the Sunday among the visits, at 1:00 UTC. The names become part
// of the test names, where spaces are not allowed.
INSTANTIATE_TEST_SUITE_P(Places, ShopWeekTest,
                         testing::Values(Place{"Vienna", 1, 10, true}, Place{"Tokyo", 9, 0.5},
                                         Place{"LosAngeles", -7, 15.5}),
                         [](const auto& place) { return place.param.Name; });

}  // namespace
}  // namespace ombrik
