/*
 * Derives the enemies' power from the gap between the player's power and the required one, and
 * picks the multiplier table for a fight.
 */
#include "run/rules/ModeDifficultySettings.h"

#include <algorithm>

#include "common/config/Tables.h"
#include "items/gears/GearService.h"

namespace ombrik {

double ModeDifficultySettings::GetTotalPower() const { return GetGearService()->GetTotalPower(); }

double ModeDifficultySettings::GetEnemyPower(int level) const {
    const double missing = GetRequiredPlayerPower(level) - GetTotalPower();
    // With 1000 required, 900 owned and a threshold of 400, weakness is 0.25; a range of 100 to
    // 200 then gives 125.
    const float weakness =
        missing <= 0 ? 0 : std::clamp(static_cast<float>(missing / PowerThreshold()), 0.0f, 1.0f);
    const double minimum = GetMinimumGearPower(level);
    return minimum + (GetMaximumGearPower(level) - minimum) * weakness;
}

double ModeDifficultySettings::GetMultiplier(int level, int chapterLevel, int fightIndex) const {
    const auto specific = TryGetLevelSpecificWavesMultipliers(level);
    return specific ? EntryAt(*specific, fightIndex) : GetFightPowerMultiplier(chapterLevel, fightIndex);
}

}  // namespace ombrik
