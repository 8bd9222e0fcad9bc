#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/Task.h"
#include "sdk_bridge/age/AgeRange.h"
#include "sdk_bridge/age/AgeRangeEventTracker.h"

namespace ombrik {

// The platform's age signals.
class IAgeRangeNativeBridge {
public:
    virtual ~IAgeRangeNativeBridge() = default;
    virtual Task<AgeRangeResult> RequestAgeRange(std::vector<int> ageGates) = 0;
};

// Asks the plugin. Here the settings of the age gate give the answer.
class AgeRangeNativeBridgeAndroid : public IAgeRangeNativeBridge {
public:
    Task<AgeRangeResult> RequestAgeRange(std::vector<int> ageGates) override;
};

// Asks for the player's country and age, and reports the result to analytics. It never raises errors: results contain them.
class AgeRangeRequester {
public:
    explicit AgeRangeRequester(
        std::shared_ptr<IAgeRangeNativeBridge> bridge = std::make_shared<AgeRangeNativeBridgeAndroid>())
        : _bridge(std::move(bridge)) {}

    Task<bool> IsCountryBrazil(std::string locale, std::string version = {});
    Task<CountryCodeResult> RequestCountryCode(std::string locale, std::string version = {});
    Task<AgeRangeResult> RequestAgeRange18() { return RequestAgeRange({18}); }
    // The returned range lies between two of the gates, below all or above all.
    Task<AgeRangeResult> RequestAgeRange(std::vector<int> ageGates);

private:
    std::shared_ptr<IAgeRangeNativeBridge> _bridge;
    std::shared_ptr<AgeRangeEventTracker> _events = std::make_shared<AgeRangeEventTracker>();
};

}  // namespace ombrik
