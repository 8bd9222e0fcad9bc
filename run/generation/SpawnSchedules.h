#pragma once

#include <vector>

#include "common/names/ItemNames.h"

namespace ombrik {

// Which levels of the campaign have something special: so many of every fifty, seldom two in a row, in an order that each
// player keeps by a seed.
struct SpecialLevels {
    int First = 0;  // no level before it
    int PerFifty = 0;
    std::vector<int> Forced;  // these in any case, and then not their neighbours

    // For the fifty levels from the first one on; later ones begin anew.
    std::vector<bool> Pattern(int seed) const;
};

// Runs in which a mini-boss takes the place of a structure.
class MiniBossSpawningController {
public:
    static inline bool ForceMiniboss = false;  // for developers
    static bool IsCurrentLevelAMiniBossLevel();
    static int GetMiniBossSeed();
};

// Runs whose board holds a gear that pays gems.
class GemGearSpawningController {
public:
    static bool IsCurrentLevelAGemGearLevel();
    static int GetGemGearSeed();
    static ItemNames GetRandomGear();  // the same one for a level; UNDEFINED when there are none
};

}  // namespace ombrik
