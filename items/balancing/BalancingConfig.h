#pragma once

#include <string>

#include "common/IRemoteConfig.h"

namespace ombrik {

// Tables that take the place of the packaged ones.

class BalancingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(BalancingConfig, IRemoteConfig)

public:
    bool ShouldOverride = false;
    std::string Values;  // the table

protected:
    BalancingConfig() = default;
};

class GearBalancingConfig : public BalancingConfig {
    DESCRIBED_CLASS(GearBalancingConfig, BalancingConfig)
};

class EnemyBalancingConfig : public BalancingConfig {
    DESCRIBED_CLASS(EnemyBalancingConfig, BalancingConfig)
};

}  // namespace ombrik
