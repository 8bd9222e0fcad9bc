#pragma once

#include <map>
#include <string>

#include "common/names/ItemNames.h"

namespace ombrik {

// What a player has, and must never lose. It doesn't matter whether the pay of a run is still on its way.
struct Possessions {
    static Possessions Now();
    std::string Text() const;  // for a Ledger
    bool operator==(const Possessions&) const = default;

    int Level = 0;
    int Gears = 0, Skills = 0;
    std::map<ItemNames, double> Amounts;
};

}  // namespace ombrik
