#pragma once

#include <string>
#include <vector>

#include "framework/IService.h"
#include "items/rewards/Rewards.h"
#include "platform/data/Json.h"

namespace ombrik {

// Turns what happens in the game into the records that the publisher measures.
class GameplayAnalyticsService : public Service {
    DESCRIBED_CLASS(GameplayAnalyticsService, Service)

public:
    // Items gained (above 0) or spent. Report them after the change. Nothing is sent for an amount of 0, and nothing
    // without a location.
    void ItemTransaction(const Item& item, double amount, TransactionLocation location,
                         const std::string& subPlacement = {}, const Json& properties = {});
    void ItemTransaction(const ItemSO& item, double amount, TransactionLocation location);
    void ItemTransaction(const std::vector<RewardData>& rewards, TransactionLocation location,
                         const std::string& subPlacement = {});
    // Gears without a kind that were consumed or gained.
    void DummyTransaction(const Ref<RaritySO>& rarity, double amount, TransactionLocation location);
    // How a fight ended, and what the deck was worth.
    void ReportNIV(bool isWin, int level, float netInvestment);
    void OnLevelUp(ItemNames gear, bool isSlider, int steps, int levelUps, int currentLevel);
};

// Null where there is none.
Ref<GameplayAnalyticsService> GetGameplayAnalyticsService();

}  // namespace ombrik
