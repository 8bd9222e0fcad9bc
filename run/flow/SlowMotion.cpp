#include "run/flow/SlowMotion.h"

#include "platform/core/Clock.h"
#include "platform/motion/Tween.h"

namespace ombrik {

void PlaySlowMotion(const Ref<Object>& owner) {
    constexpr float slowest = 0.25f, seconds = 0.9f;
    if (Clock::TimeScale() == 0) return;  // in a pause nobody knows the speed to which it has to return
    Tween::Value(slowest, 1.0f, seconds,
                 [speed = Clock::TimeScale()](float part) {
                     if (Clock::TimeScale() > 0) Clock::SetTimeScale(speed * part);  // not while it is paused
                 })
        .SetEase(Ease::InCubic)
        .SetRealTime()
        .BindTo(owner);
}

}  // namespace ombrik
