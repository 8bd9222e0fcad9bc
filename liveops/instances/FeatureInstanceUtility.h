#pragma once

#include <optional>
#include <string>

#include "liveops/instances/FeatureHandle.h"

namespace ombrik {

struct FeatureInstanceUtility {
    // When the feature begins or ends, as a text for players. None while it is neither there nor announced, and an empty
    // one when its start is overdue.
    static std::optional<std::string> TryGetTimerString(const IFeatureHandle& handle);
};

}  // namespace ombrik
