/*
 * Keeps the states that each of two devices has reported, and raises an Error when something an
 * account should have is gone. Read() takes the reports one by one and extends or shortens each
 * side's list of possible states, while purchases are kept for both sides together. ExpectAllOn()
 * compares the latest states during play. BeginToSettle() copies the states that may win before
 * the devices exchange theirs, and Settle() then looks for one of them in what the devices report.
 */
#include "tools/shoppers/AccountBook.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <sstream>

#include "platform/core/Error.h"

namespace ombrik {

void AccountBook::Read(int device, const std::string& word, const std::string& rest) {
    Side& side = _sides.at(device);
    // New clocks apply to the states already noted too, so that old and new ones have forgotten
    // the same things when they are compared.
    if (word == "time") {
        _clocks = Holdings::ReadClocks(rest);
        for (Side& each : _sides)
            for (State& state : each.Possible) state.Owned.Forget(_clocks);
        for (auto& [transaction, goods] : _charged) goods.Forget(_clocks);
        for (State& state : _candidates) state.Owned.Forget(_clocks);
    } else if (word == "begins") {
        side.Doing = rest;
    } else if (word == "loaded" || word == "owns") {
        // "loaded" A, "owns" B and "owns" C leave A, B and C possible; "saved" then leaves only C.
        // So "saved" needs a state before it.
        if (word == "loaded") side.Possible.clear();
        side.Possible.push_back(ReadState(rest, side));
    } else if (word == "saved") {
        side.Possible = {side.Possible.back()};
    } else if (word == "pays") {
        _ordered = Holdings(rest);
    } else if (word == "charged") {
        // The goods are those of the last "pays", from whichever device. The key has the same
        // prefix as the words in State::Bought, or WithAllPurchases() would add goods that were
        // already paid out.
        _charged[Holdings::Purchase + rest] = _ordered;
    } else if (word != "refused") {
        throw Error("Nobody understands \"" + word + "\".");
    }
}

AccountBook::State AccountBook::ReadState(const std::string& text, const Side& side) const {
    State state{.Doing = side.Doing};
    std::string things;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        // With a prefix P, the word "P7=1" is noted as the transaction "P7".
        if (word.starts_with(Holdings::Purchase))
            state.Bought.insert(word.substr(0, word.find('=')));
        else
            things += word + ' ';
    }
    state.Owned = Holdings(things);
    state.Owned.Forget(_clocks);
    return state;
}

void AccountBook::ExpectAllOn(int device) const {
    const State &expected = _sides[1 - device].Possible.back(), &found = _sides[device].Possible.back();
    const auto differences = WithAllPurchases(expected).DifferencesTo(WithAllPurchases(found));
    if (!differences.empty())
        throw Error(fmt::format("the {} lacks what the {} had after {}: {}", Names[device], Names[1 - device],
                                expected.Doing, fmt::join(differences, ", ")));
}

void AccountBook::BeginToSettle(std::optional<int> lastPlayer) {
    _candidates.clear();
    for (int device = 0; device < std::ssize(_sides); ++device) {
        // Without a last player every device passes; with 1, the phone's states are left out.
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
    // One of them may have been paid already what the other one still expects.
    if (const auto differences = phone.Owned.DifferencesTo(tablet.Owned);
        !differences.empty() && !tablet.Owned.DifferencesTo(phone.Owned).empty())
        throw Error(
            fmt::format("the devices differ, from phone to tablet: {}", fmt::join(differences, ", ")));
    std::vector<std::string> closest;
    const State* state = nullptr;
    for (const State& candidate : _candidates) {
        const Holdings expected = WithAllPurchases(candidate);
        for (const State* found : {&phone, &tablet}) {
            const auto differences = expected.DifferencesTo(found->Owned);
            // The candidate with the fewest differences is named in the error. One that matches
            // either device completely is enough.
            if (state && differences.size() > closest.size()) continue;
            closest = differences;
            state = &candidate;
        }
    }
    if (!closest.empty()) throw Error(fmt::format("after {}: {}", state->Doing, fmt::join(closest, ", ")));
    _charged.clear();
    for (Side& side : _sides) side.Possible = {side.Possible.back()};
}

}  // namespace ombrik
