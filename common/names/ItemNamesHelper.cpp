/*
 * Filters the members of the enumeration by their names and sorts the result by number; this runs
 * once, on the first call, and later calls return the same vector.
 */
#include "common/names/ItemNamesHelper.h"

#include <algorithm>

namespace ombrik {

const std::vector<ItemNames>& ItemNamesHelper::GetGearList() {
    static const std::vector<ItemNames> gears = [] {
        std::vector<ItemNames> found;
        for (const auto& [name, value] : EnumerationOf(ItemNames{}).Members()) {
            if (name.starts_with("Gear") && name.find("Random") == std::string::npos) {
                found.push_back(static_cast<ItemNames>(value));
            }
        }
        std::ranges::sort(found);
        return found;
    }();
    return gears;
}

}  // namespace ombrik
