#pragma once

#include "common/names/ItemId.h"
#include "items/RaritySO.h"
#include "sdk_bridge/TransactionTypes.h"

namespace ombrik {

// The kind of an item. It decides which system grants the item.
DESCRIBED_ENUM(Types, CURRENCY, GEAR, REWARDS, DAILYCHEST, PERK, GEARPERK)

// Defines an item: a currency, a gear, a chest, a perk, or a table of rewards.
class ItemSO : public Asset {
    DESCRIBED_CLASS(ItemSO, Asset)

public:
    virtual Types Type() const = 0;
    virtual bool Stackable() const { return true; }
    virtual Ref<Sprite> OfferIcon() const { return _offerIconOverride ? _offerIconOverride : Icon; }
    virtual double GetBalance() const { return 1; }  // how much of it the player has
    std::string Name() const override;               // for players
    std::string LocalizedDescription() const;

    ItemNames Id = NoItem;
    bool Multiplayable = true;  // doubled with the other rewards of a run
    ItemType SubType = ItemType::soft_currency;
    Ref<Sprite> Icon;
    Ref<RaritySO> Rarity;

private:
    Ref<Sprite> _offerIconOverride;
    std::string _localizationKey;
    std::string _descriptionLocalizationKey;
};

}  // namespace ombrik
