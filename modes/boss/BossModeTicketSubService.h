/*
 * Adapts the common ticket base class to boss fights by overriding where it finds its save,
 * limits, shop settings, currency and timer names. The cost of a fight depends on the mission, so
 * it is asked through GetBossLevelCost, and the general cost is zero.
 */
#pragma once

#include "items/currencies/TicketSubServiceBase.h"

namespace ombrik {

class BossMissionSO;
class BossModeService;

// The tickets that boss fights cost. Each level has its own price.
class BossModeTicketSubService : public TicketSubServiceBase {
public:
    // Stores the reference without using it, as BossModeService passes itself in while it is still
    // being constructed.
    explicit BossModeTicketSubService(const BossModeService& bosses) : _bosses(bosses) {}

    int GetBossLevelCost(const BossMissionSO& mission) const;
    int GetBossTicketToRestore() const;  // depends on the last unlocked boss
    int GetTicketCost() const override { return 0; }
    const ITicketShopConfig& TicketShopConfig() const override;

protected:
    ITicketSave& TicketSave() const override;
    const ITicketConfig& TicketConfig() const override;
    ItemNames CurrencyName() const override;
    std::string TimerTicketResetId() const override { return "TimerBossModeTicketReset"; }
    std::string TimerId() const override { return "BossModeRestoreTimer"; }
    TransactionLocation RestoreTransactionLocation() const override {
        return TransactionLocation::BossModeRestoreTickets;
    }
    int GetTicketToRestore() const override { return GetBossTicketToRestore(); }

private:
    const BossModeService& _bosses;
};

}  // namespace ombrik
