/*
 * Checks whether a game that was killed has lost something, or gave something twice. Holdings
 * parses the texts of what is owned and compares them. Ledger reads a game's lines in order and
 * keeps a list of states that may be on the disk: "owns" adds one, and "saved" cuts the list to
 * the last. When the next game reports "loaded", its state must match one of them, and it then
 * becomes the only one. Reported times remove expired entries, so these aren't missed later.
 */
#include "trials/Ledger.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <sstream>

#include "platform/core/Error.h"

namespace ombrik {

// From "taken:freebie[game:0-1801036800]=1" come the name "taken:freebie", the clock "game", the
// span from 0 to 1801036800 and the amount 1.
Holdings::Holdings(const std::string& text) {
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        const auto equals = word.rfind('=');
        if (equals == word.npos) throw Error("Nobody can own \"" + word + "\".");
        Entry entry;
        std::string name = word.substr(0, equals);
        if (const auto span = name.find('['); span != name.npos) {
            // Searched from the bracket on, as the name itself may contain a colon, like "taken:".
            // Without a clock the span starts right after the bracket.
            const auto clock = name.find(':', span), from = clock == name.npos ? span : clock;
            if (clock != name.npos) entry.Clock = name.substr(span + 1, clock - span - 1);
            const auto until = name.find('-', from);
            entry.From = std::stod(name.substr(from + 1));
            entry.Until = std::stod(name.substr(until + 1));
            name.resize(span);
        }
        // Adds what an earlier word of the same name gave. The time span is that of the last word.
        entry.Amount = std::stod(word.substr(equals + 1)) + AmountOf(name);
        _entries[name] = entry;
    }
}

Holdings::Clocks Holdings::ReadClocks(const std::string& text) {
    Clocks clocks;
    std::istringstream words(text);
    for (std::string clock, time; std::getline(words >> std::ws, clock, '=') && words >> time;)
        clocks.emplace(clock, std::stod(time));
    return clocks;
}

double Holdings::AmountOf(const std::string& name) const {
    const auto found = _entries.find(name);
    const double amount = found == _entries.end() ? 0 : found->second.Amount;
    // Two payments for a thing with '!' still count as one.
    return name.ends_with('!') ? std::min(amount, 1.0) : amount;
}

// For a name that both have, the amounts are added, but the span and the clock are those of
// `more`.
void Holdings::Add(const Holdings& more) {
    for (const auto& [name, entry] : more._entries) {
        const double before = AmountOf(name);
        _entries[name] = entry;
        _entries[name].Amount += before;
    }
}

// With a span of 0-100 an entry stays at 99 and goes at 100. If a clock has two times, one outside
// is enough: it isn't known which of them counts, so nothing is demanded that may have expired.
// Entries without an end stay.
void Holdings::Forget(const Clocks& clocks) {
    std::erase_if(_entries, [&](const auto& each) {
        const Entry& entry = each.second;
        return entry.Until > 0 && std::ranges::any_of(clocks, [&](const auto& clock) {
                   return (entry.Clock.empty() || entry.Clock == clock.first) &&
                          (clock.second < entry.From || clock.second >= entry.Until);
               });
    });
}

std::vector<std::string> Holdings::TakenButNotIn(const Holdings& later) const {
    std::vector<std::string> names;
    for (const auto& [name, entry] : _entries)
        if (name.starts_with(Taken) && later.AmountOf(name) < entry.Amount) names.push_back(name);
    return names;
}

std::vector<std::string> Holdings::DifferencesTo(const Holdings& found) const {
    std::set<std::string> names;
    for (const auto& [name, entry] : _entries) names.insert(name);
    for (const auto& [name, entry] : found._entries) {
        if (entry.Until == 0) names.insert(name);  // those with a time span may have begun meanwhile
    }
    std::vector<std::string> differences, arrived;
    double expected = 0;
    for (const std::string& name : names) {
        const double before = AmountOf(name), now = found.AmountOf(name);
        // Tolerates rounding, and more of a thing with '!'.
        if (std::abs(now - before) < 1e-4 || (name.ends_with('!') && now > before)) continue;
        const std::string change = fmt::format("{} {} became {}", name, before, now);
        // Each surprise that is gone must be matched by a gain of things with '@'. If surprises
        // fall from 3 to 1 and two things arrive, `expected` returns to 0 and nothing is reported.
        // If one arrives, it is listed, and 1 thing never came. If three arrive, they are all
        // listed, as one too many came.
        if (name == Surprises && now < before) {
            expected += before - now;
        } else if (name.find('@') != name.npos && now > before) {
            arrived.push_back(change);
            expected -= now - before;
        } else {
            differences.push_back(change);
        }
    }
    if (expected != 0) differences.insert(differences.end(), arrived.begin(), arrived.end());
    if (expected > 0) differences.push_back(fmt::format("{} things never came", expected));
    return differences;
}

void Ledger::Read(const std::string& word, const std::string& rest) {
    if (word == "time") {
        _clocks = Holdings::ReadClocks(rest);
        for (State& state : _possible) state.Owned.Forget(_clocks);
    } else if (word == "loaded") {
        const Holdings found(rest);
        Check(found);
        _possible = {{found, "the start"}};
    } else if (word == "begins") {
        _purchase = rest;
    } else if (word == "owns") {
        Holdings now(rest);
        if (!_possible.empty()) {
            // What was taken and hasn't expired must still be taken, or the game let the player
            // take it again too early. The last "time" line must be current for this.
            const auto again = _possible.back().Owned.TakenButNotIn(now);
            if (!again.empty())
                throw Error(fmt::format("{}: {} too early", _purchase, fmt::join(again, ", ")));
        }
        now.Forget(_clocks);
        _possible.push_back({std::move(now), _purchase});
    } else if (word == "saved") {
        // Needs a state to keep, so "loaded" or "owns" must have come before.
        _possible = {_possible.back()};
    } else if (word == "pays") {
        _goods = Holdings(rest);
    } else if (word == "charged") {
        // The goods go to every possible state, because the store owes them whichever one is on
        // the disk. Without a "pays" before it, value() throws.
        for (State& state : _possible) state.Owned.Add(_goods.value());
        _goods.reset();
    } else if (word == "refused") {
        _goods.reset();
    } else {
        throw Error("Nobody understands \"" + word + "\".");
    }
}

// If the game died between "pays" and the store's answer, nobody knows whether he was charged. So
// each state is kept both without and with the goods: two states become four. The loop runs over a
// copy, because the list grows meanwhile.
void Ledger::EndLife() {
    if (!_goods) return;
    for (State state : std::vector(_possible)) {
        state.Owned.Add(*_goods);
        _possible.push_back(state);
    }
    _goods.reset();
}

// Reports the differences to the possible state that is most similar.
void Ledger::Check(const Holdings& found) const {
    std::string closest;
    std::size_t fewest = std::string::npos;
    for (std::size_t i = 0; i < _possible.size(); ++i) {
        const auto differences = _possible[i].Owned.DifferencesTo(found);
        if (differences.empty()) return;
        if (differences.size() > fewest) continue;  // with equal numbers, the last state is used
        fewest = differences.size();
        // State i was found, so what came after it is missing: the purchase to name is the one
        // that led to state i + 1 or, after the last state, the one begun last.
        const auto& during = i + 1 < _possible.size() ? _possible[i + 1].Purchase : _purchase;
        closest = fmt::format("{}: {}", during, fmt::join(differences, ", "));
    }
    // In a player's first life there is nothing to compare with, so whatever he starts with is
    // accepted.
    if (!_possible.empty()) throw Error(closest);
}

}  // namespace ombrik
