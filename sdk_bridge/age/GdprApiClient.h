#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/Json.h"
#include "sdk_bridge/age/AgeRange.h"

namespace ombrik {

// Whom the age gate asks, in assets/sdk/AgeGate.json.
class AgeGateSettings : public Asset {
    DESCRIBED_CLASS(AgeGateSettings, Asset)

public:
    std::string ConsentService;  // its address; empty: the answer below stands in for it
    Json ConsentAnswer;
    Json AgeSignalsAnswer;  // of the platform's age signals, which this machine doesn't have
};

// Asks the publisher's consent service in which country the player is.
class GdprApiClient {
public:
    static Task<CountryCodeResult> RequestCountryCode(std::string locale, std::string version);
};

}  // namespace ombrik
