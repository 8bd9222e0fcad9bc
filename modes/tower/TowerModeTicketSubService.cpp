#include "modes/tower/TowerModeTicketSubService.h"

#include "common/names/ItemNames.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "modes/tower/TowerModeInstance.h"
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
// A phone that has slept hears of the event's end only after its tickets are refilled.
int TowerModeTicketSubService::GetTicketToRestore() const {
    const auto& event = _tower->TowerModeInstanceHandle().Instance();
    if (event && event->FeatureDefinition().EndDate <= Realtime::UtcNow()) return 0;
    return _tower->GetCurrentChapterData().TicketsToRestore;
}

}  // namespace ombrik
