#pragma once

#include <vector>

#include "items/balancing/Components.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/data/OrderedMap.h"
#include "platform/data/Random.h"

namespace ombrik {

// How many enemies come in each fight of a run, of which kinds and how quickly. All curves follow the fight's index.
class ScriptableDifficultyProfile : public Asset {
    DESCRIBED_CLASS(ScriptableDifficultyProfile, Asset)

public:
    struct WeightedTypeGroup {
        DESCRIBED_RECORD(WeightedTypeGroup)
        OrderedMap<TroopCategory, float> Weights;
        float ElitePercent01 = 0;  // how likely an enemy is an elite
    };

    // The group of a fight; the last one holds for all later fights.
    const WeightedTypeGroup& GroupOf(int fightIndex) const;
    // The kinds of so many enemies, in the order in which they come.
    std::vector<TroopCategory> DrawCategories(int fightIndex, int count, Random& random) const;

    // In one fight. Content and remote values that ask for more would only take all memory.
    static constexpr int MostEnemies = 1000;

    Curve troopNumberCurve;
    Curve baseDelayCurve;      // before the first enemy, in seconds
    Curve delayPerTroopCurve;  // between two enemies
    std::vector<WeightedTypeGroup> weightTypeWrappers;
    bool KeepsItsPace = false;  // also when the player's board is strong
};

}  // namespace ombrik
