// How much of a crowd one sees: not what it costs, but how much of each unit's picture others cover. Whoever changes the
// size of units, or where they are drawn, looks here whether players still see who fights whom.

#include <benchmark/benchmark.h>

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "debug/scenes/BattleTrial.h"
#include "platform/core/Log.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/SceneDrawing.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {
namespace {

using Parts = std::vector<Ref<SpriteRenderer>>;

std::vector<Parts> BodiesOnTheField() {
    std::vector<Parts> bodies;
    for (const bool isAlly : {true, false}) {
        for (const auto& unit : TroopHelper::GetAllyTroops(isAlly)) {
            const auto body = unit->Owner()->Find("Tilt");
            if (body) bodies.push_back(body->GetComponentsInChildren<SpriteRenderer>());
        }
    }
    return bodies;
}

void Paint(const Parts& body, Color color) {
    MaterialProperties properties;
    properties.SetColor("_HitEffectColor", color);
    for (const auto& part : body) part->SetProperties(properties);
}

constexpr Color Seen{1, 0, 1, 1}, Other{0, 0, 1, 1};

int CountSeen() {
    SceneDrawing::DrawFrame();
    const Bitmap frame = Display::LastFrame();
    int count = 0;
    for (int y = 0; y < frame.Height(); ++y) {
        const std::uint8_t* pixel = frame.Row(y);
        for (int x = 0; x < frame.Width(); ++x, pixel += 4)
            count += pixel[0] > 200 && pixel[1] < 50 && pixel[2] > 200;
    }
    return count;
}

// The mean share of all pictures of units that lies below those of others. Afterwards the scene can't be used any more.
double CoveredShare() {
    const auto bodies = BodiesOnTheField();
    for (const auto& scene : Scenes::Loaded()) {
        for (const auto& root : scene->Roots()) {
            for (const auto& renderer : root->GetComponentsInChildren<Renderer>())
                renderer->SetEnabled(false);
        }
    }
    double sum = 0;
    int count = 0;
    const auto show = [](const Parts& body, bool isShown) {
        for (const auto& part : body) part->SetEnabled(isShown);
    };
    for (const Parts& body : bodies) Paint(body, Other);
    for (const Parts& body : bodies) {
        Paint(body, Seen);
        show(body, true);
        const int whole = CountSeen();
        for (const Parts& other : bodies) show(other, true);
        const int seen = CountSeen();
        for (const Parts& other : bodies) show(other, false);
        Paint(body, Other);
        if (whole == 0) continue;  // it hasn't come into the picture yet
        sum += 1 - static_cast<double>(seen) / whole;
        ++count;
    }
    return count > 0 ? sum / count : 0;
}

// After so many seconds of a battle of 40 against 20 on a screen of that height and 1080 pixels of width.
void CrowdOnTheScreen(benchmark::State& state) {
    double covered = 0;
    for (auto _ : state) {
        Engine::Reset();
        Log::SetPrintedLevel(LogLevel::Warning);
        Display::Open({.Width = 540, .Height = static_cast<int>(state.range(0)) / 2, .IsHeadless = true});
        BattleTrial::Prepare(
            {BattleText::Parse("12 Caveman, 10 BoneArcher, 8 Viking, 6 Ember, 4 Chompy | 8 BoneArcher, "
                               "8 InfectedRat, 4 ForestGolem"),
             7});
        const auto loading = Scenes::Load("Battle");
        for (int i = 0; i < 60 * state.range(1); ++i) Engine::Step(1.0 / 60);
        covered = CoveredShare();
        Engine::Reset();
        Display::Close();
    }
    state.counters["coveredPercent"] = covered * 100;
}
BENCHMARK(CrowdOnTheScreen)
    ->ArgsProduct({{1920, 2340}, {3, 5, 7, 9, 12}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace ombrik
