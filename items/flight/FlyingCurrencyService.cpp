#include "items/flight/FlyingCurrencyService.h"

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(FlyingCurrencyService)

namespace {

Ref<FlyingCurrencyService> instance;

}  // namespace

Ref<FlyingCurrencyService> FlyingCurrencyService::Instance() { return instance; }

void FlyingCurrencyService::OnCreated() { instance = this; }

Task<> FlyingCurrencyService::InitializeAsync() {
    _isInitialized = true;
    return Task<>::Completed();
}

void FlyingCurrencyService::RegisterAttractor(Ref<IAttractorHolder> holder, ItemNames item) {
    UnregisterAttractor(holder, item);
    _attractorsByItem[item].push_back(std::move(holder));
}

void FlyingCurrencyService::UnregisterAttractor(const Ref<IAttractorHolder>& holder, ItemNames item) {
    std::erase(_attractorsByItem[item], holder);
}

Ref<IAttractorHolder> FlyingCurrencyService::TargetOf(ItemNames item) const {
    const auto found = _attractorsByItem.find(item);
    return found == _attractorsByItem.end() || found->second.empty() ? nullptr : found->second.back();
}

void FlyingCurrencyService::PrepareBurst(ItemNames item) {
    if (const auto target = TargetOf(item)) target->PrepareBurst();
}

void FlyingCurrencyService::BurstRewards(const std::vector<RewardData>& rewards, Vec2 position) {
    for (const RewardData& reward : rewards) reward.Item->Animate(ToInt(reward.Amount), position);
}

void FlyingCurrencyService::BurstCurrency(int amount, Vec2 position, ItemNames item,
                                          const RewardOptionList& options, std::function<void()> burstEnded,
                                          bool useAttractors) {
    if (amount <= 0) return;
    if (const auto target = useAttractors ? TargetOf(item) : nullptr) {
        target->OnBurstStarted([] { return 1.0f; });
        target->OnBurstEnded();
    }
    if (burstEnded) burstEnded();
}

}  // namespace ombrik
