/*
 * Keeps the analytics counters and dates in the device's preferences, so that they outlast the
 * program, while the session's id lives in memory only. Counting methods write and the getters
 * read the same keys, with nothing cached between them. Values that may not exist yet come back
 * empty instead of as zero.
 */
#include "sdk_bridge/Analytics.h"

#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

constexpr const char* Launches = "Analytics.AppLaunchCount";
constexpr const char* Games = "Analytics.GameCount";
constexpr const char* Wins = "Analytics.WinCount";
constexpr const char* Interstitials = "Analytics.InterstitialCount";
constexpr const char* RewardedVideos = "Analytics.RewardedVideoCount";
constexpr const char* FirstLaunch = "Grindle_FirstAppLaunchDate";   // in UNIX seconds
constexpr const char* OldFirstLaunch = "Analytics.FirstAppLaunch";  // as a text
constexpr const char* CurrentLevel = "Analytics.CurrentLevel";
constexpr const char* HighestScore = "Analytics.HighestScore";
constexpr const char* UserId = "Analytics.UserId";

std::string sessionId;
const ResetHook reset([] { sessionId.clear(); });

// A counter at the largest int wraps round, because plain signed overflow would be undefined.
void CountUp(const char* key) { Preferences::SetInt(key, WrappingAdd(Preferences::GetInt(key), 1)); }

}  // namespace

int AnalyticsStorageHelper::GetAppLaunchCount() { return Preferences::GetInt(Launches); }
int AnalyticsStorageHelper::GetGameCount() { return Preferences::GetInt(Games); }
int AnalyticsStorageHelper::GetShowInterstitialCount() { return Preferences::GetInt(Interstitials); }
int AnalyticsStorageHelper::GetShowRewardedVideoCount() { return Preferences::GetInt(RewardedVideos); }

std::optional<DateTime> AnalyticsStorageHelper::GetFirstAppLaunchDate() {
    // The old text is consulted only while the new key is missing.
    if (!Preferences::Has(FirstLaunch)) return DateTime::TryParseIso(Preferences::GetText(OldFirstLaunch));
    return DateTime::FromUnixSeconds(Preferences::GetInt(FirstLaunch));
}

void AnalyticsStorageHelper::SaveFirstAppLaunchDate(DateTime date) {
    Preferences::SetInt(FirstLaunch, ToInt(static_cast<double>(date.ToUnixSeconds())));
}
void AnalyticsStorageHelper::SaveFirstAppLaunchDate() { SaveFirstAppLaunchDate(Clock::UtcNow()); }

std::optional<std::string> AnalyticsStorageHelper::GetCurrentLevel() {
    return Preferences::Has(CurrentLevel) ? std::optional(Preferences::GetText(CurrentLevel)) : std::nullopt;
}

std::optional<double> AnalyticsStorageHelper::GetWinRate() {
    const int count = GetGameCount();
    // Without games there is no rate, which also avoids dividing by zero. The cast comes before
    // the division: 3 wins in 4 games give 0.75, where whole numbers would give 0.
    return count > 0 ? std::optional(static_cast<double>(Preferences::GetInt(Wins)) / count) : std::nullopt;
}

std::optional<float> AnalyticsStorageHelper::GetGameHighestScore() {
    return Preferences::Has(HighestScore) ? std::optional(Preferences::GetFloat(HighestScore)) : std::nullopt;
}

void AnalyticsStorageHelper::CountAppLaunch() {
    CountUp(Launches);
    // Runs at each launch but saves only when no date is found. A readable date under the old key
    // counts as found, so it isn't replaced by today's.
    if (!GetFirstAppLaunchDate()) SaveFirstAppLaunchDate();
}

void AnalyticsStorageHelper::CountInterstitial() { CountUp(Interstitials); }
void AnalyticsStorageHelper::CountRewardedVideo() { CountUp(RewardedVideos); }

void AnalyticsStorageHelper::CountGame(const std::string& level, bool isWon, float score) {
    // A missing record counts as 0, so a first score of 0 or less isn't stored and the highest
    // score stays empty. With a record of 50, another 50 writes nothing.
    if (score > GetGameHighestScore().value_or(0)) Preferences::SetFloat(HighestScore, score);
    CountUp(Games);
    // A win is counted in addition to the game, never instead of it, because GetWinRate divides
    // the one by the other.
    if (isWon) CountUp(Wins);
    Preferences::SetText(CurrentLevel, level);
}

AnalyticsSessionInfo AnalyticsSessionManager::SessionInfo() {
    // Created when first asked for, then shared by all later calls until the reset clears it.
    if (sessionId.empty()) sessionId = Device::NewUuid();
    // The launch count includes this session only after CountAppLaunch has run.
    return {sessionId, ToInt(Clock::UnscaledTime()), AnalyticsStorageHelper::GetAppLaunchCount()};
}

std::string AnalyticsUserIdHelper::GetUserId() {
    // Stored before it is returned, so that later calls and later launches get the same id.
    if (!Preferences::Has(UserId)) Preferences::SetText(UserId, Device::NewUuid());
    return Preferences::GetText(UserId);
}

}  // namespace ombrik
