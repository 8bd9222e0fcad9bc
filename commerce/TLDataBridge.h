#pragma once

#include <map>
#include <string>

#include "platform/content/Asset.h"

namespace ombrik {

// How the live operations of one feature type are displayed.
class LiveOpsConfig : public Asset {
    DESCRIBED_CLASS(LiveOpsConfig, Asset)
};

// Finds the display configuration of a live-operations feature by its type, such as "NPO".
class TLDataBridge : public Asset {
    DESCRIBED_CLASS(TLDataBridge, Asset)

public:
    Ref<LiveOpsConfig> GetConfig(const std::string& id) const;  // raises a NotFoundError

    std::map<std::string, Ref<LiveOpsConfig>> Configs;
};

}  // namespace ombrik
