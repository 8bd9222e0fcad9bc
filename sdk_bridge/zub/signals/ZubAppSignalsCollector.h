#pragma once

#include <optional>
#include <string>

#include "platform/data/DateTime.h"
#include "platform/data/Described.h"
#include "platform/data/Json.h"
#include "sdk_bridge/Analytics.h"
#include "sdk_bridge/AnalyticsManager.h"

namespace ombrik {

// Where the player came from, as stored on the device.
struct ZubAttributionData {
    DESCRIBED_RECORD(ZubAttributionData)
    std::string Network, Campaign, CostType;
    std::optional<double> CostAmount;
    std::string CostCurrency;
};

// Collects facts about the game and its sessions for the ad network.
class ZubAppSignalsCollector {
public:
    ZubAppSignalsCollector();

    void OnGameFinished(const GameFinishedParameters& game);
    void OnAttributionChanged(const AttributionAnalyticsInfo& info);
    void OnTrackPerformanceMetrics(const PerformanceMetricsAnalyticsInfo& metrics) { _perfMetrics = metrics; }

    void AddTo(Json& signals);

private:
    std::string AttributionUserId();

    const DateTime _startTime;
    const AnalyticsSessionInfo _session;
    const int _initialGameCount;
    std::string _previousSessionStartDate;
    int _playTime = 0;  // seconds
    int _gameWonCount = 0;
    PerformanceMetricsAnalyticsInfo _perfMetrics;
    ZubAttributionData _attributionData;
    std::string _attributionUserId;
};

}  // namespace ombrik
