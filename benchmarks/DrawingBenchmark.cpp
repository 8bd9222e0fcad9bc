#include <benchmark/benchmark.h>

#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {
namespace {

// A full battle in memory, without a graphics card: units that move and turn a little, each sixth with a
// number over it. At 300 a frame has to stay below the 16 ms of 60 frames a second.
void DrawBattle(benchmark::State& state) {
    Engine::Reset();
    Display::Open({.IsHeadless = true});
    SceneObject::Create("Camera")->AddComponent<Camera>()->SetOrthographicSize(9);
    const auto unit = Sprite::FromSvg(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="80" height="80">
           <circle cx="40" cy="40" r="36" fill="#6fce3f" stroke="#2b1a3f" stroke-width="6"/></svg>)");
    std::vector<Ref<SceneObject>> units;
    for (int i = 0; i < state.range(0); ++i) {
        const auto renderer = SceneObject::Create("Unit")->AddComponent<SpriteRenderer>();
        renderer->SetSprite(unit.get());
        renderer->Owner()->SetPosition({float(i * 37 % 100) / 10 - 5, float(i * 61 % 170) / 10 - 8.5f, 0});
        units.push_back(renderer->Owner());
        if (i % 6 != 0) continue;
        const auto text = SceneObject::Create("Number", units.back())->AddComponent<WorldText>();
        text->SetText(std::to_string(i) + "K");
    }
    float angle = 0;
    for (auto _ : state) {
        angle += 0.5f;
        for (const auto& each : units) each->SetRotation(Quaternion::FromEuler({0, 0, angle}));
        Engine::Step(0.016);
    }
    Engine::Reset();
    Display::Close();
}
BENCHMARK(DrawBattle)->Arg(75)->Arg(300)->Arg(1200)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
}  // namespace ombrik
