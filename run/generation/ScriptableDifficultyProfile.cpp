#include "run/generation/ScriptableDifficultyProfile.h"

#include "common/utility/MiscUtility.h"
#include "common/utility/UsefulExtensions.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScriptableDifficultyProfile::WeightedTypeWrapper, Weight, Category)
DESCRIBE(ScriptableDifficultyProfile::WeightedTypeGroup, Wrappers, ElitePercent01)
DESCRIBE(ScriptableDifficultyProfile, troopNumberCurve, baseDelayCurve, delayPerTroopCurve,
         weightTypeWrappers)

const ScriptableDifficultyProfile::WeightedTypeGroup& ScriptableDifficultyProfile::GroupOf(
    int fightIndex) const {
    return UsefulExtensions::GetClamped(weightTypeWrappers, fightIndex);
}

std::vector<TroopCategory> ScriptableDifficultyProfile::DrawCategories(int fightIndex, int count,
                                                                       Random& random) const {
    std::vector<MiscUtility::Weighted<TroopCategory>> weights;
    for (const auto& wrapper : GroupOf(fightIndex).Wrappers)
        weights.emplace_back(wrapper.Weight, wrapper.Category);
    return MiscUtility::GetWeightedProportion(weights, count, true, random);
}

}  // namespace ombrik
