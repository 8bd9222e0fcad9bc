#include "run/rules/ModeDifficultySettings.h"

#include "items/gears/GearService.h"

namespace ombrik {

double ModeDifficultySettings::GetTotalPower() const { return GetGearService()->GetTotalPower(); }

}  // namespace ombrik
