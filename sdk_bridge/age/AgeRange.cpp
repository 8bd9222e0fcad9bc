/*
 * Turns the age plugin's JSON into result records, and those records into text for the log. Both
 * public parsers go through Parse, which reads an AgePluginAnswer and either hands it to a
 * converter or makes an error result of it. Empty or unreadable text also ends as an error result,
 * so callers look at IsSuccess instead of catching a parse error. The ToText methods build on each
 * other, down to the bounds of the range.
 */
#include "sdk_bridge/age/AgeRange.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/JsonReader.h"

namespace ombrik {

namespace {

// Makes an empty field visible in the log line.
std::string OrNull(const std::string& text) { return text.empty() ? "null" : text; }
std::string BoundText(std::optional<int> bound) { return bound ? std::to_string(*bound) : "?"; }

}  // namespace

std::string CountryCodeResult::ToText() const {
    return Format("IsSuccess={0}, CountryCode={1}, ErrorCode={2}, ErrorMessage={3}", IsSuccess,
                  OrNull(CountryCode), ErrorCode, OrNull(ErrorMessage));
}

std::string AgeRange::ToText() const {
    return "[" + BoundText(LowerBound) + ", " + BoundText(UpperBound) + "]";
}

std::string AppleAgeRangeInfo::ToText() const {
    return Format("IsEligibleForAgeFeatures={0}", IsEligibleForAgeFeatures);
}

std::string GoogleAgeRangeInfo::ToText() const {
    return Format("UserStatus={0}, InstallId={1}, MostRecentApprovalDate={2}", UserStatus, InstallId,
                  MostRecentApprovalDate);
}

// Apple's info decides alone if it is there, even when Google's is set too. Otherwise any Google
// status but Unknown counts, so Declared gives true, and a result with neither info gives false.
bool AgeRangeResult::ShouldUseAgeRangeApi() const {
    if (AppleInfo) return AppleInfo->IsEligibleForAgeFeatures;
    return GoogleInfo && GoogleInfo->UserStatus != GoogleVerificationStatus::Unknown;
}

std::string AgeRangeResult::PlatformInfo() const {
    if (AppleInfo) return "AppleInfo: " + AppleInfo->ToText();
    return GoogleInfo ? "GoogleInfo: " + GoogleInfo->ToText() : "no_platform_detected";
}

std::string AgeRangeResult::ToText() const {
    std::string text =
        Format("IsSuccess={0}, AgeRange={1}, ShouldUseAgeRangeApi={2}, ErrorCode={3}, ErrorMessage={4}",
               IsSuccess, AgeRange, ShouldUseAgeRangeApi(), ErrorCode, OrNull(ErrorMessage));
    if (AppleInfo) text += ", AppleAgeRangeInfo=" + AppleInfo->ToText();
    if (GoogleInfo) text += ", GoogleAgeRangeInfo=" + GoogleInfo->ToText();
    return text;
}

// The plugin's answer. The same record serves both questions.
struct AgePluginAnswer {
    DESCRIBED_RECORD(AgePluginAnswer)
    bool IsSuccess = false;
    // The bounds are plain numbers in the JSON, so a 0 alone couldn't tell a real bound from a
    // missing one. These flags decide whether a bound is used.
    bool HasLowerBound = false, HasUpperBound = false;
    int LowerBound = 0, UpperBound = 0;
    int UserStatus = static_cast<int>(GoogleVerificationStatus::Unknown);
    std::string InstallId, MostRecentApprovalDate;
    bool IsEligible = false;
    int ErrorCode = 0;
    std::string ErrorMessage;

    // Keeps the plugin's code if the enumeration has it and replaces it by InternalError if not:
    // 101 stays AppleNotAvailable, while 7 has no name and becomes InternalError. The message is
    // kept in both cases.
    AgeGateAnswer Error() const {
        const auto code = static_cast<AgeRangeErrorCode>(ErrorCode);
        const bool isKnown = EnumerationOf(code).Find(ErrorCode) != nullptr;
        return {false, isKnown ? code : AgeRangeErrorCode::InternalError, ErrorMessage};
    }
};
DESCRIBE(AgePluginAnswer, (IsSuccess, "isSuccess"), (HasLowerBound, "hasLowerBound"),
         (HasUpperBound, "hasUpperBound"), (LowerBound, "lowerBound"), (UpperBound, "upperBound"),
         (UserStatus, "userStatus"), (InstallId, "installId"),
         (MostRecentApprovalDate, "mostRecentApprovalDate"), (IsEligible, "isEligible"),
         (ErrorCode, "errorCode"), (ErrorMessage, "errorMessage"))

namespace AgeRangeResultParser {

namespace {

// Result must be an aggregate whose first part is its AgeGateAnswer base: the inner braces below
// fill that base, and the members after it keep their defaults. `operation` goes into the log and
// `what` into the error message.
template <class Result, class Convert>
Result Parse(const std::string& json, const char* operation, const char* what, Convert convert) {
    if (json.empty()) {
        Log::Warning(Format("[AgeGate:Parser] {0}: empty response from native plugin", operation));
        return {{false, AgeRangeErrorCode::InternalError, "Received empty response from native plugin"}};
    }
    try {
        const auto answer = ReadJson<AgePluginAnswer>(json);
        // The converter sees successful answers only, so it needn't check IsSuccess.
        return answer.IsSuccess ? convert(answer) : Result{answer.Error()};
    } catch (const Error& error) {
        Log::Warning(Format("[AgeGate:Parser] {0} failed: {1}", operation, error.what()));
        return {{false, AgeRangeErrorCode::InternalError,
                 Format("Failed to parse {0}: {1}", what, error.what())}};
    }
}

}  // namespace

AgeRangeResult ParseGoogleAgeRangeResult(const std::string& json) {
    return Parse<AgeRangeResult>(
        json, "ParseGoogleAgeRangeResult", "Google age range result", [](const AgePluginAnswer& answer) {
            // With hasLowerBound true, lowerBound 13 and hasUpperBound false this gives [13, ?],
            // whatever upperBound says.
            const AgeRange range{answer.HasLowerBound ? std::optional(answer.LowerBound) : std::nullopt,
                                 answer.HasUpperBound ? std::optional(answer.UpperBound) : std::nullopt};
            return AgeRangeResult::CreateGoogleSuccess(
                range, {static_cast<GoogleVerificationStatus>(answer.UserStatus), answer.InstallId,
                        answer.MostRecentApprovalDate});
        });
}

AgeRangeEligibilityResult ParseEligibilityResult(const std::string& json) {
    return Parse<AgeRangeEligibilityResult>(json, "ParseEligibilityResult", "eligibility result",
                                            [](const AgePluginAnswer& answer) {
                                                // The empty braces leave the base at its defaults,
                                                // which mean success without an error.
                                                return AgeRangeEligibilityResult{{}, answer.IsEligible};
                                            });
}

}  // namespace AgeRangeResultParser

}  // namespace ombrik
