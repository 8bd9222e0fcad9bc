// A frame of the skill tree costs the same wherever the player stands.

#include <benchmark/benchmark.h>

#include "benchmarks/Collector.h"
#include "collection/skilltree/SkillTreeManager.h"
#include "framework/widgets/ScrollVerticalLayout.h"
#include "platform/content/Assets.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {
namespace {

void SkillTreeAtRow(benchmark::State& state) {
    const Collector account(8);
    Instantiate(Assets::Load<SceneObject>("collection/SkillTree"));
    const auto page = Instantiate(Assets::Load<SceneObject>("collection/SkillTreePage"),
                                  GetOpenMainMenu()->Owner()->Parent());
    page->GetComponent<Screen>()->Open();
    Engine::Step(1.0 / 60);  // the page's first frame goes to where the player stands
    const auto rows = page->GetComponentInChildren<ScrollVerticalLayout>();
    const auto row = static_cast<float>(state.range(0));
    for (auto _ : state) {
        rows->ScrollRect()->SetVerticalNormalizedPosition(row / static_cast<float>(rows->Size() - 1));
        Engine::Step(1.0 / 60);
    }
    if (!rows->IsShowed(static_cast<int>(row))) state.SkipWithError("The row is not in sight.");
}
BENCHMARK(SkillTreeAtRow)->Arg(1)->Arg(140)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
