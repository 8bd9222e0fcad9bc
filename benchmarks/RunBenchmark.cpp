// The cost of a usual run, in the middle of its first fight.

#include <benchmark/benchmark.h>

#include <chrono>
#include <ctime>
#include <filesystem>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "items/balancing/Components.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "progression/quests/ActivityService.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 60;

template <class Condition>
void StepUntil(Condition condition) {
    for (int i = 0; i < 3000 && !condition(); ++i) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(Frame);
    }
    if (!condition()) throw Error("The run doesn't go on.");
}

// A new player is in the first run at once. Twenty units on each side fight without dying.
void BeginFight() {
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    StepUntil([] { return GameStateManager::Instance() && PurchaseShopController::IsStoreFullyOpen(); });
    PurchaseShopController::OpenShop()->Close(true);
    StepUntil([] { return IsInCombat(); });
    const auto fighter = Assets::Load<ScriptableTroop>("battle/troops/Caveman");
    const float middle = CameraManager2D::Instance()->Owner()->Position().X;
    for (int i = 0; i < 40; ++i) {
        const bool isAlly = i % 2 == 0;
        const Vec3 place{middle + (isAlly ? -1.0f : 1.0f), -0.9f + 0.045f * static_cast<float>(i), 0};
        const auto unit =
            fighter->InstantiateAndInitializeTroop(isAlly, 100, 1, 1, SuperHyperTier::None, place);
        unit->HealthController->Initialize(1e6);
    }
    for (int i = 0; i < 120; ++i) Engine::Step(Frame);
}

// Goals: what lies over the fight costs at most half as much as the fight itself, and quests that count a
// kill in every third frame cost nothing measurable.
void CombatFrameOfARun(benchmark::State& state) {
    const bool showsAll = state.range(0) != 0;
    const auto data = std::filesystem::temp_directory_path() / "ombrik-run-benchmark";
    std::filesystem::remove_all(data);
    Engine::Reset();
    Files::SetDataFolder(data);
    Preferences::Reload();
    Log::SetPrintedLevel(LogLevel::Warning);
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
    const std::clock_t start = std::clock();  // processor time of all threads; others hardly change it
    int frame = 0;
    for (auto _ : state) {
        Engine::Step(Frame);
        if (++frame % 3 == 0) GetNotificationService()->Notify(NotificationGameplay::EntityKilled, kill);
    }
    const double cost = static_cast<double>(std::clock() - start) / static_cast<double>(state.iterations());
    static double costWithout = 0;
    if (!showsAll) costWithout = cost;
    if (costWithout > 0) state.counters["toOneWithout"] = cost / costWithout;
    Engine::Reset();
    Display::Close();
    std::filesystem::remove_all(data);
}
BENCHMARK(CombatFrameOfARun)->ArgName("hud")->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace ombrik
