#pragma once

#include "common/names/ItemId.h"

namespace ombrik {

// A reward that each level or chapter gives. Indexes of levels and chapters begin with 0.
class AReward {
public:
    virtual ~AReward() = default;
    virtual ItemNames Item() const = 0;
    virtual int GetRewardAmount(int index) const = 0;
};
class ALevelReward : public AReward {};
class AChapterReward : public AReward {};

// Maps an index past the end of a table to an entry: those from `cycle` on are repeated.
constexpr int GetFinalValueFromCycle(int value, int length, int cycle) {
    const int start = cycle < length ? cycle : 0;
    return length == start ? value : start + value % (length - start);
}

}  // namespace ombrik
