// The cost of a usual run, in the middle of its first fight.

#include <benchmark/benchmark.h>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "benchmarks/Lobby.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "items/balancing/Components.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "progression/quests/ActivityService.h"
#include "run/shop/PurchaseShopController.h"

namespace ombrik {
namespace {

// A new player is in the first run at once. Twenty units on each side fight without dying.
void BeginFight() {
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    PassUntil([] { return GameStateManager::Instance() && PurchaseShopController::IsStoreFullyOpen(); });
    PurchaseShopController::OpenShop()->Close(true);
    PassUntil([] { return IsInCombat(); });
    const auto fighter = Assets::Load<ScriptableTroop>("battle/troops/Caveman");
    const float middle = CameraManager2D::Instance()->Owner()->Position().X;
    for (int i = 0; i < 40; ++i) {
        const bool isAlly = i % 2 == 0;
        const Vec3 place{middle + (isAlly ? -1.0f : 1.0f), -0.9f + 0.045f * static_cast<float>(i), 0};
        const auto unit =
            fighter->InstantiateAndInitializeTroop(isAlly, 100, 1, 1, SuperHyperTier::None, place);
        unit->HealthController->Initialize(1e6);
    }
    Pass(120);
}

// Goals: what lies over the fight costs at most half as much as the fight itself, and quests that count a
// kill in every third frame cost nothing measurable.
void CombatFrameOfARun(benchmark::State& state) {
    const bool showsAll = state.range(0) != 0;
    const NewInstallation installation;
    Display::Open({.IsHeadless = true});
    BeginFight();
    if (!showsAll) {
        UIManager::Instance()->GetScreen<GameplayScreen>()->Owner()->SetActive(false);
        for (const bool isAlly : {true, false}) {
            for (const auto& unit : TroopHelper::GetAllyTroops(isAlly)) {
                if (const auto bar = unit->HealthController->HealthBar()) bar->Owner()->SetActive(false);
            }
        }
    }

    const bool hasQuests = state.range(0) == 2;
    if (hasQuests) GetActivityService()->EnableQuests();
    NotificationEventData kill;
    kill.SetValue("type", TroopCategory::Grunt);
    const double start = CpuTime();
    int frame = 0;
    for (auto _ : state) {
        Engine::Step(1.0 / 60);
        if (++frame % 3 == 0) GetNotificationService()->Notify(NotificationGameplay::EntityKilled, kill);
    }
    const double cost = (CpuTime() - start) / static_cast<double>(state.iterations());
    static double costWithout = 0;
    if (!showsAll) costWithout = cost;
    if (costWithout > 0) state.counters["toOneWithout"] = cost / costWithout;
}
BENCHMARK(CombatFrameOfARun)->ArgName("hud")->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace ombrik
