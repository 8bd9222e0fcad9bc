#pragma once

#include <string>

#include "common/names/ItemId.h"

namespace ombrik {

class SceneObject;

// All texts of something that stands in the world, such as a gear, in one line.
std::string TextsInWorld(const SceneObject& object);
// How drawings of boards call a gear.
std::string WordFor(ItemNames gear);

}  // namespace ombrik
