/*
 * Refills a game mode's tickets as time passes, up to a maximum, and counts the tickets bought in
 * a day. The saved time of the last claim decides how much is due; the timer only tells when to
 * look again. InitializeTimer is the centre: it runs when the clock becomes known, when the player
 * changes and after each countdown, grants what was missed and listens to the next timer. It needs
 * the real time and does nothing without it.
 */
#include "items/currencies/TicketSubServiceBase.h"

#include <algorithm>
#include <cmath>

#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(TicketSubServiceBase)

void ITicketSave::UpdateLastTicketClaimedDataTime(DateTime time) {
    LastTimeTicketClaimed() = time.Ticks();
    Save();
}

Ref<CurrencySO> TicketSubServiceBase::TicketCurrency() const { return GetWallet()->Get(CurrencyName()); }

Task<> TicketSubServiceBase::PostInitializeAsync() {
    _isRunning = true;
    Realtime::WhenKnown([self = Ref(this)] {
        // By the time the clock is known the service may be gone or stopped, or no save may be
        // loaded. In the last case the OnPlayerChanged handler below can still start the timer.
        if (self && self->_isRunning && NakamaManager::Instance()->Data()->IsLoaded())
            self->InitializeTimer();
    });
    TicketCurrency()->onAmountChanged().Add(this, [this](double change) {
        // No change: the wallet has been read anew, but the mode may still have another player's save.
        if (change == 0 || !_isRunning) return;
        // A full purse has missed nothing: the first period begins when something is taken out.
        const bool wasFull = TicketCurrency()->Amount() - change >= GetMaxTicketsAmount();
        if (wasFull && Realtime::IsKnown()) TicketSave().UpdateLastTicketClaimedDataTime(Realtime::UtcNow());
        OnTicketCurrencyChanged(change);
    });
    NakamaManager::OnPlayerChanged().Add(this, [this] {
        if (_isRunning) InitializeTimer();
    });
    return Task<>::Completed();
}

// The callbacks for the clock, the wallet and the player stay registered and check _isRunning.
// Only the two timer subscriptions are dropped here.
void TicketSubServiceBase::Stop() {
    _isRunning = false;
    _completion = {};
    _update = {};
}

bool TicketSubServiceBase::IsFullOfTickets() const {
    return TicketCurrency()->Amount() >= GetMaxTicketsAmount();
}

TimeSpan TicketSubServiceBase::Elapsed() const {
    return Realtime::UtcNow() - TicketSave().GetLastTicketClaimedDataTime();
}

void TicketSubServiceBase::InitializeTimer() {
    if (!Realtime::IsKnown()) return;
    // The clock was ahead when they were claimed last.
    if (Elapsed() < TimeSpan()) TicketSave().UpdateLastTicketClaimedDataTime(Realtime::UtcNow());
    // A timer that still runs is taken over as it is; missed periods are counted only when there
    // is none.
    _timer = Timer::TryGet(TimerId());
    if (!_timer) {
        const TimeSpan period = TicketConfig().GetRestoreTimeSpan(), elapsed = Elapsed();
        const bool isOver = period > TimeSpan() && elapsed >= period;
        // With a period of 30 minutes and 70 elapsed, 70 % 30 = 10 minutes of the current period
        // are gone and the timer gets 20. The check in isOver also keeps a period of zero out of
        // the division.
        const auto begun = TimeSpan::FromTicks(isOver ? elapsed.Ticks() % period.Ticks() : 0);
        _timer = Timer::New(period - begun, TimerId());
        // Must follow the calculation above. It moves the claim time on, and with 10 minutes
        // elapsed instead of 70 the period would no longer count as over, so the countdown would
        // be the full 30.
        RestoreMissedTickets();
    }
    // Tested after the restoring, which may just have filled the purse. A full purse needs no
    // countdown.
    if (IsFullOfTickets()) {
        TicketSave().UpdateLastTicketClaimedDataTime(Realtime::UtcNow());
        BaseGameContext::Get<TimerManager>()->RemoveTimer(TimerId());
        _completion = {};
        _update = {};
        return;
    }
    _completion = _timer->OnComplete.Add([this](Timer&) { RestoreTickets(); });
    _update = _timer->OnUpdate.Add([this](Timer& timer) {
        if (!NakamaManager::ReloadingGame()) TimerUpdated.Raise(timer);
    });
}

