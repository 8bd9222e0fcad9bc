#pragma once

#include <functional>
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

// Asks the plugin; here the settings of the age gate stand in for it.
class AgeRangeNativeBridgeAndroid : public IAgeRangeNativeBridge {
public:
    Task<AgeRangeResult> RequestAgeRange(std::vector<int> ageGates) override;
};

// Asks where the player is and how old, and reports how that went. Its calls never fail: a result says what went wrong.
class AgeRangeRequester {
public:
    explicit AgeRangeRequester(
        std::shared_ptr<IAgeRangeNativeBridge> bridge = std::make_shared<AgeRangeNativeBridgeAndroid>())
        : _bridge(std::move(bridge)) {}

    Task<bool> IsCountryBrazil(std::string locale, std::string version = {});
    Task<CountryCodeResult> RequestCountryCode(std::string locale, std::string version = {});
    Task<AgeRangeResult> RequestAgeRange18() { return RequestAgeRange({18}); }
    // The range lies between two of the gates, or outside them.
    Task<AgeRangeResult> RequestAgeRange(std::vector<int> ageGates);

private:
    std::shared_ptr<IAgeRangeNativeBridge> _bridge;
    std::shared_ptr<AgeRangeEventTracker> _events = std::make_shared<AgeRangeEventTracker>();
};

}  // namespace ombrik
