#include "items/flight/FlyingCurrencyService.h"

#include <algorithm>

#include "common/names/ItemNamesHelper.h"
#include "common/pooling/Pool.h"
#include "items/ItemService.h"
#include "items/flight/ItemAnimation.h"
#include "items/flight/SideInventory.h"
#include "items/gears/GearSystemSO.h"
#include "items/rewards/RewardLook.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Particles.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(FlyingCurrencyService, _particlesRoot, _particleTemplate, _sideInventory, _maxBurstAccount,
         _spawnInterval, _delayBetweenBursts)

namespace {

constexpr double DelayOfFirstIcon = 0.1;

Ref<FlyingCurrencyService> instance;

// A dummy is shown as the item from which it was drawn.
RewardOptionList GetDummyOptions(const RewardData& reward) {
    if (!ItemNamesHelper::IsDummy(reward.Item->Id())) return {};
    return RewardOptions::Icon(GearSystemSO::GetDummyDropByRarity(reward.Item->Rarity())->OfferIcon());
}

}  // namespace

struct FlyingCurrencyService::Burst : std::enable_shared_from_this<Burst> {
    std::unique_ptr<ParticleItemAnimation> Animation;
    Ref<IAttractorHolder> Target;
    float Told = 0;

    // The part of the icons that has arrived. If more icons join it stays as it is, so that no counter runs back.
    float Tell() { return Told = std::max(Told, Animation->Progress()); }

    void TellTarget() {
        if (Target) Target->OnBurstStarted([self = shared_from_this()] { return self->Tell(); });
    }
};

Ref<FlyingCurrencyService> FlyingCurrencyService::Instance() { return instance; }

void FlyingCurrencyService::OnCreated() {
    if (instance) {
        Destroy(Owner());
        return;
    }
    instance = this;
    Owner()->SurviveSceneChanges();
    _emitters = std::make_shared<Pool>(_particleTemplate);
}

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

Ref<IAttractorHolder> FlyingCurrencyService::TargetOf(ItemNames item, bool useAttractors) const {
    const auto found = _attractorsByItem.find(item);
    const bool hasCounter = found != _attractorsByItem.end() && !found->second.empty();
    return useAttractors && hasCounter && !ForceSideInventory ? found->second.back()
                                                              : Ref<IAttractorHolder>(_sideInventory);
}

void FlyingCurrencyService::PrepareBurst(ItemNames item) {
    if (const auto target = TargetOf(item)) target->PrepareBurst();
}

std::vector<RewardData> FlyingCurrencyService::AggregateRewards(const std::vector<RewardData>& rewards) {
    std::vector<RewardData> groups;
    for (const RewardData& reward : rewards) {
        const auto same = std::ranges::find_if(groups, [&](const RewardData& group) {
            return group.Item->Id() == reward.Item->Id() && group.Item->Rarity() == reward.Item->Rarity();
        });
        if (same == groups.end())
            groups.push_back(reward);
        else
            same->Amount += reward.Amount;
    }
    return groups;
}

void FlyingCurrencyService::BurstRewards(const std::vector<RewardData>& rewards, Vec2 position) {
    if (rewards.empty()) return;
    const auto all = AggregateRewards(rewards);
    // The player owns the rewards already, but their counters wait for the icons: otherwise they would jump, and run back.
    for (const RewardData& reward : all) PrepareBurst(reward.Item->Id());
    StartRoutine(BurstOneByOne(all, position));
}

Routine FlyingCurrencyService::BurstOneByOne(std::vector<RewardData> rewards, Vec2 position) {
    co_await wait::Seconds(_delayBetweenBursts);
    for (const RewardData& reward : rewards) {
        reward.Item->Animate(ToInt(reward.Amount), position, GetDummyOptions(reward));
        co_await wait::Seconds(_delayBetweenBursts);
    }
}

void FlyingCurrencyService::BurstCurrency(int amount, Vec2 position, ItemNames item,
                                          const RewardOptionList& options, std::function<void()> burstEnded,
                                          bool useAttractors) {
    amount = std::min(amount, _maxBurstAccount);
    if (amount <= 0) return;
    const auto running = _bursts.find(item);
    const bool joins = running != _bursts.end() && running->second->Animation->IsAnimating();
    const auto burst = joins ? running->second : Begin(item, options, useAttractors);
    if (burstEnded) burst->Animation->OnBurstEnded.Add([burstEnded](ItemNames) { burstEnded(); });
    StartRoutine(Spawn(burst, amount, position, joins ? 0 : DelayOfFirstIcon));
}

std::shared_ptr<FlyingCurrencyService::Burst> FlyingCurrencyService::Begin(ItemNames item,
                                                                           const RewardOptionList& options,
                                                                           bool useAttractors) {
    const auto burst = std::make_shared<Burst>();
    const auto attractor = [=, this] {
        const auto target = TargetOf(item, useAttractors);
        return target ? target->GetAttractor() : nullptr;
    };
    burst->Animation =
        std::make_unique<ParticleItemAnimation>(TakeEmitter(item, options), attractor(), item, attractor);
    burst->Target = TargetOf(item, useAttractors);
    _bursts[item] = burst;

    Burst& shown = *burst;  // held, since its events may remove it
    shown.Animation->OnMigratedToFallback.Add([=, this, &shown] {
        shown.Target = TargetOf(item, useAttractors);
        shown.TellTarget();
    });
    shown.Animation->OnBurstEnded.Add([&shown](ItemNames) {
        if (shown.Target) shown.Target->OnBurstEnded();
    });
    shown.TellTarget();
    return burst;
}

Ref<SceneObject> FlyingCurrencyService::TakeEmitter(ItemNames item, const RewardOptionList& options) {
    const auto emitter = _emitters->Spawn(_particlesRoot->Position(), {}, _particlesRoot);
    emitter->GetComponentInChildren<ParticleSystem>()->Sprite =
        IconWith(options, GetItemService()->Get(item)->OfferIcon());
    return emitter;
}

Routine FlyingCurrencyService::Spawn(std::shared_ptr<Burst> burst, int amount, Vec2 position, double delay) {
    if (delay > 0) co_await wait::RealSeconds(delay);
    for (int i = 0; i < amount && burst->Animation->IsAnimating(); ++i) {
        burst->Animation->Animate(1, position);
        co_await wait::RealSeconds(_spawnInterval);
    }
}

void FlyingCurrencyService::Update() {
    std::erase_if(_bursts, [](const auto& entry) { return !entry.second->Animation->IsAnimating(); });
    for (const auto& [item, burst] : std::map(_bursts)) burst->Animation->Tick();
}

void FlyingCurrencyService::CancelAnimations() {
    StopAllRoutines();
    // Listeners may start new bursts, which aren't cancelled.
    for (const auto& [item, burst] : std::exchange(_bursts, {})) burst->Animation->Cancel();
}

Task<> FlyingCurrencyService::OnSceneUnloadedAsync(std::string) {
    CancelAnimations();
    return Task<>::Completed();
}

}  // namespace ombrik
