/*
 * Times one engine step of a scroll view whose grid has five columns, for 100 to 100,000 elements.
 * The grid gets one function that makes a cell and one that writes an element's index into it; the
 * loop then moves the view and steps the engine, and starts again at the top after the end.
 */
#include <benchmark/benchmark.h>

#include "framework/widgets/ScrollGrid.h"
#include "platform/content/Assets.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

// A frame of scrolling, half a row at a time. It costs the same for any number of elements, because only
// those near the view have cells.
void ScrollingGrid(benchmark::State& state) {
    Engine::Reset();
    Display::SetSize(1080, 1920);
    const auto view = MakeObject(R"({"Canvas": {}, "children": [{
        "rect": "960x1500", "ScrollRect": {}, "Mask": {},
        "ScrollGrid": {"cellSize": [176, 176], "spacing": [16, 16], "constraintCount": 5},
        "children": [{"name": "Content", "rect": "top 960x100 pivot 0.5,1"}]
    }]})");
    const auto grid = view->GetComponentInChildren<ScrollGrid>();
    const auto cell = Assets::Load<SceneObject>("gallery/Cell");
    grid->Initialize<RectTransform>(
        static_cast<int>(state.range(0)),
        [&](Ref<SceneObject> parent) { return Instantiate(cell, parent)->GetComponent<RectTransform>(); },
        [](RectTransform& shown, int index) {
            shown.Owner()->GetComponentInChildren<Text>(true)->SetText(std::to_string(index));
        });

    const auto scroll = grid->ScrollRect();
    const float end = scroll->Content()->Height() - scroll->Viewport()->Height();
    float position = 0;
    for (auto _ : state) {
        // A row takes 176 and 16 of spacing, 192 together, so 96 is half a row. The normalized
        // position is 1 at the top and 0 at the bottom, hence the subtraction.
        position = position < end ? position + 96 : 0;
        scroll->SetVerticalNormalizedPosition(1 - position / end);
        Engine::Step(1 / 60.0);
    }
    // Shows how many cells there are, to compare with the number of elements.
    state.counters["cells"] = scroll->Content()->Owner()->ChildCount();
    Engine::Reset();
}
BENCHMARK(ScrollingGrid)->Arg(100)->Arg(1000)->Arg(10000)->Arg(100000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
