#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik::Tesker {

// Something that offers give, as their service lists it.
class Item : public Described {
    DESCRIBED_CLASS(Item, Described)

public:
    bool IsValid() const { return !Id.empty() && !Name.empty(); }

    std::string Id;
    std::string Name;  // in the game
    std::vector<std::string> Tags;
};

struct ItemToQuantity {
    DESCRIBED_RECORD(ItemToQuantity)
    std::string ItemId;
    int Quantity = 0;
    std::shared_ptr<Tesker::Item> Item;  // null until SetupItems
};

class Reward : public Described {
    DESCRIBED_CLASS(Reward, Described)

public:
    // "gems-100_coins", for analytics
    std::string ToText() const;

    std::string HashId;
    std::vector<ItemToQuantity> Items;
};

}  // namespace ombrik::Tesker
