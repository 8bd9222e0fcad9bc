#pragma once

#include "common/names/ItemNames.h"

namespace ombrik {

// Something that each level or chapter gives. The index is that of the level or chapter, from 0.
class AReward {
public:
    virtual ~AReward() = default;
    virtual ItemNames Item() const = 0;
    virtual int GetRewardAmount(int index) const = 0;
};
class ALevelReward : public AReward {};
class AChapterReward : public AReward {};

// The place in a table of `length` entries for an index past its end: the entries from `cycle` on go round.
constexpr int GetFinalValueFromCycle(int value, int length, int cycle) {
    const int start = cycle < length ? cycle : 0;
    return length == start ? value : start + value % (length - start);
}

}  // namespace ombrik
