/*
 * Adds the debug options for daily deals, the customizable offer, the daily offer and the top
 * offer. Some buttons only set preferences that serve as overrides, others replace or edit saved
 * records or call the offer service. Records are fetched when a button is pressed, so a button
 * works on the data of that moment.
 */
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

constexpr const char* DealsDay = "daily_deals_cheat_day";
constexpr const char* DealsRemaining = "daily_deals_cheat_remaining";
constexpr const char* Chains = "enable_chained_offers";
constexpr OfferType Customizable = OfferType::CUSTOMIZABLE_OFFER;

void AddDailyDeals(OptionTable& table) {
    table.In("Daily Deals").Button("ResetDailyDeals", [] {
        // Resets everything these options touch: the saved record, both overrides and the running
        // timer. The -1 lies outside the 0 to 6 that the day buttons write.
        NakamaManager::Instance()->ReplaceData(std::make_unique<DailyDealsSaveData>());
        Preferences::SetInt(DealsDay, -1);
        Preferences::SetInt(DealsRemaining, -1);
        BaseGameContext::Get<TimerManager>()->RemoveTimer(DailyDealsOverlay::TIMER_TAG);
    });
    int number = 1;
    for (const char* member : {"SetMonday", "SetTuesday", "SetWednesday", "SetThursday", "SetFriday",
                               "SetSaturday", "SetSunday"}) {
        // Sunday is day 0: Monday stores 1, Saturday 6, and Sunday 7 % 7 = 0. The lambda captures
        // number by value, so each button keeps its own day while the loop counts on.
        table.Button(member, [number] { Preferences::SetInt(DealsDay, number % 7); });
        ++number;
    }
}

void AddCustomizableOffer(OptionTable& table) {
    // The slash puts this category into the group "Offers". The member names carry a prefix
    // because the container finds options by member alone, across all categories; the labels can
    // stay short.
    table.In("Offers/CustomizableOffer");
    table
        .Button("CustomizableOffer_LogSave",
                [] {
                    Log::Information(
                        JsonWriter().Write(IOfferService::DEBUG_GetSave(Customizable)).ToText({.Indent = 2}));
                })
        .Named("Log Save");
    table.Button("CustomizableOffer_SetTriggered", [] { IOfferService::StartOffer(Customizable); })
        .Named("Set Triggered");
    table.Button("CustomizableOffer_SetPurchased", [] { IOfferService::Purchase(Customizable); })
        .Named("Set Purchased");
    table
        .Button("CustomizableOffer_ClearSave",
                [] {
                    const auto save = GetData<IapOfferSave>();
                    // erase returns how many entries it removed, so the record is saved only if
                    // the offer was in it.
                    if (save->Offers.erase(Customizable) > 0) save->Save();
                })
        .Named("Clear Save");
}

}  // namespace

void AddOfferOptions(OptionTable& table) {
    AddDailyDeals(table);
    AddCustomizableOffer(table);
    table.In("Daily Offer");
    table.Button("ShowDailyOffer", [] {
        Preferences::SetInt(Chains, 1);
        Preferences::Flush();
    });
    table.Button("ResetDailyOffer", [] {
        Preferences::Delete(Chains);
        Preferences::Flush();
    });
    // Reloads the game, because services hold parts of the old record.
    table.Button("ResetDailyOfferSteps", [] {
        // The new record must be in place before the reload, so that the services start from it.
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
