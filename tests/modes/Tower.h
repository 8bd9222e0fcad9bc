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

// The local game server has a tower event on 13 of 14 days. This sets its clock to such a day. It is none of the last two of
// a season either, on which runs earn nothing for that.
struct EventDay {
    EventDay() { SetDay(std::min(Today(), 11)); }
    ~EventDay() { LocalGameServer::GameTime = Clock::UtcNow; }
    static void EndEvent() { SetDay(13); }

private:
    static int Today() {
        return (Clock::UtcNow() - *DateTime::TryParseIso("2025-01-06T00:00:30Z")).Days() % 14;
    }
    static void SetDay(int day) {
        LocalGameServer::GameTime = [change = TimeSpan::FromDays(day - Today())] {
            return Clock::UtcNow() + change;
        };
    }
};

// Starts a tower event, whatever the local game server has today.
inline void OpenTower() {
    const auto features = NakamaManager::Instance()->FeatureInstancesManager();
    StepUntil([&] { return !features->GetLiveFeaturesDefinitions().empty(); });
    GetTowerModeService()->Activate({"tower", Realtime::UtcNow() + TimeSpan::FromDays(1)});
}

}  // namespace ombrik
