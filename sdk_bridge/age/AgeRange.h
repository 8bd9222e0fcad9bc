#pragma once

#include <optional>
#include <string>

#include "platform/data/Enumeration.h"

namespace ombrik {

// The answers of the consent service and of the platform's age signals. All have a text form for the log.

DESCRIBED_ENUM(AgeRangeErrorCode, None, NotAvailable, InternalError, NetworkError, AppleInvalidRequest = 100,
               AppleNotAvailable, AppleUnknownError, AppleUnknownInternalError, AppleCantGetViewController,
               AppleUnknownResponseType, GoogleApiNotAvailable = 200, GooglePlayStoreNotFound,
               GooglePlayServicesNotFound, GoogleCannotBindToService, GooglePlayStoreVersionOutdated,
               GooglePlayServicesVersionOutdated, GoogleClientTransientError, GoogleAppNotOwned,
               GoogleSdkVersionOutdated, GoogleInternalError, GoogleNetworkError, GoogleUnknownError)
DESCRIBED_ENUM(GoogleVerificationStatus, Verified, Supervised, SupervisedApprovalPending,
               SupervisedApprovalDenied, Unknown, Declared, Null)

// Success, or the kind of error.
struct AgeGateAnswer {
    bool IsSuccess = true;
    AgeRangeErrorCode ErrorCode = AgeRangeErrorCode::None;
    std::string ErrorMessage;
};

struct CountryCodeResult : AgeGateAnswer {
    std::string CountryCode;

    static CountryCodeResult CreateSuccess(std::string code) { return {{}, std::move(code)}; }
    static CountryCodeResult CreateError(AgeRangeErrorCode code, std::string message) {
        return {{false, code, std::move(message)}, {}};
    }
    std::string ToText() const;
};

struct AgeRangeEligibilityResult : AgeGateAnswer {
    bool IsEligible = false;
};

// In years. A bound may be unknown.
struct AgeRange {
    std::optional<int> LowerBound, UpperBound;

    std::string ToText() const;  // "[13, ?]"
    bool operator==(const AgeRange&) const = default;
};

struct AppleAgeRangeInfo {
    bool IsEligibleForAgeFeatures = false;

    std::string ToText() const;
};

struct GoogleAgeRangeInfo {
    GoogleVerificationStatus UserStatus = GoogleVerificationStatus::Unknown;
    std::string InstallId;
    std::string MostRecentApprovalDate;

    std::string ToText() const;
};

struct AgeRangeResult : AgeGateAnswer {
    ombrik::AgeRange AgeRange;
    std::optional<AppleAgeRangeInfo> AppleInfo;
    std::optional<GoogleAgeRangeInfo> GoogleInfo;

    static AgeRangeResult CreateGoogleSuccess(ombrik::AgeRange range, GoogleAgeRangeInfo info) {
        return {{}, range, {}, std::move(info)};
    }
    static AgeRangeResult CreateError(AgeRangeErrorCode code, std::string message) {
        return {{false, code, std::move(message)}, {}, {}, {}};
    }
    bool ShouldUseAgeRangeApi() const;
    std::string PlatformInfo() const;
    std::string ToText() const;
};

// Reads the answer of the age-signals plugin, which is JSON text. A text that can't be read gives an InternalError.
namespace AgeRangeResultParser {
AgeRangeResult ParseGoogleAgeRangeResult(const std::string& json);
AgeRangeEligibilityResult ParseEligibilityResult(const std::string& json);
}  // namespace AgeRangeResultParser

}  // namespace ombrik
