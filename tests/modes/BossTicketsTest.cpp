/*
 * Checks how boss tickets are granted, sold and restored, and when the boss badge lights up. The
 * fixture holds the live services, two wallet entries and the boss save, so a test can change one
 * of them directly and read the effect from another or from the open popup. Shop sizes and sales
 * counts are set before the popup opens, and timers are completed by hand instead of being waited
 * for.
 */
#include "commerce/BuyGemsCanvasController.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/Difficulty.h"
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "modes/boss/BossTicketViews.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/ui/Text.h"
#include "run/config/BossAndRevive.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class BossTicketsTest : public GameTest {
protected:
    Ref<OutOfBossTicketsPopup> Open() {
        const auto popup = Popup::New<OutOfBossTicketsPopup>({}, false).Build();
        Engine::Step(0.1);
        return popup;
    }
    static std::string Left(const Popup& popup) {
        return popup.Owner()->FindBelow("CappingText")->GetComponent<Text>()->GetText();
    }
    static Ref<PurchaseButton> Pack(const Popup& popup, const char* name) {
        return popup.Owner()->FindBelow(name)->GetComponent<PurchaseButton>();
    }

    // Members are initialised in this order after the base class, so service has to stand before
    // tickets, which refers into it.
    Ref<BossModeService> service = GetBossModeService();
    BossModeTicketSubService& tickets = service->TicketSubService();
    Ref<CurrencySO> gems = GetWallet()->Get(ItemNames::Diamonds);
    Ref<CurrencySO> purse = GetWallet()->Get(ItemNames::BossModeTicket);
    Ref<BossSave> save = GetData<BossSave>();
};

// Uses the number in the remote configuration, not the packaged one. The shop sells tickets before the first visit.
TEST_F(BossTicketsTest, TheFirstTicketsComeOnTopOfBoughtOnes) {
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    purse->Add(14);
    // The grant is added to what is there: 14 bought and 35 granted make 49.
    tickets.SetInitialAmountOfTicket({}, true);
    EXPECT_EQ(purse->Amount(), 49);
    EXPECT_GT(save->LastTimeBossWon, 0);
    EXPECT_EQ(save->LastTimeTicketClaimed, 0);
    // Leaves 15, and the finished timer brings 5 back, which makes 20.
    purse->Consume(34);
    Timer::TryGet("BossModeRestoreTimer")->Complete();
    EXPECT_EQ(purse->Amount(), 20);
}

TEST_F(BossTicketsTest, PacksAreSoldUntilTheDaysTicketsAreGone) {
    gems->Add(1000);
    const double paid = gems->Amount();
    Timer::New(TimeSpan::FromHours(3), "TimerBossModeTicketReset");
    // Of 150 tickets a day 90 are gone, so 60 are left, and the middle pack takes 30 of them for
    // 100 gems.
    save->TicketsBoughtToday = 90;
    const auto popup = Open();
    EXPECT_EQ(Left(*popup), "<sprite=7> 60/150");
    Pack(*popup, "Middle")->Purchase();
    EXPECT_EQ(gems->Amount(), paid - 100);
    EXPECT_EQ(purse->Amount(), 30);
    EXPECT_EQ(save->TicketsBoughtToday, 120);
    EXPECT_EQ(Left(*popup), "<sprite=7> 30/150");
    Pack(*popup, "Large")->Purchase();  // more than the daily limit, even with enough gems
    EXPECT_EQ(purse->Amount(), 30);
    EXPECT_FALSE(Popup::TryGetActive<BuyGemsCanvasController>());
    // The gems go only now, so that the refusal above can't come from a lack of them. The small
    // pack fits into the 30 that are left, so only its price stands in the way.
    gems->Consume(gems->Amount());
    Pack(*popup, "Small")->Purchase();
    EXPECT_TRUE(Popup::TryGetActive<BuyGemsCanvasController>());

    Timer::TryGet("TimerBossModeTicketReset")->Complete();  // as at midnight
    EXPECT_EQ(Left(*popup), "<sprite=7> 150/150");
}

TEST_F(BossTicketsTest, AShorterShopHidesTheOtherPacks) {
    // With two sizes for three packs the last has nothing to sell, and must be hidden without an
    // exception.
    GetRemoteConfiguration<BossTicketShopConfig>()->TicketsTransactions = {10, 30};
    const auto popup = Open();
    EXPECT_TRUE(Pack(*popup, "Middle")->Owner()->IsActive());
    EXPECT_FALSE(Pack(*popup, "Large")->Owner()->IsActive());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(BossTicketsTest, TheBadgeShinesForABossThatCanBeBeaten) {
    const auto& wolf = *service->GetBossMissions().at(0);
    EXPECT_FALSE(service->ShouldDisplayNotif());
    purse->Add(tickets.GetBossLevelCost(wolf));
    GetRemoteConfiguration<BossModeDifficultyByLevel>()->RequiredPlayerPower = {0};
    EXPECT_TRUE(service->ShouldDisplayNotif());
    GetRemoteConfiguration<BossModeDifficultyByLevel>()->RequiredPlayerPower = {
        // The cast drops a fraction, so this is the next whole number above the player's power:
        // 12.4 gives 13.
        static_cast<int>(GetGearService()->GetTotalPower()) + 1};
    EXPECT_TRUE(service->ShouldDisplayNotif()) << "his page shows the same number for both";
    // Three hard mode rounds of ten levels and the ten of the current one make the 40 counted
    // below.
    save->BossHardModeLevel["Wolf"] = 3;
    save->BossProgress["Wolf"] = 10;  // the last level is won
    save->Save();
    EXPECT_FALSE(service->ShouldDisplayNotif(wolf));
    EXPECT_EQ(save->GetNumberBossKilled(service->Config()), 40);
}

}  // namespace
}  // namespace ombrik
