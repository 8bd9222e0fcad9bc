// What the core costs. Compare the rows of one run: times of different machines say nothing.

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

#include "common/pooling/PoolSystem.h"
#include "platform/content/Assets.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "tests/Content.h"

namespace ombrik {

// Update does next to nothing, so the benchmarks below measure the calling, copying and destroying
// around a component rather than its work.
class Counter : public Component {
    DESCRIBED_CLASS(Counter, Component)
public:
    void Update() override { ++_count; }

private:
    int _count = 0;
    // No code here assigns it. It stands beside the count in DESCRIBE as a described field of
    // another kind.
    Ref<Counter> _next;
};
DESCRIBE(Counter, _count, _next)

namespace {

// The same objects, called without an engine: what 10,000 updates cost at least. The engine aims at less than twice.
void PlainLoop(benchmark::State& state) {
    // Held by the base class, so that each Update goes through a virtual call.
    std::vector<std::unique_ptr<Component>> counters;
    for (int i = 0; i < state.range(0); ++i) counters.push_back(std::make_unique<Counter>());
    for (auto _ : state) {
        for (const auto& counter : counters) counter->Update();
    }
    // Turns the result into items per second, which lets the rows of 1,000 and of 10,000 be
    // compared.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(PlainLoop)->Arg(1000)->Arg(10000);

void UpdateComponents(benchmark::State& state) {
    Engine::Reset();
    for (int i = 0; i < state.range(0); ++i) SceneObject::Create("counter")->AddComponent<Counter>();
    // One frame before the timing, so that what new components need in their first frame doesn't
    // count.
    Engine::Step(0);
    for (auto _ : state) Engine::Step(0);
    state.SetItemsProcessed(state.iterations() * state.range(0));
    Engine::Reset();
}
BENCHMARK(UpdateComponents)->Arg(1000)->Arg(10000);

void CopyTemplateOfTenObjects(benchmark::State& state) {
    Engine::Reset();
    const auto root = SceneObject::Create("root");
    // Switched off before any Counter is added, so no component of the template is added to an
    // active root.
    root->SetActive(false);
    root->AddComponent<Counter>();
    // The root and nine parts make ten objects with a Counter each. An item below is a whole
    // template: with 100, an iteration copies 1,000 objects and reports 100 items.
    for (int i = 0; i < 9; ++i) SceneObject::Create("part", root)->AddComponent<Counter>();
    for (auto _ : state) {
        for (int i = 0; i < state.range(0); ++i) Instantiate(root);
        state.PauseTiming();
        // The copies are cleared away while the clock stands. The template was created first after
        // the reset, so removing roots from the back until one remains spares it. DestroyNow has
        // to shorten the list at once, or this loop wouldn't end.
        const auto scene = Scenes::Active();
        while (scene->Roots().size() > 1) DestroyNow(scene->Roots().back().get());
        Engine::Step(0);
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    Engine::Reset();
}
BENCHMARK(CopyTemplateOfTenObjects)->Arg(100)->Arg(1000);

void DestroyInOneFrame(benchmark::State& state) {
    Engine::Reset();
    for (auto _ : state) {
        state.PauseTiming();
        for (int i = 0; i < state.range(0); ++i) SceneObject::Create("object")->AddComponent<Counter>();
        Engine::Step(0);
        // Asking for the destruction isn't timed, nor is the creation above. Only the Step after
        // ResumeTiming is.
        for (const auto& root : Scenes::Active()->Roots()) Destroy(root.get());
        state.ResumeTiming();
        Engine::Step(0);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    Engine::Reset();
}
BENCHMARK(DestroyInOneFrame)->Arg(1000)->Arg(16000);

// So many projectiles are shot and come back in each frame.
void PooledProjectiles(benchmark::State& state) {
    Engine::Reset();
    SceneObject::Create("pools")->AddComponent<PoolSystem>();
    const auto holder = SceneObject::Create("templates");
    // The holder is inactive and the arrow becomes its child, so the template itself doesn't take
    // part in the frames.
    holder->SetActive(false);
    const auto arrow =
        MakeObject(R"({"name": "Arrow", "SpriteRenderer": {}, "Rigidbody": {}, "CircleCollider": {}})");
    arrow->AddComponent<Counter>();
    arrow->SetParent(holder);
    PoolSystem::CreatePool(arrow, static_cast<int>(state.range(0)));
    for (auto _ : state) {
        // Every arrow goes back before the Step, so no arrow is out during the frame, and the next
        // iteration finds the pool as this one did.
        for (int i = 0; i < state.range(0); ++i) PoolSystem::Spawn(arrow);
        PoolSystem::DespawnAll();
        Engine::Step(0);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    Engine::Reset();
}
BENCHMARK(PooledProjectiles)->Arg(10)->Arg(100)->Arg(1000);

Task<> WaitAFrame() { co_await tasks::NextFrame(); }

void TasksThatWaitAFrame(benchmark::State& state) {
    Engine::Reset();
    for (auto _ : state) {
        // Each call runs up to its co_await and is left to itself by Forget. The Step provides the
        // frame they wait for, so both the start and the resumption are timed.
        for (int i = 0; i < state.range(0); ++i) WaitAFrame().Forget();
        Engine::Step(0);
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
    Engine::Reset();
}
BENCHMARK(TasksThatWaitAFrame)->Arg(1000)->Arg(10000);

void LoadAllAssets(benchmark::State& state) {
    std::size_t count = 0;
    for (auto _ : state) {
        // Without this, later rounds could find what the first one has loaded.
        Assets::Reset();
        for (const std::string& path : Assets::List("")) {
            if (!path.starts_with("scenes/")) benchmark::DoNotOptimize(Assets::LoadObject(path, ""));
            ++count;
        }
    }
    // The count already runs over all iterations, so it isn't multiplied by them as in the other
    // benchmarks.
    state.SetItemsProcessed(static_cast<std::int64_t>(count));
}
BENCHMARK(LoadAllAssets);

}  // namespace
}  // namespace ombrik
