#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/Described.h"

namespace ombrik {

// What it says of an address.
struct GeoIpResponse {
    DESCRIBED_RECORD(GeoIpResponse)
    std::string status;
    std::string message;
    std::string countryCode;
};

// The web service that tells the country of an internet address: assets/persistence/GeoIp.json.
class GeoIpSettings : public Asset {
    DESCRIBED_CLASS(GeoIpSettings, Asset)

public:
    std::string Service;   // its address
    GeoIpResponse Answer;  // in its place if there is none; without either the device's settings count
};

// The player's country by the internet connection, or else by the settings of the device; "NONE" if both are unknown.
Task<std::string> DetectCountryByIPAsync();

}  // namespace ombrik
