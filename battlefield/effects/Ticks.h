#pragma once

#include "platform/core/Clock.h"

namespace ombrik {

// For what hurts again and again. Call it in each frame: it is true when the next blow is due.
inline bool IsTickDue(float& timer, float timeBetweenTicks) {
    timer += static_cast<float>(Clock::DeltaTime());
    constexpr float rounding = 0.001f;  // otherwise the last tick may come after its end
    if (timer < timeBetweenTicks - rounding) return false;
    timer -= timeBetweenTicks;
    return true;
}

}  // namespace ombrik
