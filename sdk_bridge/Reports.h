#pragma once

// Helpers for whoever reports to the publisher's analytics.

#include <exception>
#include <string>
#include <string_view>

#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Json.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::reports {

// Runs a report. If it fails, that is logged, and the caller goes on.
template <class Send>
void Report(std::string_view what, Send send) {
    try {
        send();
    } catch (const std::exception& error) {
        Log::Error(Format("Error tracking {0}: {1}", what, error.what()));
    }
}

inline void Track(const std::string& event, const Json& properties = {}, const std::string& type = {},
                  std::string_view logName = {}) {
    Report(logName.empty() ? event : logName,
           [&] { Grindle::TrackCustomEventWithContext(event, properties, type); });
}

inline void Append(Json& properties, const Json& more) {
    if (!more.IsObject()) return;
    for (const auto& [name, value] : more.AsObject()) {
        if (!properties.Find(name)) properties.Set(name, value);
    }
}

}  // namespace ombrik::reports
