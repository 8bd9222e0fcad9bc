#pragma once

#include <array>
#include <memory>
#include <vector>

#include "common/config/InGameShopConfig.h"
#include "framework/IService.h"
#include "framework/Inject.h"
#include "run/shop/offers/PaidSlotOffer.h"

namespace ombrik {

class Gear;
class GearService;
class ItemService;
class RemoteConfigService;
class ScriptableGear;

// Decides which gears the shop of a run offers: some of the player's deck, and core gears that let them work.
//
// There are two ways to draw them, which a variant test chooses between: from all candidates, or from a pool that goes through
// the whole deck before it offers a gear again.
class PlayerLoadoutService : public Service {
    DESCRIBED_CLASS(PlayerLoadoutService, Service)

public:
    static constexpr int SHOP_SLOT_COUNT = 3;
    using Pointer = std::shared_ptr<Gear>;
    using Definitions = std::vector<Ref<ScriptableGear>>;
    using ShopGears = std::vector<Pointer>;  // one for each slot, null where there is nothing left to offer

    Task<> InitializeAsync() override;

    // From all candidates. What was left unsold before a reroll comes only when there is nothing else.
    ShopGears GenerateShopGears(int currentWave, int maxTier, bool isPremium,
                                const Definitions& unsoldPreviously, bool isReroll);
    // From the pool. What stands on the board already makes its like rarer.
    ShopGears ABGachaGenerateGears(int currentWave, int maxTier, bool isPremium,
                                   const Definitions& existingGears);
    // At the start of a run.
    void ResetGearShopPool();

    // For the paid slot. An offer that was rejected comes back after all others.
    PaidSlotOffer SelectPaidSlotGear(bool isShowcaseShop);
    void RejectPaidSlotOffer(const PaidSlotOffer& offer);
    void ResetPaidSlotPool();

private:
    std::vector<Pointer> DeckGears() const;           // those that can stand on the board
    std::vector<Pointer> DifferentDeckGears() const;  // one of each kind
    std::vector<Pointer> GetCoreGearsByTier(int maxTier, bool isPremium) const;
    std::vector<Pointer> BuildCandidatePool(int maxTier, bool isPremium) const;
    void ApplyProductionPoolAmounts(std::vector<Pointer>& candidates) const;
    ShopGears FirstShopOfLevel() const;

    int CalculateCoreGearQuantity(int currentWave) const;
    int FillGearsWithDeckPool(int currentWave, bool isPremium, ShopGears& slots, int amount);
    void FillWithCoreGears(int maxTier, bool isPremium, const Definitions& existingGears, ShopGears& slots,
                           int from) const;
    void RemoveDuplicate(ShopGears& slots) const;
    void RefillGearShopPool();

    Pointer TrySelectShowcaseGear();  // or null

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<GearService> _gearService;
    Inject<ItemService> _itemService;
    std::vector<CoreGearQuantityRate> _coreQuantityRates;
    std::vector<Pointer> _gearShopPool;
    int _shuffleCount = 0;  // how often the pool was filled in this run
    std::vector<Pointer> _paidSlotPool;
    Definitions _showcaseGears;
    Definitions _showcasePool;
};

Ref<PlayerLoadoutService> GetPlayerLoadoutService();

}  // namespace ombrik
