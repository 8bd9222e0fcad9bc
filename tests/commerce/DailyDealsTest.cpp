/*
 * Drives the daily deals service through its configuration, its save and a live shop section. Most
 * tests overwrite today's packs in the remote configuration, under the key from
 * GetTodayAndRemaining(), and ask the service again, so they depend on Today() reading the
 * configuration afresh. What was sold is tied to the date in DailyDealsSaveData, and CheckDay()
 * compares that date with the current day.
 */
#include "commerce/deals/DailyDealsRemoteConfig.h"
#include "commerce/deals/DailyDealsService.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "framework/views/UIService.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tests/Game.h"
#include "tests/commerce/Minor.h"

namespace ombrik {
namespace {

class DailyDealsTest : public GameTest {
protected:
    DailyDealsTest() {
        // The tests look up packs by the service's current day, so the real time must be known
        // first.
        StepUntil([] { return Realtime::IsKnown(); }, 1);
    }
    Ref<DailyDealsService> deals = GetDailyDealsService();
};

TEST_F(DailyDealsTest, HoldWhatThePlayerCanUse) {
    // This has to be a reference: the changes to a copy would never reach the service.
    auto& today =
        GetRemoteConfiguration<DailyDealsRemoteConfig>()->Deals[deals->GetTodayAndRemaining().first];
    // Bosses are locked, and the last two items don't exist.
    today = {{"PACK_50", {{"bossmodeticket", 5}, {"gold", 1}, {"GearDummy", 1}, {"greencoins", 30}}},
             {"pack_100", {{"Nothing", 5}}},
             {"pack_200", {{"Diamonds", 7}}}};
    const auto packs = deals->Today();
    ASSERT_EQ(packs.size(), 3u);
    // Three of the four rewards of PACK_50 are skipped, leaving 30 GreenCoins, and the names match
    // whatever their case. A pack without a usable reward isn't dropped but filled with a
    // MysterySummonToken.
    EXPECT_EQ(packs[0].Item->Id, ItemNames::GreenCoins);
    EXPECT_EQ(packs[0].Amount, 30);
    EXPECT_EQ(packs[1].Item->Id, ItemNames::MysterySummonToken);
    MakePlayerAMinor();
    EXPECT_EQ(deals->Today().size(), 2u) << "chance is nothing for minors";
    // Without pack_200 a minor would be left with pack_50 alone, and the service then offers
    // nothing rather than a single deal.
    today.pop_back();
    EXPECT_TRUE(deals->Today().empty());
}

TEST_F(DailyDealsTest, AreThreeOnEachDayAlsoForWhoeverHasEverything) {
    GetData<UIUnlockSave>()->Unlock("DailyChest");
    for (const ItemNames id : {ItemNames::RankToken, ItemNames::BossModeTicket, ItemNames::GearDummy})
        GetWallet()->SetUse(id, [] { return false; });
    auto& sold = GetRemoteConfiguration<DailyDealsRemoteConfig>()->Deals;
    // A copy, because the loop overwrites today's entry, which may still be waiting for its own
    // turn.
    const auto week = sold;
    for (const auto& [day, packs] : week) {
        sold[deals->GetTodayAndRemaining().first] = packs;
        EXPECT_EQ(deals->Today().size(), 3u) << day;
    }
}

TEST_F(DailyDealsTest, AreSoldOnceADayAlsoAWeekLater) {
    const auto pack = deals->Today().at(0);
    const auto result = DailyDealTransactionResult(pack.Id, {pack});
    result.OnTransactionCompleted({}, TransactionLocation::DailyDeals);
    const auto save = GetData<DailyDealsSaveData>();
    // The save now lies one day ahead of today. Such a small lead keeps the purchase, while a date
    // decades ahead or in the past clears it.
    save->Date =
        (*DateTime::TryParse(*save->Date, "yyyy-MM-dd") + TimeSpan::FromDays(1)).ToText("yyyy-MM-dd");
    deals->CheckDay();
    EXPECT_TRUE(deals->IsPurchased(pack.Id)) << "he has only travelled west";
    for (const char* day : {"2020-01-01", "2090-01-01"}) {  // long ago, or when the clock was wrong
        // The CheckDay() of the round before has cleared the mark, so without a new one the second
        // date would prove nothing.
        deals->MarkPurchased(pack.Id);
        save->Date = day;
        deals->CheckDay();
        EXPECT_FALSE(deals->IsPurchased(pack.Id)) << day;
    }
}

TEST_F(DailyDealsTest, AskBeforeTheyTakeGems) {
    const auto section =
        Instantiate(Assets::Load<SceneObject>("shop/DailyDealsSection"), UIManager::Instance()->Owner());
    const auto gems = GetWallet()->Get(ItemNames::Diamonds);
    gems->Add(1000);
    double left = gems->Amount();
    Engine::Step(0.1);
    // On another day, while the shop is still there.
    section->SetActive(false);
    GetRemoteConfiguration<DailyDealsRemoteConfig>()->Deals[deals->GetTodayAndRemaining().first][0].Rewards =
        {{"GreenCoins", 777}};
    section->SetActive(true);
    for (const auto& [deal, overlay, pack, price] :
         {std::tuple("Deal50", "Single", "pack_50", 50), {"AllDeals", "Bundle", "pack_250", 250}}) {
        const auto card = section->FindBelow(deal);
        EventSystem::Click(card->GetComponentInChildren<Button>()->Owner());
        const auto popup = [] { return GetUIService()->LastShown(); };
        ASSERT_TRUE(StepUntil([&] { return bool(popup()); }));
        // The new 777 must show in the single deal and also in the bundle, which contains the
        // first pack.
        const auto amounts = popup()->Owner()->Find(overlay)->GetComponentsInChildren<Text>();
        EXPECT_TRUE(std::ranges::count(amounts, "777", [](const auto& text) { return text->GetText(); }));
        const auto confirm = popup()->Owner()->Find(overlay)->FindBelow("ConfirmButton");
        EventSystem::Click(confirm);
        EXPECT_EQ(gems->Amount(), left) << "a tap too many on the deal before";
        for (int i = 0; i < 5; ++i) Engine::Step(0.1);
        EventSystem::Click(confirm);
        // The same button works half a second later. The balance falls by 50 and then by the full
        // 250, although pack_50 is already bought.
        EXPECT_EQ(gems->Amount(), left -= price);
        EXPECT_TRUE(deals->IsPurchased(pack));
        EXPECT_FALSE(card->GetComponentInChildren<Button>()) << "it is sold once a day";
        // The next round would otherwise take this popup for its own.
        EXPECT_TRUE(StepUntil([&] { return !popup(); }));
    }
}

}  // namespace
}  // namespace ombrik
