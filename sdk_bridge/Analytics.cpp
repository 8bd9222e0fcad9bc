#include "sdk_bridge/Analytics.h"

#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

constexpr const char* launches = "Analytics.AppLaunchCount";
constexpr const char* games = "Analytics.GameCount";
constexpr const char* wins = "Analytics.WinCount";
constexpr const char* interstitials = "Analytics.InterstitialCount";
constexpr const char* rewardedVideos = "Analytics.RewardedVideoCount";
constexpr const char* firstLaunch = "Grindle_FirstAppLaunchDate";   // in UNIX seconds
constexpr const char* oldFirstLaunch = "Analytics.FirstAppLaunch";  // as a text
constexpr const char* currentLevel = "Analytics.CurrentLevel";
constexpr const char* highestScore = "Analytics.HighestScore";
constexpr const char* userId = "Analytics.UserId";

std::string sessionId;
const ResetHook reset([] { sessionId.clear(); });

void CountUp(const char* key) { Preferences::SetInt(key, WrappingAdd(Preferences::GetInt(key), 1)); }

}  // namespace

int AnalyticsStorageHelper::GetAppLaunchCount() { return Preferences::GetInt(launches); }
int AnalyticsStorageHelper::GetGameCount() { return Preferences::GetInt(games); }
int AnalyticsStorageHelper::GetShowInterstitialCount() { return Preferences::GetInt(interstitials); }
int AnalyticsStorageHelper::GetShowRewardedVideoCount() { return Preferences::GetInt(rewardedVideos); }

std::optional<DateTime> AnalyticsStorageHelper::GetFirstAppLaunchDate() {
    if (!Preferences::Has(firstLaunch)) return DateTime::TryParseIso(Preferences::GetText(oldFirstLaunch));
    return DateTime::FromUnixSeconds(Preferences::GetInt(firstLaunch));
}

void AnalyticsStorageHelper::SaveFirstAppLaunchDate(DateTime date) {
    Preferences::SetInt(firstLaunch, ToInt(static_cast<double>(date.ToUnixSeconds())));
}
void AnalyticsStorageHelper::SaveFirstAppLaunchDate() { SaveFirstAppLaunchDate(Clock::UtcNow()); }

std::optional<std::string> AnalyticsStorageHelper::GetCurrentLevel() {
    return Preferences::Has(currentLevel) ? std::optional(Preferences::GetText(currentLevel)) : std::nullopt;
}

std::optional<double> AnalyticsStorageHelper::GetWinRate() {
    const int count = GetGameCount();
    return count > 0 ? std::optional(static_cast<double>(Preferences::GetInt(wins)) / count) : std::nullopt;
}

std::optional<float> AnalyticsStorageHelper::GetGameHighestScore() {
    return Preferences::Has(highestScore) ? std::optional(Preferences::GetFloat(highestScore)) : std::nullopt;
}

void AnalyticsStorageHelper::CountAppLaunch() {
    CountUp(launches);
    if (!GetFirstAppLaunchDate()) SaveFirstAppLaunchDate();
}

void AnalyticsStorageHelper::CountInterstitial() { CountUp(interstitials); }
void AnalyticsStorageHelper::CountRewardedVideo() { CountUp(rewardedVideos); }

void AnalyticsStorageHelper::CountGame(const std::string& level, bool isWon, float score) {
    if (score > GetGameHighestScore().value_or(0)) Preferences::SetFloat(highestScore, score);
    CountUp(games);
    if (isWon) CountUp(wins);
    Preferences::SetText(currentLevel, level);
}

AnalyticsSessionInfo AnalyticsSessionManager::SessionInfo() {
    if (sessionId.empty()) sessionId = Device::NewUuid();
    return {sessionId, ToInt(Clock::UnscaledTime()), AnalyticsStorageHelper::GetAppLaunchCount()};
}

std::string AnalyticsUserIdHelper::GetUserId() {
    if (!Preferences::Has(userId)) Preferences::SetText(userId, Device::NewUuid());
    return Preferences::GetText(userId);
}

}  // namespace ombrik
