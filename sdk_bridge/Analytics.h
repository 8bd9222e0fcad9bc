#pragma once

#include <optional>
#include <string>

#include "platform/data/DateTime.h"

namespace ombrik {

// Counters that the analytics back end keeps on the device. Only what the player has done is there: a highest
// score, a level and a win rate may be missing.
class AnalyticsStorageHelper {
public:
    static int GetAppLaunchCount();
    static int GetGameCount();
    static int GetShowInterstitialCount();
    static int GetShowRewardedVideoCount();
    static std::optional<DateTime> GetFirstAppLaunchDate();
    static void SaveFirstAppLaunchDate();  // now
    static void SaveFirstAppLaunchDate(DateTime date);
    static std::optional<std::string> GetCurrentLevel();
    static std::optional<double> GetWinRate();
    static std::optional<float> GetGameHighestScore();

    // For the SDK facade.
    static void CountAppLaunch();
    static void CountInterstitial();
    static void CountRewardedVideo();
    static void CountGame(const std::string& level, bool isWon, float score);
};

struct AnalyticsSessionInfo {
    std::string id;
    int length = 0;  // seconds since the program started
    int count = 0;   // sessions so far, this one included
};

class AnalyticsSessionManager {
public:
    static AnalyticsSessionInfo SessionInfo();
};

class AnalyticsUserIdHelper {
public:
    static std::string GetUserId();  // made at the first use, and kept
};

}  // namespace ombrik
