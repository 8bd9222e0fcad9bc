#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battlefield/targeting/TargetingConfig.h"

namespace ombrik {

struct Fight {
    std::string Text;
    int Seed = 1;
    // If set, the targeting service chooses targets for all units, and for spells in this mode. Otherwise
    // everybody chooses his own.
    std::optional<SpellTargetingMode> Rules;
    double LongestTime = 90;
    bool LooksForLeftovers = false;
};

// The result of a fight, in memory that all processes share.
struct Result {
    enum { NotFought, Fighting, Fought, Wrong } State = NotFought;
    bool IsWon = false;  // by the allies
    bool IsDrawn = false;
    float Margin = 0;  // the health that the winners have left, as a part of the total; below 0 for enemies
};

// Plays all fights, on all processors. A fight that crashes doesn't affect the others.
std::vector<Result> PlayAll(const std::vector<Fight>& fights);

}  // namespace ombrik
