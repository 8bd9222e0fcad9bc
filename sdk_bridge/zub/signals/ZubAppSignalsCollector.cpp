/*
 * Collects signals about the app, the session, the games played and the source of the
 * installation. The constructor takes the starting values of the session, OnGameFinished and
 * OnAttributionChanged update the state, and AddTo writes it out together with counts that it
 * reads at that moment. Only the start date and the attribution are stored here for the next
 * session.
 */
#include "sdk_bridge/zub/signals/ZubAppSignalsCollector.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/system/Build.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/zub/ZubSdk.h"
#include "sdk_bridge/zub/signals/ZubSignalsHelper.h"

namespace ombrik {

DESCRIBE(ZubAttributionData, Network, Campaign, CostType, CostAmount, CostCurrency)

namespace {

using Helper = ZubSignalsHelper;

constexpr const char* SessionStartKey = "session_start_date_key";
constexpr const char* AttributionKey = "attribution_data_key";

}  // namespace

// The previous start date is read in the initializer list, before the body overwrites the same key
// with the current one. On the first start that text is whatever the preferences give for a key
// that was not set.
ZubAppSignalsCollector::ZubAppSignalsCollector()
    : _startTime(Clock::UtcNow()),
      _session(AnalyticsSessionManager::SessionInfo()),
      _initialGameCount(AnalyticsStorageHelper::GetGameCount()),
      _previousSessionStartDate(Preferences::GetText(SessionStartKey)),
      _attributionData(Helper::Load<ZubAttributionData>(AttributionKey)) {
    Preferences::SetText(SessionStartKey, Helper::DateText(_startTime));
}

void ZubAppSignalsCollector::OnGameFinished(const GameFinishedParameters& game) {
    // Only won games are counted, but the time of lost ones is added too.
    if (game.status) ++_gameWonCount;
    _playTime = WrappingAdd(_playTime, game.gameDuration / 1000);
}

void ZubAppSignalsCollector::OnAttributionChanged(const AttributionAnalyticsInfo& info) {
    // Replaces the whole record, so no field of an older attribution is mixed into the new one.
    // Saving at once lets the next start begin with it.
    _attributionData = {info.Network, info.Campaign, info.CostType, info.CostAmount, info.CostCurrency};
    Helper::Save(AttributionKey, _attributionData);
}

std::string ZubAppSignalsCollector::AttributionUserId() {
    // The id may become known only later, so it is asked for again at each call until it is not
    // empty, and then kept.
    if (_attributionUserId.empty())
        if (const auto attribution = AnalyticsManager::GetAttributionData())
            _attributionUserId = attribution->UserId;
    return _attributionUserId;
}

void ZubAppSignalsCollector::AddTo(Json& signals) {
    Helper::Skip(signals, "vexa_version", build::Version());
    Helper::Skip(signals, "grindle_version", Grindle::Version());
    signals.Set("plugin_version", ZubSdk::PluginVersion);
    Helper::Skip(signals, "session_id", _session.id);
    const auto installed = AnalyticsStorageHelper::GetFirstAppLaunchDate();
    Helper::Skip(signals, "install_date", installed ? Helper::DateText(*installed) : "");
    Helper::Skip(signals, "session_start_date", Helper::DateText(_startTime));
    Helper::Skip(signals, "prev_session_start_date", _previousSessionStartDate);
    signals.Set("app_open_count_since_install", AnalyticsStorageHelper::GetAppLaunchCount());
    signals.Set("session_count_since_install", _session.count);
    Helper::Skip(signals, "tan_user_id", AnalyticsUserIdHelper::GetUserId());
    Helper::Skip(signals, "mmp_id", AttributionUserId());
    const int games = AnalyticsStorageHelper::GetGameCount();
    signals.Set("game_count_since_install", games);
    // Games of this session are the difference to the count at the start: 57 now and 50 then give
    // 7.
    signals.Set("game_count", WrappingSubtract(games, _initialGameCount));
    signals.Set("perf_metrics", Json::Members{{"bad_frames", _perfMetrics.BadFrames},
                                              {"terrible_frames", _perfMetrics.TerribleFrames}});
    signals.Set("game_count_success", _gameWonCount);
    signals.Set("play_time", _playTime);
    // If the device's clock is set back during the session, the difference is negative and 0 is
    // sent.
    signals.Set("total_time", std::max(0, ToInt((Clock::UtcNow() - _startTime).TotalSeconds())));
    // Built as an object of its own and set in any case, even if no attribution is known yet.
    Json attribution = Json::Members();
    Helper::Skip(attribution, "network", _attributionData.Network);
    Helper::Skip(attribution, "campaign", _attributionData.Campaign);
    Helper::Skip(attribution, "cost_type", _attributionData.CostType);
    Helper::Skip(attribution, "cost_amount", _attributionData.CostAmount);
    Helper::Skip(attribution, "cost_currency", _attributionData.CostCurrency);
    signals.Set("attribution", std::move(attribution));
}

}  // namespace ombrik
