/*
 * Draws the enemy categories of a fight: its index selects a group of weights, which go into a
 * weighted draw with the caller's random generator.
 */
#include "run/generation/ScriptableDifficultyProfile.h"

#include <algorithm>

#include "common/utility/MiscUtility.h"
#include "common/utility/UsefulExtensions.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableDifficultyProfile::WeightedTypeGroup, Weights, ElitePercent01)
DESCRIBE(ScriptableDifficultyProfile, troopNumberCurve, baseDelayCurve, delayPerTroopCurve,
         structureHealthCurve, miniBossHealthCurve, weightTypeWrappers)

const ScriptableDifficultyProfile::WeightedTypeGroup& ScriptableDifficultyProfile::GroupOf(
    int fightIndex) const {
    return UsefulExtensions::GetClamped(weightTypeWrappers, fightIndex);
}

std::vector<TroopCategory> ScriptableDifficultyProfile::DrawCategories(int fightIndex, int count,
                                                                       Random& random) const {
    std::vector<MiscUtility::Weighted<TroopCategory>> weights;
    for (const auto& [category, weight] : GroupOf(fightIndex).Weights) weights.emplace_back(weight, category);
    // The count is cut before the draw, so that no list longer than MostEnemies is requested: 5000
    // becomes 1000.
    return MiscUtility::GetWeightedProportion(weights, std::min(count, MostEnemies), true, random);
}

}  // namespace ombrik
