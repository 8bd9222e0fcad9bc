// What it costs to own much. With 3,000 gears, loading and a coin that arrives may take 12 times as long as with 300, and
// an idle frame as long as with 30. A question for damage may take 3 times as long as its bare formula.

#include <benchmark/benchmark.h>

#include "framework/screens/MainMenuScreen.h"
#include "items/balancing/DataProvider.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"

namespace ombrik {
namespace {

// In the Treasury, on the page of the gears.
class Collector {
public:
    explicit Collector(std::int64_t gears) {
        Engine::Reset();
        Log::SetPrintedLevel(LogLevel::Exception);
        Files::SetDataFolder(std::filesystem::temp_directory_path() / "ombrik-items-benchmark");
        Files::DeleteFolder("");
        Scenes::Load("Treasury");
        while (!GetOpenMainMenu()) Step();
        for (int frame = 0; frame < 100; ++frame) Step();  // the first gears come

        const auto save = GetData<GearData>();
        const auto& kinds = GetGearService()->GearSettings;
        while (std::ssize(save->Gears) < gears) {
            const auto gear = std::make_shared<GearSerializer>();
            gear->Id = static_cast<int>(kinds[save->Gears.size() % kinds.size()]->Id);
            gear->Level = gear->Rank = 1;
            save->Add(gear);
        }
        Load();
        GetOpenMainMenu()->SimulateClickOnTab(TabId::CustomGears, false);
        for (int frame = 0; frame < 300; ++frame) Step();  // until all is saved
    }
    ~Collector() {
        Engine::Reset();
        Files::DeleteFolder("");
    }

    static void Load() { GetGearService()->OnBeforeSceneLoadAsync("").Forget(); }

private:
    static void Step() {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(1.0 / 60);
    }
};

void ItemsLoad(benchmark::State& state) {
    const Collector collector(state.range(0));
    for (auto _ : state) Collector::Load();
}
BENCHMARK(ItemsLoad)->Arg(300)->Arg(3000);

void ItemsCoinArrives(benchmark::State& state) {
    const Collector collector(state.range(0));
    for (auto _ : state) GetWallet()->Add(ItemNames::BlueCoins, 1);
}
BENCHMARK(ItemsCoinArrives)->Arg(300)->Arg(3000);

void ItemsIdleFrame(benchmark::State& state) {
    const Collector collector(state.range(0));
    for (auto _ : state) Engine::Step(1.0 / 60);
}
BENCHMARK(ItemsIdleFrame)->Arg(30)->Arg(3000);

void ItemsDamageFormula(benchmark::State& state) {
    float budget = 10, share = 0.2f, score = 1;
    double power = 1000;
    for (auto _ : state) {
        benchmark::DoNotOptimize(budget);
        benchmark::DoNotOptimize(share);
        benchmark::DoNotOptimize(score);
        benchmark::DoNotOptimize(power);
        benchmark::DoNotOptimize(Round(Round(Round(power / budget * 10) * share) / score));
    }
}
BENCHMARK(ItemsDamageFormula);

void ItemsDamage(benchmark::State& state) {
    const Collector collector(0);
    const EntityDataProvider& gears = GetDataProvider()->Gears();
    double power = 1000;
    for (auto _ : state) {
        benchmark::DoNotOptimize(power);
        benchmark::DoNotOptimize(gears.GetDamage(ItemNames::GearViking, power));
    }
}
BENCHMARK(ItemsDamage);

}  // namespace
}  // namespace ombrik
