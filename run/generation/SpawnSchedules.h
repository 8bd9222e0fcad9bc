#pragma once

#include <vector>

#include "common/names/ItemId.h"

namespace ombrik {

// Chooses the levels of the campaign that have something special: a number out of every fifty, rarely two in
// a row. The choice depends on a seed that each player keeps.
struct SpecialLevels {
    int First = 0;  // the first level that can be chosen
    int PerFifty = 0;
    std::vector<int> Forced;  // always chosen; their neighbours then aren't

    // For fifty levels, beginning with the first one. Later levels repeat the pattern.
    std::vector<bool> Pattern(int seed) const;
};

// Chooses the runs in which a mini-boss replaces a structure.
class MiniBossSpawningController {
public:
    static inline bool ForceMiniboss = false;  // for developers
    static bool IsCurrentLevelAMiniBossLevel();
    static int GetMiniBossSeed();
};

// Chooses the runs whose board has a gear that pays gems.
class GemGearSpawningController {
public:
    static bool IsCurrentLevelAGemGearLevel();
    static int GetGemGearSeed();
    static ItemNames GetRandomGear();  // always the same for one level; UNDEFINED if there are none
};

}  // namespace ombrik
