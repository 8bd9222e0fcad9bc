#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// For headers that hold the id of an item and name none: a new item compiles only those files anew that include
// ItemNames.h, and these are half as many.
enum class ItemNames : int;
inline const Enumeration& EnumerationOf(ItemNames);
inline constexpr ItemNames NoItem{-1};

}  // namespace ombrik
