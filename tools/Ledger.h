#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace ombrik {

// What somebody owns, as a text: "Diamonds=80 GearViking:2/1@0=1 waits:freebie[0-1801036800]=1". The same names add up. What has
// a span counts at these times only (seconds since 1970): the next day or season begins anew. Names with an '@' are things.
class Holdings {
public:
    // So many things were paid for, and only when they come players learn which.
    static constexpr const char* Surprises = "surprises";

    Holdings() = default;
    explicit Holdings(const std::string& text);

    void Add(const Holdings& more);
    void Forget(const std::vector<double>& now);  // what doesn't count any more, or not yet, by one of these clocks
    // What a game has lost or got for nothing that had this and now has that.
    std::vector<std::string> DifferencesTo(const Holdings& found) const;

private:
    struct Entry {
        double Amount = 0;
        double From = 0, Until = 0;  // 0: for ever
    };
    double AmountOf(const std::string& name) const;
    std::map<std::string, Entry> _entries;
};

// What may be on the disk of a player whose game is killed: all that he has owned between two changes since it was saved for
// certain. Each line of a game is a word and what belongs to it:
//     time 1801036800 1801030000 what the player's clocks say: that of his device, and the game's own, which may differ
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

    std::vector<double> _now;
    std::vector<State> _possible;
    std::string _purchase;
    std::optional<Holdings> _goods;  // that are being paid
};

}  // namespace ombrik
