#pragma once

#include <string>

#include "platform/data/Json.h"

namespace ombrik {

// Measures how far new players get: each step is sent once per player, whichever funnel names it.
class FunnelWrapper {
public:
    static void TrackFunnel(const std::string& funnel, const std::string& step, const Json& properties = {});
};

}  // namespace ombrik
