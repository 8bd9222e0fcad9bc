#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class SceneObject;
class ScriptableTroop;

// A unit that is only looked at: it moves, but can do nothing, and no side knows it.
Ref<SceneObject> MakePuppet(const ScriptableTroop& troop);

}  // namespace ombrik
