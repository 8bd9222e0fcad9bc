#pragma once

#include "items/balancing/Components.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/Deckbuilding.h"
#include "persistence/records/GearSerializer.h"

namespace ombrik {

class EntityDataProvider;

DESCRIBED_ENUM(GearNotifTag, None, CanLevelup, CanRankup, New = 4)  // flags
inline bool Has(GearNotifTag tags, GearNotifTag tag) {
    return (static_cast<int>(tags) & static_cast<int>(tag)) != 0;
}

// A gear that the player owns. Two of them are never equal, even over the same saved record.
class Gear : public Item, public IEquipable {
    DESCRIBED_CLASS(Gear, Item)

public:
    Gear() = default;
    // Without a rarity it has that of its definition. Id, rarity and identity are written to the record.
    Gear(Ref<ScriptableGear> settings, Ref<RaritySO> rarity, std::shared_ptr<GearSerializer> record,
         const EntityDataProvider& balancing);
    // A new gear of level 1 and rank 1.
    Gear(Ref<ScriptableGear> settings, Ref<RaritySO> rarity, const EntityDataProvider& balancing);

    Ref<ItemSO> Settings() const override { return GearSettings; }
    Ref<RaritySO> Rarity() const override { return _rarity; }
    bool Equals(const Item& other) const override;
    bool IsDummy() const { return GearSettings->IsDummy(); }
    int Level() const { return Data->Level; }
    int Rank() const { return Data->Rank; }
    float Exp() const { return Data->Exp; }
    int Cost() const { return GearData.Cost; }
    float ProductionRequirement() const { return GearData.ProductionRequirement; }
    Ref<FactionSO> Faction() const { return GearSettings->Faction; }
    Ref<ClassSO> Class() const { return GearSettings->Class; }

    Ref<ScriptableGear> GearSettings;
    int ELevel = 0;  // counts the levels of earlier ranks too; set by the upgrade system, like the power
    double Power = 0;
    std::shared_ptr<GearSerializer> Data;  // shared with the save record
    GearComponent GearData;                // its balancing; all 0 when there is none
    GearNotifTag NotifTag{};

private:
    std::string _guid;
    Ref<RaritySO> _rarity;
};

}  // namespace ombrik
