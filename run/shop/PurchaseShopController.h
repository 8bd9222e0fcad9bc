#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class GearStoreSlot;

// The shop between two fights: a row of offers.
class PurchaseShopController : public Component {
    DESCRIBED_CLASS(PurchaseShopController, Component)

public:
    static Ref<PurchaseShopController> OpenShop() { return openShop; }  // null when none is open

    // One for each slot, null for an empty one.
    std::vector<Ref<GearController>> GetCurrentGearsInSlots() const;
    const std::vector<Ref<GearStoreSlot>>& Slots() const { return _allSlots; }

    void OnEnabled() override { openShop = this; }
    void OnDisabled() override;

private:
    static inline Ref<PurchaseShopController> openShop;

    std::vector<Ref<GearStoreSlot>> _allSlots;
};

}  // namespace ombrik
