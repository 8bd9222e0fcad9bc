#include "tools/shoppers/AccountBook.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <sstream>
#include <utility>

#include "platform/core/Error.h"

namespace ombrik {

void AccountBook::Read(int device, const std::string& word, const std::string& rest) {
    Side& side = _sides.at(device);
    if (word == "time") {
        _clocks = Holdings::ReadClocks(rest);
        for (Side& each : _sides)
            for (State& state : each.Possible) state.Owned.Forget(_clocks);
        for (auto& [transaction, goods] : _charged) goods.Forget(_clocks);
        for (State& state : _candidates) state.Owned.Forget(_clocks);
    } else if (word == "bought") {
        side.Bought.clear();
        std::istringstream purchases(rest);
        for (std::string each; purchases >> each;) side.Bought.insert(each.substr(0, each.find('=')));
        side.HasLoaded = true;
    } else if (word == "begins") {
        side.Doing = rest;
    } else if (word == "loaded" || word == "owns") {
        if (std::exchange(side.HasLoaded, false)) side.Possible.clear();
        side.Possible.push_back({Holdings(rest), side.Bought, side.Doing});
        side.Possible.back().Owned.Forget(_clocks);
    } else if (word == "saved") {
        side.Possible = {side.Possible.back()};
    } else if (word == "pays") {
        _ordered = Holdings(rest);
    } else if (word == "charged") {
        _charged[rest] = _ordered;
        side.Bought.insert(rest);
    } else if (word != "refused") {
        throw Error("Nobody understands \"" + word + "\".");
    }
}

void AccountBook::ExpectAllOn(int device) const {
    const State &expected = _sides[1 - device].Possible.back(), &found = _sides[device].Possible.back();
    const auto differences = expected.Owned.DifferencesTo(found.Owned);
    if (!differences.empty())
        throw Error(fmt::format("the {} lacks what the {} had after {}: {}", Names[device], Names[1 - device],
                                expected.Doing, fmt::join(differences, ", ")));
}

void AccountBook::BeginToSettle(std::optional<int> lastPlayer) {
    _candidates.clear();
    for (int device = 0; device < std::ssize(_sides); ++device) {
        if (lastPlayer.value_or(device) != device) continue;
        const auto& possible = _sides[device].Possible;
        _candidates.insert(_candidates.end(), possible.begin(), possible.end());
    }
}

Holdings AccountBook::WithAllPurchases(const State& state) const {
    Holdings all = state.Owned;
    for (const auto& [transaction, goods] : _charged)
        if (!state.Bought.contains(transaction)) all.Add(goods);
    return all;
}

void AccountBook::Settle() {
    const State &phone = _sides[0].Possible.back(), &tablet = _sides[1].Possible.back();
    if (const auto differences = phone.Owned.DifferencesTo(tablet.Owned); !differences.empty())
        throw Error(
            fmt::format("the devices differ, from phone to tablet: {}", fmt::join(differences, ", ")));
    std::vector<std::string> closest;
    const State* state = nullptr;
    for (const State& candidate : _candidates) {
        const auto differences = WithAllPurchases(candidate).DifferencesTo(phone.Owned);
        if (state && differences.size() > closest.size()) continue;
        closest = differences;
        state = &candidate;
    }
    if (!closest.empty()) throw Error(fmt::format("after {}: {}", state->Doing, fmt::join(closest, ", ")));
    _charged.clear();
    for (Side& side : _sides) side.Possible = {side.Possible.back()};
}

}  // namespace ombrik
