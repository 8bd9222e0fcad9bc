#pragma once

namespace ombrik {

class Gear;
class GearSerializer;
class GearView;

// "120 +15": power and stats of the gear at `to`, each with its difference from `from`.
void ShowGearChange(GearView& card, const Gear& gear, const GearSerializer& from, const GearSerializer& to);

}  // namespace ombrik
