#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace ombrik {

// What somebody owns, as a text: "Diamonds=80 GearViking:2/1@0=1 taken:freebie[game:0-1801036800]=1". The same names add up. What
// has a span counts at these times only (seconds since 1970), by the clock that it names, or by any: the next day or season begins
// anew. Names with an '@' are things. What was taken can be had again when its span is over, and not before.
class Holdings {
public:
    // So many things were paid for, and only when they come players learn which.
    static constexpr const char* Surprises = "surprises";

    static constexpr const char* Taken = "taken:";

    // What the clocks of a player say, by their names. One may say two things, if nobody knows which counts.
    using Clocks = std::multimap<std::string, double>;

    Holdings() = default;
    explicit Holdings(const std::string& text);

    void Add(const Holdings& more);
    void Forget(const Clocks& clocks);  // what doesn't count any more, or not yet
    // What a game has lost or got for nothing that had this and now has that.
    std::vector<std::string> DifferencesTo(const Holdings& found) const;
    // What was taken, and could be had again.
    std::vector<std::string> TakenButNotIn(const Holdings& later) const;

private:
    struct Entry {
        double Amount = 0;
        double From = 0, Until = 0;  // 0: for ever
        std::string Clock;           // empty for any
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
    // Raises an Error that names the purchase when the game found anything else.
    void Read(const std::string& word, const std::string& rest);
    void EndLife();

private:
    struct State {
        Holdings Owned;
        std::string Purchase;  // that led to it
    };
    void Check(const Holdings& found) const;

    Holdings::Clocks _clocks;
    std::vector<State> _possible;
    std::string _purchase;
    std::optional<Holdings> _goods;  // that are being paid
};

}  // namespace ombrik
