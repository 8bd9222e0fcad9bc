/*
 * Keeps the amounts of items in a map that is loaded from the device's preferences on first use
 * and written back after each change. One preference lists the names, separated by commas, and
 * each amount is a preference under the item's own name. With 5 of "gem" and 2 of "sword" the list
 * is "gem,sword", next to gem = 5 and sword = 2. Listeners are told last, when the map and the
 * preferences agree.
 */
#include "liveops/payments/InventorySystem.h"

#include <optional>
#include <utility>

#include "liveops/payments/OneFlush.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/data/OrderedMap.h"
#include "platform/data/Split.h"
#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

Announcement<const std::string&, int> InventorySystem::OnItemUpdated;

namespace {

constexpr const char* InventoryKeys = "InventoryKeys";
std::optional<OrderedMap<std::string, int>> loaded;
const ResetHook inventoryReset([] {
    loaded.reset();
    InventorySystem::OnItemUpdated.RemoveAll();
});

OrderedMap<std::string, int>& Inventory() {
    if (!loaded) {
        loaded.emplace();
        for (const auto& name : Split(Preferences::GetText(InventoryKeys), ','))
            if (!name.empty()) (*loaded)[name] = Preferences::GetInt(name);
    }
    return *loaded;
}

void Save() {
    // The list and the amounts are flushed together at the end of this scope, or later if an outer
    // `OneFlush` is open.
    const OneFlush flush;
    std::string names;
    for (const auto& [name, amount] : Inventory()) {
        names += names.empty() ? name : "," + name;
        Preferences::SetInt(name, amount);
    }
    Preferences::SetText(InventoryKeys, names);
}

}  // namespace

int InventorySystem::GetItemAmount(const std::string& name) {
    const auto found = Inventory().find(name);
    return found == Inventory().end() ? 0 : found->second;
}

bool InventorySystem::ContainsItem(const std::string& name) { return Inventory().contains(name); }

bool InventorySystem::CanKeep(const std::string& name) {
    // Has to be asked first: the amount of a known item is itself a preference, so the last test
    // below would refuse it.
    if (ContainsItem(name)) return true;
    // A comma would split the name on loading, and the name of the list would overwrite the list.
    // A preference that exists already belongs to something else.
    return !name.empty() && name.find(',') == name.npos && name != InventoryKeys && !Preferences::Has(name);
}

bool InventorySystem::AddItem(const std::string& name, int amount) {
    if (!CanKeep(name)) {
        Log::Error("The inventory can't keep an item named \"" + name + "\".");
        return false;
    }
    // Added as double, because the sum of two ints may not fit into an int.
    const int total = ToInt(double(GetItemAmount(name)) + amount);
    Inventory()[name] = total;
    Save();
    OnItemUpdated.Raise(name, total);
    return true;
}

bool InventorySystem::RemoveItem(const std::string& name, int amount) {
    const auto found = Inventory().find(name);
    if (found == Inventory().end() || amount < 0 || found->second < amount) return false;
    const int left = found->second -= amount;
    if (left == 0) {
        Inventory().erase(found);
        // `Save` writes only the items that are left. If the old preference stayed, `CanKeep`
        // would take it for a foreign one and refuse the item after the next start.
        Preferences::Delete(name);
    }
    Save();
    OnItemUpdated.Raise(name, left);
    return true;
}

void InventorySystem::ClearInventory() {
    // The map is emptied before anything else, so `Save` writes an empty list and listeners that
    // ask for an amount get 0.
    const auto gone = std::exchange(Inventory(), {});
    for (const auto& [name, amount] : gone) Preferences::Delete(name);
    Save();
    for (const auto& [name, amount] : gone) OnItemUpdated.Raise(name, 0);
}

}  // namespace ombrik::Tesker
