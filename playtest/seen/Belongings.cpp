#include "playtest/seen/Belongings.h"

#include <fmt/format.h>

#include <sstream>

#include "trials/Possessions.h"

namespace ombrik {

Belongings ReadBelongings() {
    Belongings all;
    std::istringstream words(PossessionsNow());
    for (std::string word; words >> word;)
        all[word.substr(0, word.find_first_of("=[|"))] += std::stod(word.substr(word.rfind('=') + 1));
    return all;
}

std::vector<std::string> Differences(const Belongings& before, Belongings now) {
    for (const auto& [name, amount] : before) now[name] -= amount;
    std::vector<std::string> texts;
    for (const auto& [name, amount] : now)
        if (amount != 0) texts.push_back(fmt::format("{} {:+g}", name, amount));
    return texts;
}

}  // namespace ombrik
