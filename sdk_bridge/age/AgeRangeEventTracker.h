#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/Object.h"
#include "platform/data/Json.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// Reports the result of the age gate. Reports made before the publisher SDK has started are sent later.
class AgeRangeEventTracker : public Object {
    DESCRIBED_CLASS(AgeRangeEventTracker, Object)

public:
    AgeRangeEventTracker();

    void TrackAgeRangeEvaluated(const std::string& status, const std::string& errorReason,
                                std::optional<bool> isMinimumUnder18 = {});
    void TrackFeatureDeactivated(const std::string& feature, const std::string& reason,
                                 const std::vector<std::string>& elements);

private:
    void OnSdkInitialized(GrindleInitCallbackResult result);

    bool _isInitialized = false;
    std::vector<Json> _evaluated, _deactivated;
};

}  // namespace ombrik
