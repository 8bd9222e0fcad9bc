#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class GearStoreSlot;
class SceneObject;
class ScriptableGear;
struct SerializedShopSlot;
struct ShopOfferPlan;

// Puts the offers of a plan into a row of slots, and takes them out again.
class ShopSlotPresenter {
public:
    ShopSlotPresenter() = default;
    explicit ShopSlotPresenter(std::vector<Ref<GearStoreSlot>> slots) : _slots(std::move(slots)) {}

    int Count() const { return static_cast<int>(_slots.size()); }
    Ref<SceneObject> GetSlotTransform(int index) const;        // null for a slot that isn't there
    std::vector<Ref<GearController>> GetCurrentGears() const;  // null for an empty slot
    bool IsEmpty() const;

    void Spawn(const ShopOfferPlan& plan) const;  // gears that are in a slot already stay there
    void ApplyPreMergeTiers(const ShopOfferPlan& plan) const;
    void ApplyPremiumPreMerge(int tier) const;
    void DiscardAll(const std::function<void(const Ref<ScriptableGear>&)>& unsold = nullptr) const;
    // For a player who has paid for all gears: brings them to the board. Those that find no place there wait, free of charge.
    void PlaceOrFreeAll() const;
    std::vector<SerializedShopSlot> Serialize() const;
    // Nothing if the slot is empty.
    static std::optional<SerializedShopSlot> Serialize(const GearStoreSlot& slot, int index);

private:
    std::vector<Ref<GearStoreSlot>> _slots;
};

}  // namespace ombrik
