// A lesson's veil blends every pixel of the screen once more. That may take a frame of the lobby 1.7 times as long without a
// graphics card; what the lesson does besides hardly counts. Forty lessons that wait may take it 1.05 times as long.

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "benchmarks/Lobby.h"
#include "common/names/ItemNames.h"
#include "platform/content/Assets.h"
#include "platform/content/TemplateReader.h"
#include "platform/scene/SceneObject.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/TutorialSystemSO.h"
#include "tutorial/pointing/TutorialTargetRegistry.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {
namespace {

// Sets up one lesson and then switches it on and off in turn within each iteration, so that a
// machine that slows down or speeds up affects both sums alike.
void LobbyWithALesson(benchmark::State& state) {
    const NewInstallation installation;
    // The display comes after the installation, whose destructor closes it again, and before the
    // lobby, whose frames are then drawn in memory.
    Display::Open({.IsHeadless = true});
    EnterLobby();
    const auto lesson = TutorialUISystem::Instance();
    // The button is looked up by name in the registry, which is why the lobby has to be open by
    // now.
    const auto fight = TutorialTargetRegistry::Instance()->GetTarget("UIMenu_FightButton");
    lesson->Highlight({fight});
    lesson->ShowFinger({.Type = FingerType::Click, .IsAttached = true}, fight);
    lesson->Say(ItemNames::GearCaveman, "Into the fight!", {.Button = ButtonOption{"l_ok"}});
    Pass(60);

    double with = 0, without = 0;
    for (auto _ : state) {
        lesson->Owner()->SetActive(true);
        with += SecondsFor(20);
        // SecondsFor runs two frames before it starts its clock, so the switching itself stays out
        // of the sums.
        lesson->Owner()->SetActive(false);
        without += SecondsFor(20);
    }
    // Each sum covers 15 times 20 frames. With 0.51 seconds against 0.30 the ratio is 1.7. The
    // time the benchmark prints contains both halves, so this counter is what to read.
    state.counters["ratio"] = with / without;
}
BENCHMARK(LobbyWithALesson)->Unit(benchmark::kMillisecond)->Iterations(15);

void LobbyWithWaitingLessons(benchmark::State& state) {
    const NewInstallation installation;
    Display::Open({.IsHeadless = true});
    EnterLobby();
    const auto settings = Assets::Create<TutorialSystemSO>();
    std::vector<std::unique_ptr<SceneObject>> lessons;
    // Each entry is a piece of JSON: an object where the handler takes settings, a bare string
    // where it doesn't. By id % 4 each of them serves ten of the forty lessons.
    const char* handlers[] = {R"({"PlayAfterFeatureUnlock": "Never"})",
                              R"({"PlayLevelTutorialHandler": {"level": 3, "triggerGameState": "Store"}})",
                              R"("ChainedOfferHandler")", R"("TrainingDummyHandler")"};
    for (int id = 0; id < 40; ++id) {
        // Doubled braces come out as single ones. The two plain pairs take the name of the id and
        // the handler.
        const std::string lesson = fmt::format(
            R"({{"Tutorial": {{"id": "{}", "version": "1.0", "handler": {}, "steps": ["Checkpoint"]}}}})",
            NameOf(static_cast<TutorialId>(id)), handlers[id % 4]);
        // The vector owns the lessons, while the settings get only their Tutorial components. It
        // therefore has to live as long as the system works with them.
        lessons.push_back(TemplateReader().Read(Json::Parse(lesson), "Lesson"));
        settings->Add(lessons.back()->GetComponent<Tutorial>());
    }
    const auto system = TutorialSystem::Instance();
    double with = 0, without = 0;
    for (auto _ : state) {
        system->Initialize(settings);
        // With fewer than forty current lessons the ratio would look better than it is, so the run
        // is reported as failed.
        if (system->GetCurrentTutorialsIds().size() != 40) state.SkipWithError("Some lessons don't wait.");
        with += SecondsFor(20);
        // Ends the lessons before the comparison is measured. The next iteration initializes them
        // again.
        system->End();
        without += SecondsFor(20);
    }
    state.counters["ratio"] = with / without;
}
BENCHMARK(LobbyWithWaitingLessons)->Unit(benchmark::kMillisecond)->Iterations(40);

}  // namespace
}  // namespace ombrik
