#pragma once

#include "common/IRemoteConfig.h"

namespace ombrik {

// When the board tells the player that it produces little or much.

class LowProductionWarningConfig : public IRemoteConfig {
    DESCRIBED_CLASS(LowProductionWarningConfig, IRemoteConfig)

public:
    bool Enabled = false;
    float ProductionThreshold = 0.1f;
};

class HighProductionHighlightConfig : public IRemoteConfig {
    DESCRIBED_CLASS(HighProductionHighlightConfig, IRemoteConfig)

public:
    bool Enabled = false;
    float ProductionThreshold = 0.4f;
    bool ShowProductionChangeLabel = false;
};

}  // namespace ombrik
