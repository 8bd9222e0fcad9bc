#include "sdk_bridge/AnalyticsManager.h"

#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

AnalyticsManager::EventList eventList;
const ResetHook reset([] { eventList = AnalyticsManager::EventList(); });

}  // namespace

AnalyticsManager::EventList& AnalyticsManager::Events() { return eventList; }

}  // namespace ombrik
