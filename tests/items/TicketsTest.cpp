/*
 * Tests tickets that refill with time, also while the game is closed. The service compares the
 * saved time of the last grant with the clock, pays for each full interval up to a cap, and runs a
 * timer for the remainder. The tests play the passing of time by moving that saved time, stepping
 * the engine or completing the timer by hand. The numbers come from the class below: 5 tickets for
 * 15 minutes, at most 60, on a purse that starts with 20.
 */
#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "items/currencies/CurrencyService.h"
#include "items/currencies/TicketSubServiceBase.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

// Service, save and config in one object, so a test can set the saved fields directly.
class Tickets : public TicketSubServiceBase, public ITicketSave, public ITicketConfig {
public:
    int GetTicketCost() const override { return 5; }
    int GetInitialAmountOfTickets() const override { return 10; }
    TimeSpan GetRestoreTimeSpan() const override { return TimeSpan::FromMinutes(15); }
    int GetMaxTicketCapping() const override { return 60; }
    std::int64_t& LastTimeTicketClaimed() override { return last; }
    int& TicketsBoughtToday() override { return bought; }
    bool& FirstTimePlaying() override { return hasPlayed; }
    void Save() override {}

    std::int64_t last = 0;
    int bought = 0;
    bool hasPlayed = false;
    ITicketShopConfig shop{{50}, {10}, 30};

protected:
    ITicketSave& TicketSave() const override { return const_cast<Tickets&>(*this); }
    const ITicketConfig& TicketConfig() const override { return *this; }
    const ITicketShopConfig& TicketShopConfig() const override { return shop; }
    ItemNames CurrencyName() const override { return ItemNames::BossModeTicket; }
    std::string TimerTicketResetId() const override { return "reset"; }
    std::string TimerId() const override { return "restore"; }
    TransactionLocation RestoreTransactionLocation() const override { return TransactionLocation::BossMode; }
    int GetTicketToRestore() const override { return 5; }
};

class TicketsTest : public GameTest {
protected:
    TicketsTest() {
        StepUntil([] { return Realtime::IsKnown(); }, 1);
        tickets.hasPlayed = true;
        currency->Add(20);
    }
    void ComeBackAfter(int minutes) {
        tickets.last = (Realtime::UtcNow() - TimeSpan::FromMinutes(minutes)).Ticks();
        tickets.PostInitializeAsync().Forget();
    }
    Ref<CurrencySO> currency = GetWallet()->Get(ItemNames::BossModeTicket);
    Tickets tickets;
};

TEST_F(TicketsTest, WhatWasMissedIsGrantedOnceHoweverOftenTheGameIsOpened) {
    ComeBackAfter(40);
    // 40 minutes hold two full 15s, worth 10 tickets on top of 20; the other 10 minutes count
    // towards the third.
    EXPECT_EQ(currency->Amount(), 30);
    EXPECT_NEAR(tickets.TicketRestoreTimer()->TimeLeft().TotalMinutes(), 5, 0.1);  // of the third 15
    BaseGameContext::Get<TimerManager>()->RemoveTimer("restore");
    tickets.PostInitializeAsync().Forget();
    EXPECT_EQ(currency->Amount(), 30);
}

// Else those who play for a few minutes at a time get none for as long as the clock was ahead.
TEST_F(TicketsTest, AClockThatWasADayAheadHoldsNothingBack) {
    ComeBackAfter(-24 * 60);
    BaseGameContext::Get<TimerManager>()->RemoveTimer("restore");  // it ends while the game is closed
    // Moving it back stands for 40 minutes passing. That pays 10 only if the start above has
    // pulled the saved time back from tomorrow.
    tickets.last -= TimeSpan::FromMinutes(40).Ticks();
    tickets.PostInitializeAsync().Forget();
    EXPECT_EQ(currency->Amount(), 30);
}

TEST_F(TicketsTest, APhoneThatSleepsMissesNothingAndAFullPurseHasMissedNothing) {
    ComeBackAfter(0);
    const auto sleep = [](int minutes) {
        Engine::Step(minutes * 60.0, 0.1);
        for (int second = 0; second < 2; ++second) Engine::Step(1);
    };
    sleep(70);
    // 70 minutes are four full intervals, 4 x 5 on top of 20, and 10 minutes of the fifth.
    EXPECT_EQ(currency->Amount(), 40);
    EXPECT_NEAR(tickets.TicketRestoreTimer()->TimeLeft().TotalMinutes(), 5, 0.1);
    sleep(600);
    EXPECT_EQ(currency->Amount(), 60);
    sleep(60);
    currency->Consume(5);
    EXPECT_EQ(currency->Amount(), 55);
    // The hour spent at the cap earns nothing, so the refill starts with a whole interval once
    // tickets are used.
    EXPECT_NEAR(tickets.TicketRestoreTimer()->TimeLeft().TotalMinutes(), 15, 0.1);
}

// Another account may be loaded, with other timers.
TEST_F(TicketsTest, FollowTheTimerThatCountsAfterALoad) {
    ComeBackAfter(10);
    const auto before = tickets.TicketRestoreTimer();
    BaseGameContext::Get<TimerManager>()->LoadTimers();
    NakamaManager::OnPlayerChanged().Raise();
    EXPECT_NE(tickets.TicketRestoreTimer(), before);
    tickets.TicketRestoreTimer()->Complete();
    EXPECT_EQ(currency->Amount(), 25);
}

TEST_F(TicketsTest, StopsAtTheLimit) {
    // 58 and 5 would make 63, so the last grant is cut to 2 and no timer is left running.
    currency->Add(38);
    ComeBackAfter(10);
    tickets.TicketRestoreTimer()->Complete();
    EXPECT_EQ(currency->Amount(), 60);
    EXPECT_FALSE(Timer::TryGet("restore"));
}

TEST_F(TicketsTest, TheFirstTicketsComeOnce) {
    tickets.hasPlayed = false;
    tickets.SetInitialAmountOfTicket({}, false);
    EXPECT_EQ(currency->Amount(), 20);
    tickets.hasPlayed = false;
    tickets.SetInitialAmountOfTicket({}, true);
    tickets.SetInitialAmountOfTicket({}, true);
    EXPECT_EQ(currency->Amount(), 30);
}

TEST_F(TicketsTest, TheRefillingBeginsWithTheFirstVisitEvenForAFullPurse) {
    tickets.hasPlayed = false;
    ComeBackAfter(0);
    // Completed before the first visit, the timer pays nothing: the 25 at the end holds only the
    // later grant.
    tickets.TicketRestoreTimer()->Complete();
    tickets.SetInitialAmountOfTicket({}, false);
    ASSERT_TRUE(Timer::TryGet("restore"));
    tickets.TicketRestoreTimer()->Complete();
    EXPECT_EQ(currency->Amount(), 25);
}

TEST_F(TicketsTest, PurchasesAreCountedForADay) {
    tickets.bought = 7;
    const auto day = tickets.TryResetTicketsBoughtToday();
    EXPECT_EQ(tickets.bought, 0);
    tickets.AddTicketsBoughtToday(40);
    EXPECT_EQ(tickets.TryResetTicketsBoughtToday(), day);
    // The daily limit is 30, and with 40 bought the result goes below zero, so callers must not
    // expect a count of at least 0.
    EXPECT_EQ(tickets.GetAvailableTicketsToBought(), -10);
}

}  // namespace
}  // namespace ombrik
