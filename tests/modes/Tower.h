#pragma once

#include "framework/Realtime.h"
#include "liveops/FeatureInstancesManager.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "server_client/local/LocalGameServer.h"
#include "tests/Game.h"

namespace ombrik {

// The local game server has a tower event on 13 of 14 days. This sets the clock to such a day.
struct EventDay {
    EventDay() {
        const TimeSpan passed = Clock::UtcNow() - *DateTime::TryParseIso("2025-01-06T00:00:30Z");
        const bool isBetween = passed.Days() % 14 > 11;
        LocalGameServer::GameTime = [isBetween] {
            return Clock::UtcNow() + TimeSpan::FromDays(isBetween ? 3 : 0);
        };
    }
    ~EventDay() { LocalGameServer::GameTime = Clock::UtcNow; }
};

// Starts a tower event, whatever the local game server has today.
inline void OpenTower() {
    const auto features = NakamaManager::Instance()->FeatureInstancesManager();
    StepUntil([&] { return !features->GetLiveFeaturesDefinitions().empty(); });
    GetTowerModeService()->Activate({"tower", Realtime::UtcNow() + TimeSpan::FromDays(1)});
}

}  // namespace ombrik
