/*
 * Stores ids as one preference text, separated by blanks, so an id can't contain a blank. Each
 * call reads the text anew, and changes write it back whole without flushing.
 */
#include "liveops/payments/NotedIds.h"

#include <fmt/ranges.h>

#include <algorithm>

#include "platform/data/Split.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

bool NotedIds::Contains(const std::string& id) const {
    const auto ids = All();
    return std::ranges::find(ids, id) != ids.end();
}

void NotedIds::Add(const std::string& id) {
    auto ids = All();
    ids.push_back(id);
    // The oldest id is at the front. With a limit of 3, adding d to "a b c" leaves "b c d".
    if (_limit > 0 && ids.size() > _limit) ids.erase(ids.begin());
    Write(ids);
}

void NotedIds::Remove(const std::string& id) {
    auto ids = All();
    // Removes all copies of the id, as `Add` doesn't check for duplicates.
    if (std::erase(ids, id) > 0) Write(ids);
}

std::vector<std::string> NotedIds::All() const {
    const std::string text = Preferences::GetText(_key);
    return text.empty() ? std::vector<std::string>() : Split(text, ' ');
}

void NotedIds::Write(const std::vector<std::string>& ids) const {
    Preferences::SetText(_key, fmt::format("{}", fmt::join(ids, " ")));
}

}  // namespace ombrik::Tesker
