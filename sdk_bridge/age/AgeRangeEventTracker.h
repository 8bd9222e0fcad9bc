#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/core/Object.h"
#include "platform/data/Json.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// Reports what came of the age gate. It works before the publisher SDK has started: what is reported by then waits.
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
