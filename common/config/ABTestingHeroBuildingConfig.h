#pragma once

#include "common/IRemoteConfig.h"

namespace ombrik {

// Sieges, in which both sides have a tower.
class ABTestingHeroBuildingConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingHeroBuildingConfig, IRemoteConfig)

public:
    bool Enable = false;
    int PlayerTowerBaseHP = 50000;
    float EnemyTowerHealthShare = 7;
    float RevivePopupDelay = 2;
    float StoreReappearDelay = 2;
    bool AllowTargetingBehind = false;
    float TowerClampOffset = 0.5f;
};

}  // namespace ombrik
