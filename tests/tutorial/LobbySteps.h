#pragma once

#include <string>

#include "battlefield/stage/GameStateManager.h"
#include "framework/screens/MainMenuScreen.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "tests/Content.h"
#include "tests/Game.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

// The lobby of somebody who has won some levels. Lessons come only when a test plays their steps.
class LobbyStepsTest : public GameTest {
protected:
    explicit LobbyStepsTest(int level = 3) {
        GetData<GameParams>()->AnalyticsTracking = level;
        GetData<GameVariables>()->FirstTutorial = true;
        GetData<GameParams>()->Save();
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        StepUntil([] { return !GameStateManager::Instance(); });
        const bool isReady = StepUntil([] {
            return GameStateManager::Instance() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
        });
        if (!isReady) throw Error("There is no lobby.");
        system = TutorialSystem::Instance();
        log.Clear();
    }

    // Begins with steps as content writes them: Begin(R"(["Checkpoint"])").
    void Begin(const std::string& steps) {
        const auto lesson = MakeObject(R"({"Tutorial": {"steps": )" + steps + "}}")->GetComponent<Tutorial>();
        lesson->Initialize(system, TutorialStatus::Unstarted, nullptr, nullptr, nullptr);
        _lesson = lesson;
        _run = system->StartRoutine(lesson->Launch(0));
    }
    bool IsOver() const { return !_run.IsRunning(); }
    // To the end.
    void Play(const std::string& steps) {
        Begin(steps);
        EXPECT_TRUE(StepUntil([&] { return IsOver(); })) << steps;
    }
    void BreakOff() {
        _run.Stop();
        _lesson->CleanUp(*system);
    }

    Ref<TutorialSystem> system;

private:
    Ref<Tutorial> _lesson;
    RoutineHandle _run;
};

}  // namespace ombrik
