/*
 * Asks for the player's country and age range and reports how the age request went. The country
 * comes from GdprApiClient, the age range from the bridge given to the requester. Failures are
 * logged and returned inside the results; for age requests they are also tracked.
 */
#include "sdk_bridge/age/AgeRangeRequester.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/TextCase.h"
#include "sdk_bridge/age/GdprApiClient.h"

namespace ombrik {

Task<AgeRangeResult> AgeRangeNativeBridgeAndroid::RequestAgeRange(std::vector<int>) {
    // The gates are ignored here: the answer in the settings is the same for any of them. It is
    // turned into text so that it takes the same path through the parser as a plugin's JSON.
    const Json& answer = Assets::Load<AgeGateSettings>("sdk/AgeGate")->AgeSignalsAnswer;
    co_return AgeRangeResultParser::ParseGoogleAgeRangeResult(answer.ToText());
}

Task<bool> AgeRangeRequester::IsCountryBrazil(std::string locale, std::string version) {
    const CountryCodeResult country = co_await RequestCountryCode(locale, version);
    // A failed request counts as not Brazil. Case doesn't matter, so "br" matches too.
    co_return (country.IsSuccess && EqualIgnoringCase(country.CountryCode, "BR"));
}

Task<CountryCodeResult> AgeRangeRequester::RequestCountryCode(std::string locale, std::string version) {
    CountryCodeResult country = co_await GdprApiClient::RequestCountryCode(locale, version);
    if (!country.IsSuccess)
        Log::Warning(Format("[AgeRangeRequester] RequestCountryCode failed: {0}", country));
    co_return country;
}

Task<AgeRangeResult> AgeRangeRequester::RequestAgeRange(std::vector<int> ageGates) {
    // The request may outlive the requester.
    const auto events = _events;
    // Without gates the bridge isn't asked at all.
    if (ageGates.empty()) {
        const std::string message = "RequestAgeRange failed: age gates array is null or empty";
        Log::Warning("[AgeRangeRequester] " + message);
        events->TrackAgeRangeEvaluated("error", message);
        co_return AgeRangeResult::CreateError(AgeRangeErrorCode::InternalError,
                                              "Age gates array must not be null or empty");
    }
    AgeRangeResult result = co_await _bridge->RequestAgeRange(std::move(ageGates));
    if (!result.IsSuccess) {
        events->TrackAgeRangeEvaluated(
            "error", Format("Failure while fetching AgeRange. Complete result: {0}", result));
        Log::Warning(Format("[AgeRangeRequester] RequestAgeRange failed: {0}", result));
    } else if (const auto minimum = result.AgeRange.LowerBound) {
        // A lower bound of 13 reports true, and 18 reports false.
        events->TrackAgeRangeEvaluated("success", {}, *minimum < 18);
    } else {
        // The result still counts as a success and is returned unchanged, for instance with only
        // an upper bound of 17. The event carries the explanation in place of the under-18
        // property.
        events->TrackAgeRangeEvaluated(
            "success",
            "Although result is success, the received minAgeRange is null. Platform AgeRangeInfo = " +
                result.PlatformInfo());
    }
    co_return result;
}

}  // namespace ombrik
