#pragma once

#include <string>

#include "platform/content/Asset.h"
#include "platform/core/Task.h"
#include "platform/data/Json.h"
#include "sdk_bridge/age/AgeRange.h"

namespace ombrik {

// The services that the age gate uses, in assets/sdk/AgeGate.json.
class AgeGateSettings : public Asset {
    DESCRIBED_CLASS(AgeGateSettings, Asset)

public:
    std::string ConsentService;  // its address; if empty, the answer below is used
    Json ConsentAnswer;
    Json AgeSignalsAnswer;  // used for the platform's age signals, which this machine doesn't have
};

// Asks the publisher's consent service for the player's country.
class GdprApiClient {
public:
    static Task<CountryCodeResult> RequestCountryCode(std::string locale, std::string version);
};

}  // namespace ombrik
