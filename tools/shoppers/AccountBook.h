#pragma once

#include <array>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "trials/Ledger.h"

namespace ombrik {

// What an account may have after two devices have played with it. Reads the reports of both, in the words of a Ledger. "owns"
// names the purchases for real money that the records have, and "charged" the transaction. A game that has loaded other
// records meanwhile says "loaded" again.
class AccountBook {
public:
    static constexpr const char* Names[] = {"phone", "tablet"};

    void Read(int device, const std::string& word, const std::string& rest);

    // Each of these raises an Error that says what is lost.
    // Whoever takes up this device finds what the other one had last.
    void ExpectAllOn(int device) const;
    // Call the first before the devices exchange what they have, and the second afterwards: both must have what one of them
    // had, and all purchases for real money, once. If only one has played last, it must be what that one had.
    void BeginToSettle(std::optional<int> lastPlayer);
    void Settle();

private:
    struct State {
        Holdings Owned;
        std::set<std::string> Bought;  // transactions
        std::string Doing;
    };
    struct Side {
        std::vector<State> Possible;  // the last one that the disk certainly has, and all later ones
        std::string Doing;
    };
    State ReadState(const std::string& text, const Side& side) const;
    // What he has after this state, once he has got all purchases that it lacks.
    Holdings WithAllPurchases(const State& state) const;

    std::array<Side, 2> _sides;
    std::vector<State> _candidates;
    Holdings::Clocks _clocks;
    Holdings _ordered;
    std::map<std::string, Holdings> _charged;  // goods by transaction, since both were alike
};

}  // namespace ombrik
