#pragma once

#include "items/gears/Gear.h"

namespace ombrik {

// What players are told about a gear, with one notice more or less.
inline GearNotifTag With(GearNotifTag notices, GearNotifTag notice) {
    return static_cast<GearNotifTag>(static_cast<int>(notices) | static_cast<int>(notice));
}
inline GearNotifTag Without(GearNotifTag notices, GearNotifTag notice) {
    return static_cast<GearNotifTag>(static_cast<int>(notices) & ~static_cast<int>(notice));
}

}  // namespace ombrik