// Moves the time of the last claim on by the periods that were counted, so that nothing is granted twice.
void TicketSubServiceBase::RestoreMissedTickets() {
    // FirstTimePlaying becomes true when SetInitialAmountOfTicket has run, so nothing is refilled
    // before the player has had the initial tickets.
    if (IsFullOfTickets() || !TicketSave().FirstTimePlaying()) return;
    const TimeSpan period = TicketConfig().GetRestoreTimeSpan();
    // 70 minutes at a period of 30 make 2 whole periods. The claim time moves on by 60 minutes and
    // not up to now, which keeps the 10 minutes already begun.
    const double periods =
        period > TimeSpan() ? std::floor(Elapsed().TotalSeconds() / period.TotalSeconds()) : 0;
    if (periods < 1) return;
    TicketSave().UpdateLastTicketClaimedDataTime(TicketSave().GetLastTicketClaimedDataTime() +
                                                 period * periods);
    Grant(periods * GetTicketToRestore());
}

// While the phone sleeps no countdown ends, so more than one period may have passed.
void TicketSubServiceBase::RestoreTickets() {
    const DateTime now = Realtime::UtcNow();
    if (IsFullOfTickets() || !TicketSave().FirstTimePlaying())
        return TicketSave().UpdateLastTicketClaimedDataTime(now);
    const TimeSpan period = TicketConfig().GetRestoreTimeSpan();
    // The countdown can end while the clock shows slightly less than a period. Setting the claim
    // time back to exactly one period ago makes the floor in RestoreMissedTickets give 1 and not
    // 0. A longer wait is left as it is, so that all its periods count.
    if (Elapsed() < period) TicketSave().UpdateLastTicketClaimedDataTime(now - period);
    InitializeTimer();
}

void TicketSubServiceBase::Grant(double amount) {
    // Grants no more than the room that is left, in whole tickets: with a maximum of 5 and 3
    // owned, 4 become 2. Above the maximum the room is negative and nothing is claimed.
    amount = std::min(amount, std::trunc(GetMaxTicketsAmount() - TicketCurrency()->Amount()));
    if (amount > 0) GetItemService()->Reward().Claim(CurrencyName(), amount, RestoreTransactionLocation());
}

void TicketSubServiceBase::SetInitialAmountOfTicket(Vec2 position, bool comeOnTop) {
    if (TicketSave().FirstTimePlaying()) return;
    const int initial = TicketConfig().GetInitialAmountOfTickets();
    // Set before the claim and written by the save in the next line, so a repeated call finds it
    // and returns.
    TicketSave().FirstTimePlaying() = true;
    TicketSave().UpdateLastTicketClaimedDataTime(Realtime::UtcNow());
    const auto currency = TicketCurrency();
    // With 5 initial tickets and 2 owned, comeOnTop gives 5 more and ends at 7; otherwise 3 are
    // added to reach 5.
    const double missing = comeOnTop ? initial : initial - currency->Amount();
    if (missing > 0) {
        GetItemService()->Reward().Claim(CurrencyName(), missing, TransactionLocation::None);
        currency->Animate(static_cast<int>(missing), position);
    }
    InitializeTimer();  // whoever has enough already gets none now, but the refilling begins
}

bool TicketSubServiceBase::CanPurchase(const Ref<CurrencySO>& currency,
                                       std::unique_ptr<CurrencyTransaction>& transaction) const {
    // Filled in even when the result is false, so the caller has the transaction in both cases.
    transaction = std::make_unique<CurrencyTransaction>(currency, GetTicketCost());
    return transaction->PurchasableChecker()->IsPurchasable();
}

std::shared_ptr<Timer> TicketSubServiceBase::TryResetTicketsBoughtToday() {
    // While this timer runs the day's count stands; once it is gone a new day has begun and the
    // count goes back to 0.
    if (const auto running = Timer::TryGet(TimerTicketResetId())) return running;
    const DateTime now = Realtime::UtcNow();
    const DateTime endOfDay(now.Year(), now.Month(), now.Day(), 23, 59, 59);
    TicketSave().TicketsBoughtToday() = 0;
    TicketSave().Save();
    // The day ends by UTC, not by the player's local time: at 21:59:59 UTC the timer gets two
    // hours.
    return BaseGameContext::Get<TimerManager>()->New(endOfDay - now, TimerTicketResetId(), now);
}

void TicketSubServiceBase::AddTicketsBoughtToday(int amount) {
    TicketSave().TicketsBoughtToday() += amount;
    TicketSave().Save();
}

void TicketSubServiceBase::Cheat_ResetSave() {
    if (!AccessProcess::IsGranted()) return;
    BaseGameContext::Get<TimerManager>()->RemoveTimer(TimerTicketResetId());
    TicketSave().TicketsBoughtToday() = 0;
    TicketSave().FirstTimePlaying() = false;
    // Its save also writes the two fields above. With FirstTimePlaying false, the next
    // SetInitialAmountOfTicket hands out the initial tickets again.
    TicketSave().UpdateLastTicketClaimedDataTime(Realtime::UtcNow());
}

}  // namespace ombrik
