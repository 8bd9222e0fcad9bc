#pragma once

#include <optional>
#include <string>

#include "platform/data/DateTime.h"

namespace ombrik {

// Counters of the analytics service, stored on the device. A highest score, a level or a win rate is missing
// until the player has one.
class AnalyticsStorageHelper {
public:
    static int GetAppLaunchCount();
    static int GetGameCount();
    static int GetShowInterstitialCount();
    static int GetShowRewardedVideoCount();
    static std::optional<DateTime> GetFirstAppLaunchDate();
    static void SaveFirstAppLaunchDate();  // sets it to the present time
    static void SaveFirstAppLaunchDate(DateTime date);
    static std::optional<std::string> GetCurrentLevel();
    static std::optional<double> GetWinRate();
    static std::optional<float> GetGameHighestScore();

    // Called by Grindle.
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
    static std::string GetUserId();  // created at its first use, and then kept
};

}  // namespace ombrik
