#pragma once

#include <string>
#include <vector>

#include "common/names/ItemId.h"
#include "common/names/OfferType.h"
#include "items/rewards/TransactionLocation.h"
#include "platform/core/Ref.h"
#include "platform/data/Json.h"

namespace ombrik {

class Item;
class ItemSO;
class RaritySO;
struct RewardData;

// Reports to the publisher's analytics what players gain, spend, improve and buy. It needs no run and no service, so
// every folder that gives or takes something calls it by itself. What it reports never raises errors: failures are
// only logged. The reports about runs are those of the GameplayAnalyticsService.
class EconomyReports {
public:
    // Items that were gained (above 0) or spent. Call this after the change. Without an amount or a location
    // nothing is sent.
    static void ItemTransaction(const Item& item, double amount, TransactionLocation location,
                                const std::string& subPlacement = {}, const Json& properties = {});
    static void ItemTransaction(const ItemSO& item, double amount, TransactionLocation location);
    static void ItemTransaction(const RewardData& reward, TransactionLocation location);
    static void ItemTransaction(const std::vector<RewardData>& rewards, TransactionLocation location,
                                const std::string& subPlacement = {});
    // Dummies that were gained or consumed.
    static void DummyTransaction(const Ref<RaritySO>& rarity, double amount, TransactionLocation location);
    // Items that were gained and spent in one step, such as the token of a summon.
    static void FakeItemTransaction(const Ref<ItemSO>& item, double amount, const std::string& placement);

    static void OnLevelUp(ItemNames gear, bool isSlider, int steps, int levelUps, int currentLevel);

    static void OnIAPShopOpened();
    static void IAPOpportunityShown(const std::string& productId, TransactionLocation entryPoint,
                                    OfferType offer, bool isRepeatOffer);
    static void IAPPurchased(const std::string& productId, TransactionLocation entryPoint, OfferType offer,
                             bool isRepeatOffer);
    static void IAPClaimed(const std::string& productId, OfferType offer, int day, int delayDays);
    static void RewardedADShown(const std::string& placement);
    static void RewardedADCompleted(const std::string& id, const std::string& details);
};

}  // namespace ombrik
