/*
 * Sends the age gate's two kinds of events to analytics, or holds them back until the SDK has
 * started. Each Track method builds its event at once, then sends or queues it depending on
 * _isInitialized. OnSdkInitialized sets that flag and empties both queues.
 */
#include "sdk_bridge/age/AgeRangeEventTracker.h"

#include "platform/data/Describe.h"
#include "platform/data/Split.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

DESCRIBE(AgeRangeEventTracker)

namespace {

constexpr const char* Evaluated = "age_range_evaluated";
constexpr const char* Deactivated = "feature_deactivated";

}  // namespace

AgeRangeEventTracker::AgeRangeEventTracker() {
    Grindle::SubscribeOnInitFinishedEvent(this, &AgeRangeEventTracker::OnSdkInitialized);
}

void AgeRangeEventTracker::OnSdkInitialized(GrindleInitCallbackResult) {
    // Set before the queues are sent, so that an event tracked from now on goes out directly and
    // isn't left in a queue that nobody empties again.
    _isInitialized = true;
    // The exchange leaves the member empty, so a second callback wouldn't send these events again.
    // All evaluated events go before the deactivated ones, whatever order they were made in.
    for (const Json& event : std::exchange(_evaluated, {}))
        Grindle::TrackCustomEventWithContext(Evaluated, event);
    for (const Json& event : std::exchange(_deactivated, {}))
        Grindle::TrackCustomEventWithContext(Deactivated, event);
}

void AgeRangeEventTracker::TrackAgeRangeEvaluated(const std::string& status, const std::string& errorReason,
                                                  std::optional<bool> isMinimumUnder18) {
    Json event = Json::Members{{"status", status}, {"error_reason", errorReason}};
    // Without a known minimum age the property is left out, which differs from false.
    if (isMinimumUnder18) event.Set("age_range_min_under_18", *isMinimumUnder18);
    if (_isInitialized)
        Grindle::TrackCustomEventWithContext(Evaluated, event);
    else
        _evaluated.push_back(std::move(event));
}

void AgeRangeEventTracker::TrackFeatureDeactivated(const std::string& feature, const std::string& reason,
                                                   const std::vector<std::string>& elements) {
    std::string names;
    for (const std::string& element : elements) AddToList(names, element);
    Json event = Json::Members{{"feature_name", feature},
                               {"deactivation_reason", reason},
                               {"elements_deactivated", std::move(names)}};
    if (_isInitialized)
        Grindle::TrackCustomEventWithContext(Deactivated, event);
    else
        _deactivated.push_back(std::move(event));
}

}  // namespace ombrik
