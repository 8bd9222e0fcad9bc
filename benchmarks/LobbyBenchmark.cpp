// What the pages of the lobby cost when they open, on an account that has all of them and a hundred gears.

#include <benchmark/benchmark.h>

#include "battlefield/stage/GameStateManager.h"
#include "benchmarks/CpuTime.h"
#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/definitions/ScriptableGear.h"
#include "items/gears/GearService.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 60;

template <class Condition>
void StepUntil(Condition condition) {
    for (int i = 0; i < 10'000 && !condition(); ++i) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(Frame);
    }
    if (!condition()) throw Error("The lobby doesn't open.");
}

void OpenLobby() {
    Engine::Reset();
    Log::SetPrintedLevel(LogLevel::Exception);
    Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-lobby-benchmark");
    Files::DeleteFolder("");
    constexpr std::int64_t day = 1'773'144'000;  // a day on which the tower is open
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(day); });
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    StepUntil([] { return GameStateManager::Instance(); });
    GetData<GameParams>()->AnalyticsTracking = 13;
    GetData<GameVariables>()->FirstTutorial = true;
    const auto& kinds = GetGearService()->GearSettings;
    for (std::size_t i = 0; i < 100; ++i) {
        const auto gear = std::make_shared<GearSerializer>();
        gear->Id = static_cast<int>(kinds[i % kinds.size()]->Id);
        gear->Level = gear->Rank = 1;
        GetData<GearData>()->Add(gear);
    }
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
    StepUntil([] { return !GameStateManager::Instance(); });
    StepUntil([] { return GetOpenMainMenu() && GetTowerModeService()->IsActive(); });
    for (int frame = 0; frame < 600; ++frame) Engine::Step(Frame);  // until the lobby has presented all news
}

// Goal: the tower's page takes at most twice as long as the deck.
void PageOpens(benchmark::State& state) {
    OpenLobby();
    const TabId page = state.range(0) == 0 ? TabId::Deck : TabId::TowerMode;
    double seconds = 0;
    for (auto _ : state) {
        const double start = CpuTime();
        GetOpenMainMenu()->SimulateClickOnTab(page, true);
        Engine::Step(Frame);
        seconds += CpuTime() - start;
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
        for (int frame = 0; frame < 30; ++frame) Engine::Step(Frame);
    }
    const double cost = seconds / static_cast<double>(state.iterations());
    static double costOfDeck = 0;
    if (page == TabId::Deck) costOfDeck = cost;
    state.counters["milliseconds"] = cost * 1000;
    if (costOfDeck > 0) state.counters["toOneOfDeck"] = cost / costOfDeck;
    Engine::Reset();
    Files::DeleteFolder("");
}
BENCHMARK(PageOpens)->ArgName("tower")->Arg(0)->Arg(1)->Iterations(50)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace ombrik
