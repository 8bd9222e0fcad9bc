/*
 * Turns changes of the player's possessions, level-ups and shop steps into analytics events. The
 * item overloads narrow down to ReportItem, which drops empty changes and adds the item's type; it
 * shares SendTransaction with the dummy and fake transactions, which build their own properties.
 * The remaining reports go out directly, mostly as named events with a few properties. Nothing is
 * stored here: balances and the player's level are read at the moment of the call, so the order of
 * changing and reporting matters.
 */
#include "items/EconomyReports.h"

#include <algorithm>
#include <cmath>

#include "common/names/ItemNames.h"
#include "items/Item.h"
#include "items/ItemSO.h"
#include "items/RaritySO.h"
#include "items/gears/GearService.h"
#include "items/rewards/Rewards.h"
#include "persistence/PlayerLevel.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/Reports.h"

namespace ombrik {

using namespace reports;

namespace {

// Sends the parts that all item transactions have in common.
void SendTransaction(const ItemTransactionInfo& item, double amount, double balance,
                     const std::string& placement, const std::optional<std::string>& subPlacement,
                     Json properties) {
    // The sign of the amount becomes the direction and the units are sent without it: -5 is sent
    // as 5 units with the type Out, 5 as 5 units with the type In.
    Report("a transaction of " + item.itemName, [&] {
        Grindle::OnItemTransaction(
            {.item = item,
             .nbUnits = std::abs(amount),
             .transactionType = amount > 0 ? TransactionType::In : TransactionType::Out,
             .level = std::to_string(PlayerLevel()),
             .balance = balance,
             .placement = placement,
             .subPlacement = subPlacement,
             .eventContextProperties = std::move(properties)});
    });
}

void ReportItem(const ItemSO& item, double amount, double balance, TransactionLocation location,
                const std::string& subPlacement, const Json& properties) {
    // A zero has to stop here, since SendTransaction treats whatever isn't above 0 as Out and
    // would report a spending of nothing.
    if (amount == 0 || location == TransactionLocation::None) return;
    // The type of the item comes first, then the properties of the caller are appended to it.
    Json all = Json::Members{{"Type", NameOf(item.Type())}};
    Append(all, properties);
    // An empty sub-placement becomes nullopt, so the event carries no value instead of an empty
    // text.
    SendTransaction({NameOf(item.Id), item.SubType}, amount, balance, NameOf(location),
                    subPlacement.empty() ? std::nullopt : std::optional(subPlacement), std::move(all));
}

}  // namespace

void EconomyReports::ItemTransaction(const Item& item, double amount, TransactionLocation location,
                                     const std::string& subPlacement, const Json& properties) {
    // The id and types come from the definition, but the balance from the item itself, because
    // subclasses of Item can override GetBalance.
    ReportItem(*item.Settings(), amount, item.GetBalance(), location, subPlacement, properties);
}

void EconomyReports::ItemTransaction(const ItemSO& item, double amount, TransactionLocation location) {
    // With no owned item at hand, the definition gives the balance. That is 1 unless its class
    // overrides GetBalance.
    ReportItem(item, amount, item.GetBalance(), location, {}, {});
}

void EconomyReports::ItemTransaction(const RewardData& reward, TransactionLocation location) {
    ItemTransaction(*reward.Item, reward.Amount, location);
}

void EconomyReports::ItemTransaction(const std::vector<RewardData>& rewards, TransactionLocation location,
                                     const std::string& subPlacement) {
    // Each reward is sent as its own transaction, and those with an amount of 0 drop out in
    // ReportItem. Nothing is granted between the reports, so if the same item is listed twice,
    // both carry the same final balance.
    for (const RewardData& reward : rewards)
        ItemTransaction(*reward.Item, reward.Amount, location, subPlacement);
}

void EconomyReports::DummyTransaction(const Ref<RaritySO>& rarity, double amount,
                                      TransactionLocation location) {
    if (amount == 0 || location == TransactionLocation::None) return;
    // Dummies are counted in the inventory to get their balance: with three of this rarity and two
    // of another, it is 3. Dummies that were just gained or consumed are therefore counted
    // correctly only after the inventory has changed.
    const auto isOwned = [&](const auto& gear) { return gear->IsDummy() && gear->Rarity() == rarity; };
    const auto balance = std::ranges::count_if(GetGearService()->Inventory(), isOwned);
    // All dummies share one item name and are told apart by the order of their rarity. The item
    // service assigns that order when it initializes; before that, it is 0 for each rarity.
    SendTransaction({"GearDummy", ItemType::consumable}, amount, static_cast<double>(balance),
                    NameOf(location), {},
                    Json::Members{{"Type", NameOf(Types::GEAR)}, {"rarity", rarity->Order}});
}

void EconomyReports::FakeItemTransaction(const Ref<ItemSO>& item, double amount,
                                         const std::string& placement) {
    // The placement is free text here instead of a location, so an empty one takes the part of
    // None. A null item is skipped silently.
    if (placement.empty() || !item) return;
    // An amount of 1 is sent as 1 In and then 1 Out. Both carry the balance as it is now, because
    // the pair leaves it unchanged.
    for (const double signedAmount : {amount, -amount}) {
        SendTransaction({NameOf(item->Id), item->SubType}, signedAmount, item->GetBalance(), placement, {},
                        Json::Members{{"Type", NameOf(item->Type())}});
    }
}

// Progress

void EconomyReports::OnLevelUp(ItemNames gear, bool isSlider, int steps, int levelUps, int currentLevel) {
    Track("card_level_up",
          Json::Members{{"card_id", NameOf(gear)},
                        {"slider", isSlider},
                        {"steps", steps},
                        {"nb_level_up", levelUps},
                        {"current_level", currentLevel}},
          "custom");
}

// The shop and its videos

namespace {

// Showing and buying an offer build their properties here, so both events have the same keys and
// can be compared field by field.
Json Purchase(const std::string& productId, TransactionLocation entryPoint, OfferType offer,
              bool isRepeatOffer) {
    return Json::Members{{"product_id", productId},
                         {"entry_point", NameOf(entryPoint)},
                         {"offer_type", NameOf(offer)},
                         {"is_repeat_offer", isRepeatOffer}};
}

}  // namespace

void EconomyReports::OnIAPShopOpened() { Track("shop_open"); }

void EconomyReports::IAPOpportunityShown(const std::string& productId, TransactionLocation entryPoint,
                                         OfferType offer, bool isRepeatOffer) {
    Track("iap_shown", Purchase(productId, entryPoint, offer, isRepeatOffer), "custom", "IAP opportunity");
}

void EconomyReports::IAPPurchased(const std::string& productId, TransactionLocation entryPoint,
                                  OfferType offer, bool isRepeatOffer) {
    Track("iap_purchased", Purchase(productId, entryPoint, offer, isRepeatOffer), "custom", "IAP purchase");
}

void EconomyReports::IAPClaimed(const std::string& productId, OfferType offer, int day, int delayDays) {
    Track("iap_reward_claim",
          Json::Members{{"product_id", productId},
                        {"offer_type", NameOf(offer)},
                        {"claim_day", day},
                        {"claim_delay_days", delayDays}},
          "custom");
}

void EconomyReports::RewardedADShown(const std::string& placement) {
    // This goes to its own call of the SDK instead of a named event; the placement also serves as
    // the label that Report gets.
    Report(placement, [&] { Grindle::OnRewardedVideoButtonShown(placement); });
}

void EconomyReports::RewardedADCompleted(const std::string& id, const std::string& details) {
    Track("rv_completed", Json::Members{{"id", id}, {"details", details}});
}

}  // namespace ombrik
