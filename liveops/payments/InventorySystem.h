#pragma once

#include <string>

#include "platform/core/Announcement.h"

namespace ombrik::Tesker {

// What the package's own purchases are paid with and give: amounts by name, which the device keeps. The game's purse has
// nothing to do with it. Each change is on the disk when its call ends, unless it is part of a `OneFlush`.
class InventorySystem {
public:
    static int GetItemAmount(const std::string& name);
    static bool ContainsItem(const std::string& name);
    // Whether an item of that name can be kept: its amount stands among the device's other preferences.
    static bool CanKeep(const std::string& name);
    // False, and nothing is kept, when it can't.
    static bool AddItem(const std::string& name, int amount);
    // False, and nothing changes, when there are fewer.
    static bool RemoveItem(const std::string& name, int amount);
    static void ClearInventory();

    // The item, and how many there are now.
    static Announcement<const std::string&, int> OnItemUpdated;
};

}  // namespace ombrik::Tesker
