/*
 * Turns gains, spending, level results and level-ups into analytics events. The ItemTransaction
 * overloads look up the balance and meet in Report, which adds the item's type to the properties.
 * Report and DummyTransaction both end in Send, which fills in the transaction for the SDK.
 * ReportNIV and OnLevelUp send custom events directly.
 */
#include "sdk_bridge/analytics/GameplayAnalyticsService.h"

#include <algorithm>
#include <cmath>

#include "framework/BaseGameContext.h"
#include "items/gears/GearService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(GameplayAnalyticsService)

namespace {

// What all item transactions have in common.
void Send(const ItemTransactionInfo& item, double amount, double balance, TransactionLocation location,
          const std::string& subPlacement, const Json& properties) {
    // Nothing is reported for a zero amount, which has no direction, or for the location None,
    // with which a caller can keep a transaction out of analytics.
    if (amount == 0 || location == TransactionLocation::None) return;
    // The sign of the amount becomes the direction and the units are always positive: -3 is sent
    // as 3 units with Out, and 3 as 3 units with In.
    Grindle::OnItemTransaction({.item = item,
                                .nbUnits = std::abs(amount),
                                .transactionType = amount > 0 ? TransactionType::In : TransactionType::Out,
                                .level = std::to_string(GetData<GameParams>()->AnalyticsTracking),
                                .balance = balance,
                                .placement = NameOf(location),
                                .subPlacement = subPlacement,
                                .eventContextProperties = properties});
}

void Report(const ItemSO& item, double amount, double balance, TransactionLocation location,
            const std::string& subPlacement, const Json& properties) {
    Json all = Json::Members{{"Type", NameOf(item.Type())}};
    if (properties.IsObject()) {
        for (const auto& [name, value] : properties.AsObject()) {
            // The item's own "Type" is already there, so a property of that name from the caller
            // is dropped.
            if (!all.Find(name)) all.Set(name, value);
        }
    }
    Send({NameOf(item.Id), item.SubType}, amount, balance, location, subPlacement, all);
}

}  // namespace

void GameplayAnalyticsService::ItemTransaction(const Item& item, double amount, TransactionLocation location,
                                               const std::string& subPlacement, const Json& properties) {
    // The balance is read at the time of the call, so it includes this transaction only if the
    // caller has already applied it.
    Report(*item.Settings(), amount, item.GetBalance(), location, subPlacement, properties);
}

void GameplayAnalyticsService::ItemTransaction(const ItemSO& item, double amount,
                                               TransactionLocation location) {
    Report(item, amount, item.GetBalance(), location, {}, {});
}

void GameplayAnalyticsService::ItemTransaction(const std::vector<RewardData>& rewards,
                                               TransactionLocation location,
                                               const std::string& subPlacement) {
    // Each reward is its own transaction, even if two are of the same item, and an empty list
    // sends nothing. Every reward must have an item, as it is dereferenced here.
    for (const RewardData& reward : rewards)
        ItemTransaction(*reward.Item, reward.Amount, location, subPlacement);
}

// Dummies are reported under one common name, with the rarity's order as a property to tell them
// apart. Their balance is the number of inventory entries that are dummies of this rarity.
void GameplayAnalyticsService::DummyTransaction(const Ref<RaritySO>& rarity, double amount,
                                                TransactionLocation location) {
    const auto isOwned = [&](const auto& gear) { return gear->IsDummy() && gear->Rarity() == rarity; };
    const auto balance = std::ranges::count_if(GetGearService()->Inventory(), isOwned);
    Send({"GearDummy", ItemType::consumable}, amount, static_cast<double>(balance), location, {},
         Json::Members{{"Type", NameOf(Types::GEAR)}, {"rarity", rarity->Order}});
}

void GameplayAnalyticsService::ReportNIV(bool isWin, int level, float netInvestment) {
    // Level and net investment are sent as text, so level 12 arrives as "12". The level-up event
    // below sends its numbers as numbers.
    Grindle::TrackCustomEventWithContext("level_outcome",
                                         Json::Members{{"level", Format("{0}", level)},
                                                       {"state", isWin ? "win" : "fail"},
                                                       {"niv", Format("{0}", netInvestment)}});
}

void GameplayAnalyticsService::OnLevelUp(ItemNames gear, bool isSlider, int steps, int levelUps,
                                         int currentLevel) {
    Grindle::TrackCustomEventWithContext("card_level_up", Json::Members{{"card_id", NameOf(gear)},
                                                                        {"slider", isSlider},
                                                                        {"steps", steps},
                                                                        {"nb_level_up", levelUps},
                                                                        {"current_level", currentLevel}});
}

// Gives null if there is no game context or it has no such service, so callers must check. If
// there are several, the first one is used.
Ref<GameplayAnalyticsService> GetGameplayAnalyticsService() {
    const auto context = BaseGameContext::Instance();
    const auto found = context ? context->Services().GetServicesOfType<GameplayAnalyticsService>()
                               : std::vector<Ref<GameplayAnalyticsService>>();
    return found.empty() ? nullptr : found.front();
}

}  // namespace ombrik
