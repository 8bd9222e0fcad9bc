#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class SceneObject;

// Shows a tooltip; the next tap anywhere takes it away. What was tapped hears of it too, unless the tooltip is about that.
void ShowUntilTap(const Ref<SceneObject>& toolTip);

}  // namespace ombrik
