#pragma once

#include <string>

#include "platform/core/Announcement.h"

namespace ombrik::Tesker {

// The package's own amounts of items, by name. Its own purchases are paid from them and add to them. They have nothing
// to do with the game's wallet. Each change is on the disk when its call ends, unless it is part of a `OneFlush`.
class InventorySystem {
public:
    static int GetItemAmount(const std::string& name);
    static bool ContainsItem(const std::string& name);
    // Whether the name can be stored: amounts stand among the device's other preferences.
    static bool CanKeep(const std::string& name);
    // False if the name can't be stored; then nothing is added.
    static bool AddItem(const std::string& name, int amount);
    // False if there are fewer; then nothing changes.
    static bool RemoveItem(const std::string& name, int amount);
    static void ClearInventory();

    // With the name, and the new amount.
    static Announcement<const std::string&, int> OnItemUpdated;
};

}  // namespace ombrik::Tesker
