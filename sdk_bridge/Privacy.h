#pragma once

#include <string>

namespace ombrik {

// What the SDK may tell others about the device. Without a publisher there is no advertising id, and tracking is limited.
class GrindlePrivacy {
public:
    bool HasLimitAdTrackingEnabled() const { return true; }
    // With `forceZeros` an id of zeros, otherwise an empty text.
    std::string GetAdvertisingId(bool forceZeros) const;
    std::string GetVendorId() const;  // the user id of analytics
};

class GrindleCore {
public:
    static GrindlePrivacy GetPrivacy() { return {}; }
};

class DeviceUtils {
public:
    static std::string Manufacturer();  // as the firmware reports it; empty if it doesn't
    static std::string Model();
    static std::string GetLocale();  // "en_US"
};

}  // namespace ombrik
