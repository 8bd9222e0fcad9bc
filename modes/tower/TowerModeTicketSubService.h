/*
 * Declares the tower's variant of the ticket service, whose overrides supply the base class with
 * the price, the settings, the save, the currency and the ids of its timers.
 */
#pragma once

#include "items/currencies/TicketSubServiceBase.h"

namespace ombrik {

class TowerModeService;

// The tickets that runs of the tower cost.
class TowerModeTicketSubService : public TicketSubServiceBase {
    DESCRIBED_CLASS(TowerModeTicketSubService, TicketSubServiceBase)

public:
    explicit TowerModeTicketSubService(Ref<TowerModeService> tower) : _tower(std::move(tower)) {}

    int GetTicketCost() const override;
    const ITicketShopConfig& TicketShopConfig() const override;

protected:
    ITicketSave& TicketSave() const override;
    const ITicketConfig& TicketConfig() const override;
    ItemNames CurrencyName() const override;
    std::string TimerTicketResetId() const override { return "TimerTowerModeTicketReset"; }
    std::string TimerId() const override { return "TowerModeRestoreTimer"; }
    TransactionLocation RestoreTransactionLocation() const override {
        return TransactionLocation::TowerModeRestoreTickets;
    }
    int GetTicketToRestore() const override;

private:
    // The save and the amount to restore are reached through it, so it must refer to a service
    // whenever those are asked for.
    const Ref<TowerModeService> _tower;
};

}  // namespace ombrik
