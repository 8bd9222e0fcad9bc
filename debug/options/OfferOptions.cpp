#include "commerce/deals/DailyDealsOverlay.h"
#include "commerce/offers/IOfferService.h"
#include "debug/options/OptionTable.h"
#include "framework/BaseGameContext.h"
#include "liveops/LiveFeatureSave.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Log.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

constexpr const char* dealsDay = "daily_deals_cheat_day";
constexpr const char* dealsRemaining = "daily_deals_cheat_remaining";
constexpr const char* chains = "enable_chained_offers";
constexpr OfferType customizable = OfferType::CUSTOMIZABLE_OFFER;

void AddDailyDeals(OptionTable& table) {
    table.In("Daily Deals").Button("ResetDailyDeals", [] {
        NakamaManager::Instance()->ReplaceData(std::make_unique<DailyDealsSaveData>());
        Preferences::SetInt(dealsDay, -1);
        Preferences::SetInt(dealsRemaining, -1);
        BaseGameContext::Get<TimerManager>()->RemoveTimer(DailyDealsOverlay::TIMER_TAG);
    });
    int number = 1;
    for (const char* member : {"SetMonday", "SetTuesday", "SetWednesday", "SetThursday", "SetFriday",
                               "SetSaturday", "SetSunday"}) {
        table.Button(member, [number] { Preferences::SetInt(dealsDay, number % 7); });
        ++number;
    }
}

void AddCustomizableOffer(OptionTable& table) {
    table.In("Offers/CustomizableOffer");
    table
        .Button("CustomizableOffer_LogSave",
                [] {
                    Log::Information(
                        JsonWriter().Write(IOfferService::DEBUG_GetSave(customizable)).ToText({.Indent = 2}));
                })
        .Named("Log Save");
    table.Button("CustomizableOffer_SetTriggered", [] { IOfferService::StartOffer(customizable); })
        .Named("Set Triggered");
    table.Button("CustomizableOffer_SetPurchased", [] { IOfferService::Purchase(customizable); })
        .Named("Set Purchased");
    table
        .Button("CustomizableOffer_ClearSave",
                [] {
                    const auto save = GetData<IapOfferSave>();
                    if (save->Offers.erase(customizable) > 0) save->Save();
                })
        .Named("Clear Save");
}

}  // namespace

void AddOfferOptions(OptionTable& table) {
    AddDailyDeals(table);
    AddCustomizableOffer(table);
    table.In("Daily Offer");
    table.Button("ShowDailyOffer", [] {
        Preferences::SetInt(chains, 1);
        Preferences::Flush();
    });
    table.Button("ResetDailyOffer", [] {
        Preferences::Delete(chains);
        Preferences::Flush();
    });
    // Reloads the game, because services hold parts of the old record.
    table.Button("ResetDailyOfferSteps", [] {
        NakamaManager::Instance()->ReplaceData(std::make_unique<LiveOpsSave>());
        NakamaManager::Instance()->ReloadGame();
    });
    table.In("First Top Offer").Button("ResetFirstOpUpSaved", [] {
        const auto save = GetData<FirstTopOpOfferSave>();
        save->AlreadyClaimedOffers.clear();
        save->Save();
    });
}

}  // namespace ombrik
