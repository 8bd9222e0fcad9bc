#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <unordered_map>

#include "framework/IService.h"
#include "items/rewards/Rewards.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ParticleAttractor;
class ParticleItemAnimation;
class Pool;
class SideInventory;

// A counter to which icons can fly.
class IAttractorHolder {
public:
    virtual ~IAttractorHolder() = default;
    virtual Ref<ParticleAttractor> GetAttractor() const = 0;  // to which the icons fly
    // Called before the amount changes, so that the counter can keep showing the old one.
    virtual void PrepareBurst() = 0;
    virtual void OnBurstStarted(std::function<float()> progress) = 0;  // from 0 to 1
    virtual void OnBurstEnded() = 0;
};

// Lets icons of received items fly to the item's counter, or to the side inventory if no counter is shown.
// This is only for the eye: the player owns the items already.
//
// An item has one burst at a time, which later calls join. All positions are pixels of the screen.
class FlyingCurrencyService : public Component, public IService, public ISceneAwareServiceAsync {
    DESCRIBED_CLASS(FlyingCurrencyService, Component)

public:
    static Ref<FlyingCurrencyService> Instance();

    // `burstEnded` is called when the last icon has arrived; never for an amount of 0.
    void BurstCurrency(int amount, Vec2 position, ItemNames item, const RewardOptionList& options = {},
                       std::function<void()> burstEnded = nullptr, bool useAttractors = true);
    void BurstCurrencyWithoutAttractors(int amount, Vec2 position, ItemNames item) {
        BurstCurrency(amount, position, item, {}, nullptr, false);
    }
    // The items fly one after the other, equal ones together.
    void BurstRewards(const std::vector<RewardData>& rewards, Vec2 position);
    // Sums up the amounts of equal items.
    static std::vector<RewardData> AggregateRewards(const std::vector<RewardData>& rewards);
    void PrepareBurst(ItemNames item);

    // An item flies to the holder that was registered last.
    void RegisterAttractor(Ref<IAttractorHolder> holder, ItemNames item);
    void UnregisterAttractor(const Ref<IAttractorHolder>& holder, ItemNames item);

    bool HasActiveAnimations() const { return !_bursts.empty(); }
    float DelayBetweenBursts() const { return _delayBetweenBursts; }  // in seconds
    void CancelAnimations();  // tells their counters and callbacks that they have ended

    bool ForceSideInventory = false;  // even if there is a counter

    std::string Name() const override { return "FlyingCurrencyService"; }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override;
    Task<> OnBeforeSceneLoadAsync(std::string) override { return Task<>::Completed(); }
    void OnCreated() override;
    void Update() override;

private:
    struct Burst;

    std::shared_ptr<Burst> Begin(ItemNames item, const RewardOptionList& options, bool useAttractors);
    Ref<SceneObject> TakeEmitter(ItemNames item, const RewardOptionList& options);
    Routine Spawn(std::shared_ptr<Burst> burst, int amount, Vec2 position, double delay);
    Routine BurstOneByOne(std::vector<RewardData> rewards, Vec2 position);
    Ref<IAttractorHolder> TargetOf(ItemNames item, bool useAttractors = true) const;

    Ref<SceneObject> _particlesRoot;
    Ref<SceneObject> _particleTemplate;
    Ref<SideInventory> _sideInventory;
    int _maxBurstAccount = 25;  // icons
    float _spawnInterval = 0.1f;
    float _delayBetweenBursts = 0.15f;

    std::shared_ptr<Pool> _emitters;
    std::unordered_map<ItemNames, std::list<Ref<IAttractorHolder>>> _attractorsByItem;
    std::map<ItemNames, std::shared_ptr<Burst>> _bursts;  // one that has ended is removed in the next frame
    bool _isInitialized = false;
};

}  // namespace ombrik
