/*
 * Gathers facts about the game, its ads and their context into one JSON text and hands it to the
 * ad network's SDK. With consent, Initialize builds a collector that subscribes to the analytics
 * events; each event updates a part of the collector, and load requests and finished loads also
 * send everything anew. Without consent there is no collector and no subscription, so SendSignals
 * has just a version to report. The module keeps one state for the whole program, including the
 * last text built.
 */
#include "sdk_bridge/zub/signals/ZubPublisherSignals.h"

#include <memory>
#include <vector>

#include "platform/scene/Engine.h"
#include "sdk_bridge/AnalyticsManager.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/zub/ZubLogger.h"
#include "sdk_bridge/zub/ZubSdk.h"
#include "sdk_bridge/zub/signals/ZubAdsSignalsCollector.h"
#include "sdk_bridge/zub/signals/ZubAppSignalsCollector.h"
#include "sdk_bridge/zub/signals/ZubContextSignals.h"

namespace ombrik {

namespace {

using Ads = ZubAdsSignalsCollector;
using Trigger = ZubContextSignalsTriggerNames;

// Collects signals from ads and games, for the ad network.
class ZubSignalsCollector {
public:
    // The handlers capture this, so the collector must stay at one address while it is connected.
    // State therefore holds it by pointer.
    explicit ZubSignalsCollector(const ZubContextSignalsConfiguration& configuration) {
        _context.Initialize(configuration);
        auto& events = AnalyticsManager::Events();
        Listen(events.OnGameFinishedEvent, [this](const auto& game) { _app.OnGameFinished(game); });
        Listen(events.OnImpressionTrackedEvent, [this](const auto& ad) { _ads.OnImpression(ad); });
        ListenToAds(Ads::Fs, events.OnInterstitialLoadRequestEvent, events.OnInterstitialLoadedEvent,
                    events.OnInterstitialShownEvent, events.OnInterstitialShowFailedEvent,
                    events.OnInterstitialClickedEvent, events.OnInterstitialDismissedEvent,
                    events.OnInterstitialAdReviewEvent);
        ListenToAds(Ads::Rv, events.OnRewardedVideoLoadRequestEvent, events.OnRewardedVideoLoadedEvent,
                    events.OnRewardedVideoShownEvent, events.OnRewardedVideoShowFailedEvent,
                    events.OnRewardedVideoClickedEvent, events.OnRewardedVideoClosedEvent,
                    events.OnRewardedVideoAdReviewEvent);
        Listen(events.OnTrackPerformanceMetricsEvent,
               [this](const auto& metrics) { _app.OnTrackPerformanceMetrics(metrics); });
        Listen(events.OnAttributionChangedEvent,
               [this](const auto& info) { _app.OnAttributionChanged(info); });
        Listen(events.OnAdIncident, [this](const auto& incident) { _ads.OnIncident(incident); });
    }

    void AddTo(Json& signals) {
        _app.AddTo(signals);
        _ads.AddTo(signals);
        // The key is present even if the library was never started; its value is then an empty
        // object.
        signals.Set("ambrel_signals", _context.GetLatestSignals());
    }

private:
    // Info is deduced from the event alone. Without type_identity_t the compiler would also try to
    // deduce it from the lambda, which is no std::function yet, and the call would not compile.
    template <class Info>
    void Listen(Event<Info>& event, std::type_identity_t<std::function<void(Info)>> handler) {
        _connections.emplace_back(event.Add(std::move(handler)));
    }

