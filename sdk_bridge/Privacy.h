#pragma once

#include <string>

namespace ombrik {

// What the SDK may say of the device. Without a publisher there is no advertising id, and tracking is limited.
class GrindlePrivacy {
public:
    bool HasLimitAdTrackingEnabled() const { return true; }
    // Zeros in the form of an id when it is forced, or else nothing.
    std::string GetAdvertisingId(bool forceZeros) const;
    std::string GetVendorId() const;  // the analytics user's
};

class GrindleCore {
public:
    static GrindlePrivacy GetPrivacy() { return {}; }
};

class DeviceUtils {
public:
    static std::string Manufacturer();  // as the firmware says; empty when it does not
    static std::string Model();
    static std::string GetLocale();  // "en_US"
};

}  // namespace ombrik
