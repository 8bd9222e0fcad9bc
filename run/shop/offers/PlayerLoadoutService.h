#pragma once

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
struct ShopMemory;

// Chooses the gears that the shop of a run offers: some of the
// player's deck, and core gears, without which those can't work.
//
// There are two ways to draw them, between which a variant test chooses: from all candidates, or from a pool
// in which each gear of the deck comes once before any is repeated.
class PlayerLoadoutService : public Service {
    DESCRIBED_CLASS(PlayerLoadoutService, Service)

public:
    static constexpr int SHOP_SLOT_COUNT = 3;
    using Pointer = std::shared_ptr<Gear>;
    using Definitions = std::vector<Ref<ScriptableGear>>;
    using ShopGears = std::vector<Pointer>;  // one for each slot; null if nothing is left to offer

    Task<> InitializeAsync() override;

    // Draws from all candidates. Gears that weren't bought before a reroll are only offered again if there is nothing else.
    ShopGears GenerateShopGears(int currentWave, int maxTier, bool isPremium,
                                const Definitions& unsoldPreviously, bool isReroll);
    // Draws from the pool. Gears of a kind that stands on the board already are less likely.
    ShopGears ABGachaGenerateGears(int currentWave, int maxTier, bool isPremium,
                                   const Definitions& existingGears);
    // Call this at the start of a run.
    void ResetGearShopPool();
    // For an unfinished run.
    void Remember(ShopMemory& memory) const;
    void Recall(const ShopMemory& memory);

    // For the paid slot. A rejected offer comes again after all others.
    PaidSlotOffer SelectPaidSlotGear(bool isShowcaseShop);
    void RejectPaidSlotOffer(const PaidSlotOffer& offer);
    void ResetPaidSlotPool();

private:
    std::vector<Pointer> DeckGears() const;           // without those that can't stand on the board
    std::vector<Pointer> DifferentDeckGears() const;  // one of each kind
    std::vector<Pointer> GetCoreGearsByTier(int maxTier, bool isPremium) const;
    std::vector<Pointer> BuildCandidatePool(int maxTier, bool isPremium) const;
    void ApplyProductionPoolAmounts(std::vector<Pointer>& candidates) const;
    ShopGears FillFirstShopOfLevel() const;

    int CalculateCoreGearQuantity(int currentWave) const;
    int FillGearsWithDeckPool(int currentWave, bool isPremium, ShopGears& slots, int amount);
    void FillWithCoreGears(int maxTier, bool isPremium, const Definitions& existingGears, ShopGears& slots,
                           int from) const;
    void RemoveDuplicate(ShopGears& slots) const;
    void RefillGearShopPool();

    Pointer TrySelectShowcaseGear();  // null if there is none
    Pointer BuildShowcaseGear(const ScriptableGear& definition, double targetPower) const;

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
