#pragma once

#include "platform/data/Described.h"

namespace ombrik {

// Free room along the edges. In JSON one number for all of them, or {"left": 20, "top": 40}.
struct Padding {
    DESCRIBED_RECORD(Padding)
    using MemberType = class PaddingType;

    float Left = 0, Right = 0, Top = 0, Bottom = 0;
    bool operator==(const Padding&) const = default;
};

}  // namespace ombrik
