#pragma once

#include <vector>

#include "items/balancing/Components.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"
#include "platform/data/OrderedMap.h"
#include "platform/data/Random.h"

namespace ombrik {

// How many enemies come in each fight of a run, of which categories and how fast. All curves depend on the fight's index.
class ScriptableDifficultyProfile : public Asset {
    DESCRIBED_CLASS(ScriptableDifficultyProfile, Asset)

public:
    struct WeightedTypeGroup {
        DESCRIBED_RECORD(WeightedTypeGroup)
        OrderedMap<TroopCategory, float> Weights;
        float ElitePercent01 = 0;  // the probability that an enemy is an elite
    };

    // The group for a fight. The last one is used for all later fights.
    const WeightedTypeGroup& GroupOf(int fightIndex) const;
    // The categories of that many enemies, in the order in which they come.
    std::vector<TroopCategory> DrawCategories(int fightIndex, int count, Random& random) const;

    // The most enemies in one fight. It keeps wrong content or remote values from filling the memory.
    static constexpr int MostEnemies = 1000;

    Curve troopNumberCurve;
    Curve baseDelayCurve;        // seconds before the first enemy
    Curve delayPerTroopCurve;    // seconds between two enemies
    Curve structureHealthCurve;  // for keeps, see FightDetail::StructureHealth
    Curve miniBossHealthCurve;   // the same for the mini-boss that may take the place of one
    std::vector<WeightedTypeGroup> weightTypeWrappers;
};

}  // namespace ombrik
