// A frame of the lobby with all that a lesson lays over it may take 1.1 times as long as one without.

#include <benchmark/benchmark.h>

#include "benchmarks/Collector.h"
#include "collection/gears/GearView.h"
#include "platform/content/Assets.h"
#include "platform/draw/Display.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {
namespace {

void FrameWithALesson(benchmark::State& state) {
    Engine::Reset();
    Display::Open({.IsHeadless = true});
    {
        const Collector collector(30);
        const auto lesson =
            Instantiate(Assets::Load<SceneObject>("tutorial/Overlay"))->GetComponent<TutorialUISystem>();
        if (state.range(0) == 1) {
            const auto card = GetOpenMainMenu()->Owner()->GetComponentInChildren<GearView>()->Owner();
            lesson->Highlight({card});
            lesson->ShowFinger({.Type = FingerType::Click, .IsAttached = true}, card);
            lesson->Say(ItemNames::GearCaveman, "This one is new!", {.Button = ButtonOption{"l_ok"}});
        }
        for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 60);
        for (auto _ : state) Engine::Step(1.0 / 60);
    }
    Display::Close();
}
BENCHMARK(FrameWithALesson)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->UseRealTime();

}  // namespace
}  // namespace ombrik
