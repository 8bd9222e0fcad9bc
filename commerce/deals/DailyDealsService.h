#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/prices/TransactionSO.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class DailyDealsRemoteConfig;
class NakamaManager;
class RemoteConfigService;
struct DailyDealReward;

// One thing that is sold today.
struct DailyDeal {
    std::string Id;
    Ref<ItemSO> Item;
    int Amount = 0;
};

// Three packs a day, and all of them as one. Their contents depend on the weekday of the device; each is sold once a day.
class DailyDealsService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(DailyDealsService, Service)

public:
    static constexpr const char* PACK_IDS[] = {"pack_50", "pack_100", "pack_200"};
    static constexpr const char* BUNDLE_ID = "pack_250";

    Task<> PostInitializeAsync() override;

    bool Enabled() const;
    // The key of the weekday, and the time until midnight.
    std::pair<std::string, TimeSpan> GetTodayAndRemaining() const;
    static std::string ToDayKey(int weekday);
    // What a pack can hold on that day, the best first; empty for an unknown pack.
    std::vector<DailyDealReward> GetDealByDay(const std::string& day, const std::string& packId) const;
    // The packs of today, with contents that this player can use. A pack without any is left out.
    std::vector<DailyDeal> Today() const;
    bool IsDealOfToday(const ItemSO& item) const;

    bool IsPurchased(const std::string& packId) const;
    void MarkPurchased(const std::string& packId);
    void ClearPurchases();
    void CheckDay();  // when a new day has begun, forgets the purchases

private:
    Ref<ItemSO> ItemOf(const DailyDealReward& reward) const;  // null when this player can't use it

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
    Ref<DailyDealsRemoteConfig> _remoteConfig;
};

// Gives deals and marks them as bought, in one call.
class DailyDealTransactionResult : public ITransactionResult {
    DESCRIBED_CLASS(DailyDealTransactionResult, ITransactionResult)

public:
    DailyDealTransactionResult() = default;
    DailyDealTransactionResult(std::string packId, std::vector<DailyDeal> deals,
                               std::function<void()> onGiven = nullptr)
        : _packId(std::move(packId)), _deals(std::move(deals)), _onGiven(std::move(onGiven)) {}

    std::vector<std::shared_ptr<ItemDrop>> GetDrops() const override { return {}; }
    void OnTransactionCompleted(Vec2 position, TransactionLocation location) const override;

private:
    std::string _packId;
    std::vector<DailyDeal> _deals;
    std::function<void()> _onGiven;
};

Ref<DailyDealsService> GetDailyDealsService();

}  // namespace ombrik
