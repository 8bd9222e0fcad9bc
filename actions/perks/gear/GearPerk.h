#pragma once

#include "actions/perks/Perk.h"
#include "items/Item.h"

namespace ombrik {

DESCRIBED_ENUM(GearPerkNotifTag, NONE, NEW, UNLOCKED, CAN_UPGRADE = 4)  // flags
inline bool Has(GearPerkNotifTag tags, GearPerkNotifTag tag) {
    return (static_cast<int>(tags) & static_cast<int>(tag)) != 0;
}

// An ability that the player owns. Its slot, its gear and its lock belong to this very object: GearPerkService knows them.
class GearPerk : public IPerk {
public:
    explicit GearPerk(Ref<GearPerkSO> data, int level = 0) : Data(std::move(data)), _level(level) {}

    Ref<APerkSO> Settings() const override { return Data; }
    int Level() const override { return _level; }
    void SetTag(GearPerkNotifTag tag, bool isSet);
    bool operator==(const GearPerk& other) const { return this == &other; }

    const Ref<GearPerkSO> Data;
    GearPerkNotifTag NotifTag{};  // until the game ends

private:
    friend class GearPerkService;
    int _level;
};

// An ability among the things that were granted.
class ItemPerk : public Item {
    DESCRIBED_CLASS(ItemPerk, Item)

public:
    ItemPerk() = default;
    explicit ItemPerk(std::shared_ptr<IPerk> perk) : Perk(std::move(perk)) {}
    Ref<ItemSO> Settings() const override { return Perk->Settings(); }
    Ref<RaritySO> Rarity() const override { return Perk->Rarity(); }

    std::shared_ptr<IPerk> Perk;
};

}  // namespace ombrik
