/*
 * Builds the analytics text of a reward and names the members under which items and rewards are
 * described.
 */
#include "liveops/offers/Reward.h"

#include <fmt/format.h>

#include "platform/data/Describe.h"

namespace ombrik::Tesker {

DESCRIBE(Item, (Id, "id"), (Name, "name"), (Tags, "tags"))
DESCRIBE(ItemToQuantity, (ItemId, "itemId"), (Quantity, "quantity"), (Item, "item"))
DESCRIBE(Reward, (HashId, "hashId"), (Items, "items"))

std::string Reward::ToText() const {
    std::string text;
    for (const ItemToQuantity& entry : Items) {
        if (!text.empty()) text += '_';
        // Until SetupItems has filled in Item, an entry adds just its quantity, such as "-100".
        if (entry.Item) text += entry.Item->Name;
        if (entry.Quantity > 0) text += fmt::format("-{}", entry.Quantity);
    }
    return text;
}

}  // namespace ombrik::Tesker
