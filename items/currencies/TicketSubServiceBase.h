#pragma once

#include <memory>

#include "framework/IService.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/ITicketShopConfig.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class CurrencyTransaction;
class Timer;

// Where a mode keeps the state of its tickets.
class ITicketSave {
public:
    virtual ~ITicketSave() = default;
    virtual std::int64_t& LastTimeTicketClaimed() = 0;  // ticks
    virtual int& TicketsBoughtToday() = 0;
    virtual bool& FirstTimePlaying() = 0;  // despite the name: whether the first tickets were granted
    virtual void Save() = 0;

    DateTime GetLastTicketClaimedDataTime() { return DateTime::FromTicks(LastTimeTicketClaimed()); }
    void UpdateLastTicketClaimedDataTime(DateTime time);
};

class ITicketConfig {
public:
    virtual ~ITicketConfig() = default;
    virtual int GetInitialAmountOfTickets() const = 0;
    virtual TimeSpan GetRestoreTimeSpan() const = 0;
    virtual int GetMaxTicketCapping() const = 0;
};

// Tickets for a mode, refilled over time up to a limit, even while the game is closed. Some more can be bought each day.
class TicketSubServiceBase : public Service, public IPostInitialization {
    DESCRIBED_CLASS(TicketSubServiceBase, Service)

public:
    Task<> PostInitializeAsync() override;
    void Stop();  // ends the refilling

    bool IsFullOfTickets() const;
    int GetMaxTicketsAmount() const { return TicketConfig().GetMaxTicketCapping(); }
    virtual int GetTicketCost() const = 0;  // of one entry to the mode
    const std::shared_ptr<Timer>& TicketRestoreTimer() const { return _timer; }
    Event<Timer&> TimerUpdated;

    // Gives the first tickets, once; icons fly from `position`. They come
    // on top of those that the player has already, or only fill them up.
    void SetInitialAmountOfTicket(Vec2 position, bool comeOnTop);
    // Makes the price of one entry in another currency, and returns whether the player can pay it.
    bool CanPurchase(const Ref<CurrencySO>& currency,
                     std::unique_ptr<CurrencyTransaction>& transaction) const;

    // The timer until the end of the day. When it has ended, this starts a new one and sets the bought tickets to 0.
    std::shared_ptr<Timer> TryResetTicketsBoughtToday();
    void AddTicketsBoughtToday(int amount);
    int GetTicketsBoughtToday() const { return TicketSave().TicketsBoughtToday(); }
    int GetTicketsBoughtCapping() const { return TicketShopConfig().TicketsAvailableToday; }
    int GetAvailableTicketsToBought() const { return GetTicketsBoughtCapping() - GetTicketsBoughtToday(); }

    virtual const ITicketShopConfig& TicketShopConfig() const = 0;
    Ref<CurrencySO> TicketCurrency() const;

    void Cheat_ResetSave();

protected:
    virtual ITicketSave& TicketSave() const = 0;
    virtual const ITicketConfig& TicketConfig() const = 0;
    virtual ItemNames CurrencyName() const = 0;
    virtual std::string TimerTicketResetId() const = 0;
    virtual std::string TimerId() const = 0;
    virtual TransactionLocation RestoreTransactionLocation() const = 0;
    virtual int GetTicketToRestore() const = 0;  // per period

private:
    void InitializeTimer();
    void OnTicketCurrencyChanged(double) { InitializeTimer(); }
    void RestoreMissedTickets();
    void RestoreTickets();
    void Grant(double amount);
    TimeSpan Elapsed() const;

    std::shared_ptr<Timer> _timer;
    ScopedConnection _completion, _update;
    bool _isRunning = false;
};

}  // namespace ombrik
