/*
 * Feeds a country answer and an age answer to the restriction service and checks the single
 * verdict it draws from them, then checks how raw plugin answers become typed results. The helper
 * writes both answers into the settings asset before the service starts and steps the engine until
 * the service is ready, since its start runs as a task.
 */
#include "common/names/ItemNames.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "sdk_bridge/age/AgeRangeRequester.h"
#include "sdk_bridge/age/GdprApiClient.h"
#include "sdk_bridge/age/MinorRestrictionService.h"
#include "tests/Game.h"

namespace ombrik {

namespace {

// Starts the service with these answers to its two questions.
bool IsMinor(const std::string& consent, const std::string& age) {
    Engine::Reset();
    const auto settings = Assets::Load<AgeGateSettings>("sdk/AgeGate");
    settings->ConsentAnswer = Json::Parse(consent);
    settings->AgeSignalsAnswer = Json::Parse(age);
    MinorRestrictionService service;
    const Task<> start = service.InitializeAsync();
    StepUntil([&] { return service.IsInitialized(); });
    // A restriction hits the boss gem exactly when the player counts as a minor; diamonds stay
    // available in both cases.
    EXPECT_EQ(service.IsItemRestricted(ItemNames::BossGem), service.IsMinor());
    EXPECT_FALSE(service.IsItemRestricted(ItemNames::Diamonds));
    return service.IsMinor();
}

}  // namespace

TEST(AgeGateTest, RestrictsOnlyMinorsInBrazil) {
    const char* child =
        R"({"isSuccess": true, "hasLowerBound": true, "lowerBound": 16, "hasUpperBound": true, "upperBound": 17})";
    EXPECT_TRUE(IsMinor(R"({"country_code": "br"})", child));
    // The country matches as "br" or "BR", but a longer code or a number is another country and
    // must not make the start fail.
    EXPECT_FALSE(IsMinor(R"({"country_code": "BRA"})", child));
    EXPECT_FALSE(IsMinor(R"({"country_code": 5})", child));
    // A range from 13 without an upper bound doesn't prove a minor, and neither does a failed
    // answer; both leave the player unrestricted.
    EXPECT_FALSE(IsMinor(R"({"country_code": "BR"})",
                         R"({"isSuccess": true, "hasLowerBound": true, "lowerBound": 13})"));
    EXPECT_FALSE(IsMinor(R"({"country_code": "BR"})", R"({"isSuccess": false, "errorCode": 999})"));
    Engine::Reset();
}

TEST(AgeGateTest, ReadsWhatThePluginAnswers) {
    LogCapture log;
    const AgeRangeResult range = AgeRangeResultParser::ParseGoogleAgeRangeResult(
        R"({"isSuccess": true, "hasLowerBound": true, "lowerBound": 18, "userStatus": 5, "installId": "a"})");
    EXPECT_EQ(
        range.ToText(),
        "IsSuccess=True, AgeRange=[18, ?], ShouldUseAgeRangeApi=True, ErrorCode=None, ErrorMessage=null, "
        "GoogleAgeRangeInfo=UserStatus=Declared, InstallId=a, MostRecentApprovalDate=");
    // Text that cannot be parsed, such as a lone brace, ends as an error code in the result and
    // not as an exception.
    for (const auto& [text, code] :
         {std::pair(R"({"errorCode": 999})", AgeRangeErrorCode::InternalError),
          std::pair(R"({"errorCode": 205})", AgeRangeErrorCode::GooglePlayServicesVersionOutdated),
          std::pair("", AgeRangeErrorCode::InternalError), std::pair("{", AgeRangeErrorCode::InternalError)})
        EXPECT_EQ(AgeRangeResultParser::ParseGoogleAgeRangeResult(text).ErrorCode, code) << text;
    EXPECT_TRUE(AgeRangeResultParser::ParseEligibilityResult(R"({"isSuccess": true, "isEligible": true})")
                    .IsEligible);
}

}  // namespace ombrik
