#pragma once

#include <array>
#include <string>

#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// The attribution service's tokens for levels, in assets/sdk/Milestones.json. Only the first of a pair is sent.
class AttributionMilestones : public Asset {
    DESCRIBED_CLASS(AttributionMilestones, Asset)

public:
    OrderedMap<int, std::array<std::string, 2>> Tokens;
};

// Tells the attribution service and the publisher when a player reaches certain levels.
class AttributionLevelCompletionEvents {
public:
    static void TrackIfMilestone(int completedLevel);  // counted from 1
};

}  // namespace ombrik
