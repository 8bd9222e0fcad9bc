#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// The sides of a gear on which it doesn't turn with its neighbours: flags.
DESCRIBED_ENUM(MotionBlockDirection, None = 0, Left = 1, Up = 2, Right = 4, Down = 8, All = 15)

constexpr MotionBlockDirection operator|(MotionBlockDirection a, MotionBlockDirection b) {
    return static_cast<MotionBlockDirection>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr MotionBlockDirection operator&(MotionBlockDirection a, MotionBlockDirection b) {
    return static_cast<MotionBlockDirection>(static_cast<int>(a) & static_cast<int>(b));
}
constexpr MotionBlockDirection operator~(MotionBlockDirection a) {
    return static_cast<MotionBlockDirection>(~static_cast<int>(a) &
                                             static_cast<int>(MotionBlockDirection::All));
}

}  // namespace ombrik
