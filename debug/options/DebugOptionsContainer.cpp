/*
 * Builds the complete list of options once, from the tables of all topics, and then only hands it
 * out or searches it.
 */
#include "debug/options/DebugOptionsContainer.h"

#include <algorithm>
#include <tuple>

#include "debug/options/OptionTable.h"
#include "platform/core/Error.h"

namespace ombrik {

DebugOptionsContainer::DebugOptionsContainer() {
    OptionTable table;
    for (const auto add :
         {AddTimeOptions, AddAdOptions, AddOfferOptions, AddProgressOptions, AddTowerOptions, AddLookOptions})
        add(table);
    _options = std::move(table.Options);
    // Sorts by category, then by Sort. Being stable, it leaves options with equal Sort in the
    // order in which their table added them.
    std::ranges::stable_sort(_options, {}, [](const DebugOption& option) {
        return std::tuple(std::string_view(option.Category), option.Sort);
    });
}

const DebugOption& DebugOptionsContainer::Find(std::string_view member) const {
    const auto found = std::ranges::find(_options, member, &DebugOption::Member);
    if (found == _options.end()) throw NotFoundError("There is no option " + std::string(member) + ".");
    return *found;
}

}  // namespace ombrik
