// How much of a crowd one sees: not what it costs, but how much of each unit's picture others cover. Whoever changes the
// size of units, or where they are drawn, looks here whether players still see who fights whom.

#include <benchmark/benchmark.h>

#include <algorithm>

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

struct Body {
    bool IsAlly;
    Parts Pictures;
};

std::vector<Body> BodiesOnTheField() {
    std::vector<Body> bodies;
    for (const bool isAlly : {true, false}) {
        for (const auto& unit : TroopHelper::GetAllyTroops(isAlly)) {
            const auto body = unit->Owner()->Find("Tilt");
            if (body) bodies.push_back({isAlly, body->GetComponentsInChildren<SpriteRenderer>()});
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

struct Covered {
    double All, Enemies;
};
// The mean shares of the pictures of units that lie below those of others. Afterwards the scene can't be used any more.
Covered CoveredShares() {
    const auto bodies = BodiesOnTheField();
    for (const auto& scene : Scenes::Loaded()) {
        for (const auto& root : scene->Roots()) {
            for (const auto& renderer : root->GetComponentsInChildren<Renderer>())
                renderer->SetEnabled(false);
        }
    }
    double sums[2]{};  // of enemies and allies
    int counts[2]{};
    const auto show = [](const Parts& body, bool isShown) {
        for (const auto& part : body) part->SetEnabled(isShown);
    };
    for (const auto& [isAlly, body] : bodies) Paint(body, Other);
    for (const auto& [isAlly, body] : bodies) {
        Paint(body, Seen);
        show(body, true);
        const int whole = CountSeen();
        for (const Body& other : bodies) show(other.Pictures, true);
        const int seen = CountSeen();
        for (const Body& other : bodies) show(other.Pictures, false);
        Paint(body, Other);
        if (whole == 0) continue;  // it hasn't come into the picture yet
        sums[isAlly] += 1 - static_cast<double>(seen) / whole;
        ++counts[isAlly];
    }
    return {(sums[0] + sums[1]) / std::max(counts[0] + counts[1], 1), sums[0] / std::max(counts[0], 1)};
}

// After so many seconds of a battle of 40 against 20 on a screen of that height and 1080 pixels of width.
void CrowdOnTheScreen(benchmark::State& state, const char* armies) {
    Covered covered{};
    for (auto _ : state) {
        Engine::Reset();
        Log::SetPrintedLevel(LogLevel::Warning);
        Display::Open({.Width = 540, .Height = static_cast<int>(state.range(0)) / 2, .IsHeadless = true});
        BattleTrial::Prepare({BattleText::Parse(armies), 7});
        const auto loading = Scenes::Load("Battle");
        for (int i = 0; i < 60 * state.range(1); ++i) Engine::Step(1.0 / 60);
        covered = CoveredShares();
        Engine::Reset();
        Display::Close();
    }
    state.counters["coveredPercent"] = covered.All * 100;
    state.counters["enemiesPercent"] = covered.Enemies * 100;
}
BENCHMARK_CAPTURE(CrowdOnTheScreen, Mixed,
                  "12 Caveman, 10 BoneArcher, 8 Viking, 6 Ember, 4 Chompy | 8 BoneArcher, 8 InfectedRat, "
                  "4 ForestGolem")
    ->ArgsProduct({{1920, 2340}, {3, 5, 7, 9, 12}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(CrowdOnTheScreen, Great,
                  "10 Anubis, 10 ForestGolem, 10 Tribe, 10 Caveman | 8 InfectedRat, 6 Viking, 6 Caveman")
    ->ArgsProduct({{1920, 2340}, {5, 7, 9, 12}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
}  // namespace ombrik
