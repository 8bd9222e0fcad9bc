#pragma once

#include <functional>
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

    // Lets the player buy until he starts the fight, and calls back then.
    void Open(std::function<void()> onFight);
    // Starts the fight; a warning that the board produces nothing may hold it up unless it is skipped.
    void Close(bool skipWarning);
    void Fight() { Close(false); }
    void Reroll();  // other offers, for coins

    // One for each slot, null for an empty one.
    std::vector<Ref<GearController>> GetCurrentGearsInSlots() const;
    const std::vector<Ref<GearStoreSlot>>& Slots() const { return _allSlots; }

    void OnEnabled() override { openShop = this; }
    void OnDisabled() override;

private:
    static inline Ref<PurchaseShopController> openShop;

    void RollOffers();
    void Clear();

    std::vector<Ref<GearStoreSlot>> _allSlots;
    Ref<SceneObject> _content;  // what is seen of it while it is open
    std::function<void()> _onFight;
    int _rerollPrice = 0;
};

}  // namespace ombrik
