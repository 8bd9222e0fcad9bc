#include "sdk_bridge/analytics/GameplayAnalyticsService.h"

#include <cmath>

#include "framework/BaseGameContext.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(GameplayAnalyticsService)

namespace {

void Report(const ItemSO& item, double amount, double balance, TransactionLocation location,
            const std::string& subPlacement, const Json& properties) {
    if (amount == 0 || location == TransactionLocation::None) return;
    Json all = Json::Members{{"Type", NameOf(item.Type())}};
    if (properties.IsObject()) {
        for (const auto& [name, value] : properties.AsObject()) {
            if (!all.Find(name)) all.Set(name, value);
        }
    }
    Grindle::OnItemTransaction({.item = {NameOf(item.Id), item.SubType},
                                .nbUnits = std::abs(amount),
                                .transactionType = amount > 0 ? TransactionType::In : TransactionType::Out,
                                .level = std::to_string(GetData<GameParams>()->AnalyticsTracking),
                                .balance = balance,
                                .placement = NameOf(location),
                                .subPlacement = subPlacement,
                                .eventContextProperties = all});
}

}  // namespace

void GameplayAnalyticsService::ItemTransaction(const Item& item, double amount, TransactionLocation location,
                                               const std::string& subPlacement, const Json& properties) {
    Report(*item.Settings(), amount, item.GetBalance(), location, subPlacement, properties);
}

void GameplayAnalyticsService::ItemTransaction(const ItemSO& item, double amount,
                                               TransactionLocation location) {
    Report(item, amount, item.GetBalance(), location, {}, {});
}

void GameplayAnalyticsService::ItemTransaction(const std::vector<RewardData>& rewards,
                                               TransactionLocation location,
                                               const std::string& subPlacement) {
    for (const RewardData& reward : rewards)
        ItemTransaction(*reward.Item, reward.Amount, location, subPlacement);
}

Ref<GameplayAnalyticsService> GetGameplayAnalyticsService() {
    const auto context = BaseGameContext::Instance();
    const auto found = context ? context->Services().GetServicesOfType<GameplayAnalyticsService>()
                               : std::vector<Ref<GameplayAnalyticsService>>();
    return found.empty() ? nullptr : found.front();
}

}  // namespace ombrik
