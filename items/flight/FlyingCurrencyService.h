#pragma once

#include <functional>
#include <list>
#include <unordered_map>

#include "framework/IService.h"
#include "items/rewards/Rewards.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ParticleAttractor;

// A counter to which icons can fly.
class IAttractorHolder {
public:
    virtual ~IAttractorHolder() = default;
    virtual Ref<ParticleAttractor> GetAttractor() const = 0;  // to which the icons fly
    // Before the amount changes, so that the counter can go on showing the old one.
    virtual void PrepareBurst() = 0;
    virtual void OnBurstStarted(std::function<float()> progress) = 0;  // from 0 to 1
    virtual void OnBurstEnded() = 0;
};

// Lets icons of what was received fly from where it was shown to where it is counted. It only shows: whatever flies is
// owned already.
class FlyingCurrencyService : public Component, public IService {
    DESCRIBED_CLASS(FlyingCurrencyService, Component)

public:
    static Ref<FlyingCurrencyService> Instance();

    void BurstCurrency(int amount, Vec2 position, ItemNames item, const RewardOptionList& options = {},
                       std::function<void()> burstEnded = nullptr, bool useAttractors = true);
    // One item after the other.
    void BurstRewards(const std::vector<RewardData>& rewards, Vec2 position);
    void PrepareBurst(ItemNames item);

    // The holder that registered last is the one to which an item flies.
    void RegisterAttractor(Ref<IAttractorHolder> holder, ItemNames item);
    void UnregisterAttractor(const Ref<IAttractorHolder>& holder, ItemNames item);

    std::string Name() const override { return "FlyingCurrencyService"; }
    bool IsInitialized() const override { return _isInitialized; }
    Task<> InitializeAsync() override;
    void OnCreated() override;

private:
    Ref<IAttractorHolder> TargetOf(ItemNames item) const;

    std::unordered_map<ItemNames, std::list<Ref<IAttractorHolder>>> _attractorsByItem;
    bool _isInitialized = false;
};

}  // namespace ombrik
