/*
 * Answers questions about the user and device from the firmware, the system's settings and the
 * analytics user id.
 */
#include "sdk_bridge/Privacy.h"

#include <fstream>

#include "platform/system/Device.h"
#include "sdk_bridge/Analytics.h"

namespace ombrik {

namespace {

std::string ReadFirmware(const char* name) {
    // Linux offers these values as small files. If one can't be opened, getline leaves the text
    // empty.
    std::ifstream file(std::string("/sys/class/dmi/id/") + name);
    std::string text;
    std::getline(file, text);
    return text;
}

}  // namespace

std::string GrindlePrivacy::GetAdvertisingId(bool forceZeros) const {
    return forceZeros ? "00000000-0000-0000-0000-000000000000" : "";
}

std::string GrindlePrivacy::GetVendorId() const { return AnalyticsUserIdHelper::GetUserId(); }

std::string DeviceUtils::Manufacturer() { return ReadFirmware("sys_vendor"); }
std::string DeviceUtils::Model() { return ReadFirmware("product_name"); }

std::string DeviceUtils::GetLocale() {
    const std::string region = Device::Region();
    // Language "de" and region "AT" give "de_AT"; without a region it is "de".
    return region.empty() ? Device::Language() : Device::Language() + "_" + region;
}

}  // namespace ombrik
