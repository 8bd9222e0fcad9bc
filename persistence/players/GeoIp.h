#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/Json.h"

namespace ombrik {

// Who tells the country of an internet address, in assets/persistence/GeoIp.json.
class GeoIpSettings : public Asset {
    DESCRIBED_CLASS(GeoIpSettings, Asset)

public:
    std::string Service;  // its address; empty: the answer below stands in for it
    Json Answer;
};

// In which country the player is, by the connection, or else by the settings of the device; "NONE" when neither knows.
Task<std::string> DetectCountryByIPAsync();

}  // namespace ombrik
