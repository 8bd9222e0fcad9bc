#pragma once

#include <optional>
#include <string>

#include "liveops/instances/FeatureHandle.h"

namespace ombrik {

struct FeatureInstanceUtility {
    // The time until the feature begins or ends, as a text for players. No value if it neither runs nor is
    // announced; an empty text when its start is overdue.
    static std::optional<std::string> TryGetTimerString(const IFeatureHandle& handle);
};

}  // namespace ombrik
