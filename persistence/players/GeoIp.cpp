#include "persistence/players/GeoIp.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/system/Device.h"
#include "platform/system/Http.h"

namespace ombrik {

DESCRIBE(GeoIpSettings, Service, Answer)

namespace {

struct GeoIpResponse {
    DESCRIBED_RECORD(GeoIpResponse)
    std::string status;
    std::string message;
    std::string countryCode;
};
DESCRIBE(GeoIpResponse, status, message, countryCode)

constexpr const char* geoIpPath = "/json/?fields=49154";

std::string GetSystemCountry() {
    const std::string region = Device::Region();
    return region.empty() ? "NONE" : region;
}

std::string CountryOf(const std::string& answer) {
    try {
        const auto response = ReadJson<GeoIpResponse>(answer);
        if (response.status == "success") return response.countryCode;
        Log::Error("GeoIP Error: " + response.status + " - " + response.message);
    } catch (const Error& error) {
        Log::Error(std::string("GeoIP Parsing Error: ") + error.what());
    }
    return GetSystemCountry();
}

}  // namespace

Task<std::string> DetectCountryByIPAsync() {
    const auto settings = Assets::Load<GeoIpSettings>("persistence/GeoIp");
    if (settings->Service.empty()) co_return CountryOf(settings->Answer.ToText());
    const HttpResponse response = co_await Http::SendAsync({.Url = settings->Service + geoIpPath});
    if (response.ErrorText.empty()) co_return CountryOf(response.Body);
    Log::Warning("GeoIP Error: " + response.ErrorText);
    co_return GetSystemCountry();
}

}  // namespace ombrik
