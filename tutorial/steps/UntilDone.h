#pragma once

#include <functional>
#include <memory>

#include "platform/scene/Routine.h"

namespace ombrik::FTUE {

// Starts something that calls back when it has ended, such as a scroll, and waits for that.
inline Routine UntilDone(std::function<void(std::function<void()>)> start) {
    const auto isDone = std::make_shared<bool>();
    start([isDone] { *isDone = true; });
    co_await wait::Until([isDone] { return *isDone; });
}

}  // namespace ombrik::FTUE
