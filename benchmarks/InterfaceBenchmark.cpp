/*
 * Measures what a nested list of pictures costs the layout and the search for what lies below a
 * pointer. MakeList resets the engine, builds the list and runs one frame, so that each benchmark
 * starts from a list that has been through a frame. The timed loops then call the layout or the
 * event system directly, without engine frames. Each benchmark resets the engine at its end, as
 * the scene is shared by the whole process.
 */
#include <benchmark/benchmark.h>

#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik {
namespace {

// A column with that many rows, each a picture and a column of two.
Ref<SceneObject> MakeList(int rows) {
    Engine::Reset();
    const auto canvas = SceneObject::Create("Canvas")->AddComponent<Canvas>();
    const auto list = SceneObject::Create("List", canvas->Owner())->AddComponent<VerticalLayoutGroup>();
    // A row makes five objects: itself, the icon, the column and two cells. With canvas and list,
    // 1,000 rows come to 5,002 objects.
    for (int i = 0; i < rows; ++i) {
        const auto row = SceneObject::Create("Row", list->Owner())->AddComponent<HorizontalLayoutGroup>();
        SceneObject::Create("Icon", row->Owner())->AddComponent<Image>();
        const auto column = SceneObject::Create("Column", row->Owner())->AddComponent<VerticalLayoutGroup>();
        for (int j = 0; j < 2; ++j) SceneObject::Create("Cell", column->Owner())->AddComponent<Image>();
    }
    Engine::Step(0.02);
    return list->Owner();
}

void LayoutAfterAChange(benchmark::State& state) {
    const auto list = MakeList(int(state.range(0)));
    for (auto _ : state) {
        list->GetComponent<VerticalLayoutGroup>()->SetSpacing(float(state.iterations() % 2));
        Layout::Update();
    }
    Engine::Reset();
}
BENCHMARK(LayoutAfterAChange)->Arg(100)->Arg(1000);

void LayoutWithoutAChange(benchmark::State& state) {
    MakeList(int(state.range(0)));
    // Nothing touches the list between the rounds, so this is the price of asking for a layout at
    // all.
    for (auto _ : state) Layout::Update();
    Engine::Reset();
}
BENCHMARK(LayoutWithoutAChange)->Arg(100)->Arg(1000);

void PointerOverTheList(benchmark::State& state) {
    MakeList(int(state.range(0)));
    // The point stays the same, so only the number of rows differs between the results.
    // DoNotOptimize keeps the compiler from dropping the unused answer.
    for (auto _ : state) benchmark::DoNotOptimize(EventSystem::RaycastAll({100, 100}));
    Engine::Reset();
}
BENCHMARK(PointerOverTheList)->Arg(100)->Arg(1000);

}  // namespace
}  // namespace ombrik