    // Wires one kind of ad, and the placement tells the shared ads collector which kind an event
    // belongs to. Four of the events have the same type, so the compiler can't notice if a caller
    // swaps them: keep the order of the parameters.
    void ListenToAds(Ads::Placement placement, Event<AdAnalyticsInfo>& loadRequest,
                     Event<AdLoadedEventAnalyticsInfo>& loaded, Event<AdAnalyticsInfo>& shown,
                     Event<AdAnalyticsInfo>& showFailed, Event<AdAnalyticsInfo>& clicked,
                     Event<AdClosedEventAnalyticsInfo>& closed, Event<AdReviewAnalyticsInfo>& review) {
        // Sending comes last, so that the text already includes this request. The refresh only
        // asks for new context signals, and sending doesn't wait for the answer.
        Listen(loadRequest, [this, placement](const auto& ad) {
            _context.RefreshSignal(Trigger::TriggerADLoadRequest, ad.ImpressionId);
            _ads.OnLoadRequest(placement, ad);
            ZubPublisherSignals::SendSignals();
        });
        Listen(loaded, [this, placement](const auto& ad) {
            _context.RefreshSignal(Trigger::TriggerADLoaded, ad.ImpressionId);
            _ads.OnLoaded(placement, ad);
            ZubPublisherSignals::SendSignals();
        });
        Listen(shown, [this, placement](const auto& ad) {
            _context.RefreshSignal(Trigger::TriggerADShown, ad.ImpressionId);
            _ads.OnShown(placement);
        });
        Listen(showFailed, [this](const auto& ad) {
            _context.RefreshSignal(Trigger::TriggerADShowFailed, ad.ImpressionId);
        });
        Listen(clicked, [this, placement](const auto& ad) {
            _context.RefreshSignal(Trigger::TriggerADClicked, ad.ImpressionId);
            _ads.OnClicked(placement);
        });
        // Two triggers in a row: the first belongs to the ad that has closed, the second prepares
        // for the next bid, for which there is no ad yet. The second is the same one that starts
        // the context signals.
        Listen(closed, [this, placement](const auto& ad) {
            _context.RefreshSignal(Trigger::TriggerADClosed, ad.ImpressionId);
            _context.RefreshSignal(Trigger::TriggerBeforeBidRequest, Trigger::Unknown);
            _ads.OnClosed(placement, ad);
        });
        Listen(review, [this, placement](const auto& info) { _ads.OnReview(placement, info); });
    }

    ZubAppSignalsCollector _app;
    Ads _ads;
    ZubContextSignals _context;
    // Declared last and so destroyed first: the connections go before the collectors that their
    // handlers use.
    std::vector<ScopedConnection> _connections;
};

struct State {
    bool IsInitialized = false;
    std::unique_ptr<ZubSignalsCollector> Collector;  // only with consent
    std::optional<std::string> LastCollectedSignals;
};
State state;
// The assignment also destroys the collector and its connections, and Initialize works again
// afterwards.
const ResetHook reset([] { state = State(); });

}  // namespace

void ZubPublisherSignals::Initialize(bool consent, const ZubContextSignalsConfiguration& configuration) {
    if (state.IsInitialized) return;
    // Set before the work, so an attempt that throws is not repeated. If the collector's
    // constructor throws, Collector stays null and this first sending is skipped.
    state.IsInitialized = true;
    try {
        if (consent) state.Collector = std::make_unique<ZubSignalsCollector>(configuration);
        SendSignals();
    } catch (const std::exception& error) {
        ZubLogger::LogError(std::string("Zub publisher signals: initialization error: ") + error.what());
    }
}

// Catches its own errors, because it also runs inside event handlers, where an exception would
// reach whoever raised the event.
void ZubPublisherSignals::SendSignals() {
    try {
        Json signals = Json::Members();
        if (state.Collector)
            state.Collector->AddTo(signals);
        else
            signals.Set("vexa_version", Grindle::Version());
        // Stored before it is handed over, so the text stays available if the SDK call throws. If
        // collecting fails, the previous text remains.
        state.LastCollectedSignals = signals.ToText();
        ZubSdk::SetPublisherSignals(*state.LastCollectedSignals);
    } catch (const std::exception& error) {
        ZubLogger::LogError(std::string("Send Publisher Signals error: ") + error.what());
    }
}

std::optional<std::string> ZubPublisherSignals::GetLastCollectedSignals() {
    return state.LastCollectedSignals;
}

}  // namespace ombrik
