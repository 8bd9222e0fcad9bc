/*
 * Binds the ticket logic of the base class to the tower: price, ticket settings and shop settings
 * all come from one remote configuration, which is looked up at each call, while the ticket state
 * lives in the save of the tower service.
 */
#include "modes/tower/TowerModeTicketSubService.h"

#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerModeTicketSubService)

namespace {

const TowerModeRemoteConfig& Config() {
    return GetRemoteConfiguration<ABTowerModeDifficulty>()->TowerModeNakamaConfig().Remote;
}

}  // namespace

ItemNames TowerModeTicketSubService::CurrencyName() const { return ItemNames::TowerModeTicket; }
int TowerModeTicketSubService::GetTicketCost() const { return Config().CostInTickets; }
ITicketSave& TowerModeTicketSubService::TicketSave() const { return _tower->Save(); }
const ITicketConfig& TowerModeTicketSubService::TicketConfig() const { return Config(); }
const ITicketShopConfig& TowerModeTicketSubService::TicketShopConfig() const { return Config(); }
// Outside an active tower no chapter data is read and the amount is 0.
int TowerModeTicketSubService::GetTicketToRestore() const {
    return _tower->IsActive() ? _tower->GetCurrentChapterData().TicketsToRestore : 0;
}

}  // namespace ombrik
