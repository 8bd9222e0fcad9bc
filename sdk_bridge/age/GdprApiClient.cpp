/*
 * Finds out the player's country code, from the consent service or from the answer stored in the
 * settings. Both answers go through ParseAnswer, so they obey the same rules. Every failure
 * handled here passes through Fail, which logs it and makes the error result.
 */
#include "sdk_bridge/age/GdprApiClient.h"

#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/system/Http.h"

namespace ombrik {

DESCRIBE(AgeGateSettings, ConsentService, ConsentAnswer, AgeSignalsAnswer)

namespace {

// `message` goes to the caller in the result, while `logged` may say more, such as the source of
// the text.
CountryCodeResult Fail(AgeRangeErrorCode code, const std::string& message, const std::string& logged) {
    Log::Warning("[GdprApiClient] " + logged);
    return CountryCodeResult::CreateError(code, message);
}

// `source` begins what is logged of a mistake.
CountryCodeResult ParseAnswer(const std::string& body, const std::string& source = {}) {
    if (body.empty()) {
        return Fail(AgeRangeErrorCode::InternalError, "Received empty response from server",
                    "Received empty response body");
    }
    try {
        const Json answer = Json::Parse(body);
        const Json* code = answer.Find("country_code");
        // A code that is absent, null or empty falls through to the error at the end, so a success
        // always has a non-empty code.
        if (code && !code->IsNull() && !code->AsString().empty())
            return CountryCodeResult::CreateSuccess(code->AsString());
    } catch (const JsonError& error) {
        const std::string message = std::string("Failed to parse response: ") + error.what();
        return Fail(AgeRangeErrorCode::InternalError, message, source + message);
    }
    return Fail(AgeRangeErrorCode::InternalError, "Response missing country_code",
                source + "Response missing country_code field");
}

}  // namespace

// The texts are taken by value because a coroutine may go on after its caller's strings are gone.
Task<CountryCodeResult> GdprApiClient::RequestCountryCode(std::string locale, std::string version) {
    const auto settings = Assets::Load<AgeGateSettings>("sdk/AgeGate");
    if (settings->ConsentService.empty())
        co_return ParseAnswer(settings->ConsentAnswer.ToText(), "assets/sdk/AgeGate.json, consentAnswer: ");
    // An empty locale and version "2.1" give /need_consent?locale=default&gr_version=2.1 after the
    // service's address.
    std::string url = settings->ConsentService +
                      "/need_consent?locale=" + EscapeForUrl(locale.empty() ? "default" : locale);
    if (!version.empty()) url += "&gr_version=" + EscapeForUrl(version);
    const HttpResponse response = co_await Http::SendAsync({.Url = url, .TimeoutMilliseconds = 10'000});
    // A failed transfer is a NetworkError; trouble with the body of an answer is an InternalError.
    if (!response.ErrorText.empty())
        co_return Fail(AgeRangeErrorCode::NetworkError, response.ErrorText,
                       "Request failed: " + response.ErrorText);
    co_return ParseAnswer(response.Body);
}

}  // namespace ombrik
