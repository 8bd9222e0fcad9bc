#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class SceneObject;

// Shows a tooltip; the next tap anywhere takes it away.
void ShowUntilTap(const Ref<SceneObject>& toolTip);

}  // namespace ombrik
