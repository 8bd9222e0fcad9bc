#pragma once

#include <string>

namespace ombrik {

// What each unit and each spell does in the same short scene.
std::string TellUnits();
std::string TellSpells();
// What perks, abilities and skills change in it.
std::string TellPowers();

}  // namespace ombrik
