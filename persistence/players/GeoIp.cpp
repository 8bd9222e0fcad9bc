/*
 * Finds the player's country by asking a configured web service, and falls back to the region of
 * the device whenever that gives no usable answer. Failures are logged and never raised from the
 * reading of an answer.
 */
#include "persistence/players/GeoIp.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"

namespace ombrik {

DESCRIBE(GeoIpResponse, status, message, countryCode)
DESCRIBE(GeoIpSettings, Service, Answer)

namespace {

constexpr const char* GeoIpPath = "/json/?fields=49154";

// The last resort of all paths below.
std::string GetSystemCountry() {
    const std::string region = Device::Region();
    return region.empty() ? "NONE" : region;
}

// Any status but "success" counts as a failure. A successful answer is returned as it is, even
// with an empty code.
std::string CountryOf(const GeoIpResponse& answer) {
    if (answer.status == "success") return answer.countryCode;
    Log::Error("GeoIP Error: " + answer.status + " - " + answer.message);
    return GetSystemCountry();
}

// Takes the raw body; text that can't be read as JSON leads to the device's region too.
std::string CountryOf(const std::string& answer) {
    try {
        return CountryOf(ReadJson<GeoIpResponse>(answer));
    } catch (const Error& error) {
        Log::Error(std::string("GeoIP Parsing Error: ") + error.what());
        return GetSystemCountry();
    }
}

}  // namespace

Task<std::string> DetectCountryByIPAsync() {
    const auto settings = Assets::Load<GeoIpSettings>("persistence/GeoIp");
    // Without a service no request is sent: the configured answer is treated like a real one,
    // unless its status is empty.
    if (settings->Service.empty())
        co_return settings->Answer.status.empty() ? GetSystemCountry() : CountryOf(settings->Answer);
    const HttpResponse response = co_await Http::SendAsync({.Url = settings->Service + GeoIpPath});
    if (response.ErrorText.empty()) co_return CountryOf(response.Body);
    Log::Warning("GeoIP Error: " + response.ErrorText);
    co_return GetSystemCountry();
}

}  // namespace ombrik
