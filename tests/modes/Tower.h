#pragma once

#include "framework/Realtime.h"
#include "liveops/FeatureInstancesManager.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/session/NakamaManager.h"
#include "tests/Game.h"

namespace ombrik {

// An event of the tower, whatever the game server has today.
inline void OpenTower() {
    const auto features = NakamaManager::Instance()->FeatureInstancesManager();
    StepUntil([&] { return !features->GetLiveFeaturesDefinitions().empty(); });
    GetTowerModeService()->Activate({"tower", Realtime::UtcNow() + TimeSpan::FromDays(1)});
}

}  // namespace ombrik
