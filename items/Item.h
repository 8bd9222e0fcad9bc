#pragma once

#include "items/ItemSO.h"
#include "items/rewards/RewardOptions.h"

namespace ombrik {

// Something that the player owns, or is about to.
class Item : public Object {
    DESCRIBED_CLASS(Item, Object)

public:
    virtual Ref<ItemSO> Settings() const = 0;
    std::string Name() const override { return Settings()->Name(); }
    virtual Ref<Sprite> Icon() const { return Settings()->Icon; }
    virtual Ref<RaritySO> Rarity() const { return Settings()->Rarity; }
    virtual bool Equals(const Item& other) const { return Settings() == other.Settings(); }
    // Lets icons fly from a point of the screen to the item's counter. This only shows what the player owns already.
    virtual void Animate(int amount, Vec2 position, const RewardOptionList& options = {});
    virtual void PrepareAnimate() {}
    virtual double GetBalance() const { return Settings()->GetBalance(); }

    ItemNames Id() const { return Settings()->Id; }
    bool operator==(const Item& other) const { return Equals(other); }
};

// An item was put into a slot, or taken out of it. -1 stands for none.
struct EquipEvent {
    int Source = -1;  // its place in the inventory
    int Slot = -1;
};

}  // namespace ombrik
