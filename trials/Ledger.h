#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace ombrik {

// What a player owns, as a text: "Diamonds=80 GearViking:2/1@0=1 taken:freebie[game:0-1801036800]=1". Amounts
// of the same name are added. An entry with a time span only counts within it (in seconds since 1970, by the
// named clock, or by any if none is named): after it a new day or season begins. Names with '@' are single
// things. Of those with '!' nobody can have more than one, however often he pays, and he may get them in several ways: only
// their loss counts. What was "taken" can't be taken again before the end of its span.
class Holdings {
public:
    // The number of things that were paid for, but are drawn at random when they are delivered.
    static constexpr const char* Surprises = "surprises";

    static constexpr const char* Taken = "taken:";
    static constexpr const char* Purchase = "purchase:";  // before the name of a transaction for real money

    // The times of a player's clocks, by name. A clock has two entries if it isn't known which of them is used.
    using Clocks = std::multimap<std::string, double>;
    static Clocks ReadClocks(const std::string& text);

    Holdings() = default;
    explicit Holdings(const std::string& text);

    void Add(const Holdings& more);
    void Forget(const Clocks& clocks);  // removes entries outside of their time span
    // What a game has lost, or got for nothing, if it had this before and has `found` now.
    std::vector<std::string> DifferencesTo(const Holdings& found) const;
    // What is taken here but could be taken again in `later`.
    std::vector<std::string> TakenButNotIn(const Holdings& later) const;

private:
    struct Entry {
        double Amount = 0;
        double From = 0, Until = 0;  // 0: without end
        std::string Clock;           // empty: any clock
    };
    double AmountOf(const std::string& name) const;
    std::map<std::string, Entry> _entries;
};

// What may be on the disk of a player whose game is killed: all that he has owned between two changes since it was saved for
// certain. Each line of a game is a word and what belongs to it:
//     time game=1801036800 ...   what his clocks say
//     loaded Diamonds=80 ...     what the game found
//     begins buying coins
//     owns Diamonds=70 ...       after it
//     saved                      the disk has what was owned last
//     pays Diamonds=80           for these goods in the store; maybe the game dies before the store knows
//     charged                    now the store knows, and owes them whatever happens
//     refused                    the store took nothing
class Ledger {
public:
    // Reads a line. Raises an Error that names the purchase if the game found a state that isn't possible.
    void Read(const std::string& word, const std::string& rest);
    void EndLife();

private:
    struct State {
        Holdings Owned;
        std::string Purchase;  // the purchase that led to this state
    };
    void Check(const Holdings& found) const;

    Holdings::Clocks _clocks;
    std::vector<State> _possible;
    std::string _purchase;
    std::optional<Holdings> _goods;  // ordered, but not yet charged or refused
};

}  // namespace ombrik
