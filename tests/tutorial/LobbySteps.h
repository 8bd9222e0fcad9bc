/*
 * Brings the game into a fresh lobby and lets tests run tutorial steps there, one lesson at a time
 * and straight from JSON. Begin builds a Tutorial from the steps, gives it empty callbacks and
 * starts its routine on the current TutorialSystem; Play also waits for the end, and BreakOff
 * stops the lesson midway. The members keep just the latest lesson and its routine, so questions
 * about them make sense only after a Begin.
 */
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

// The lobby with a player who has won some levels. There are no lessons, except for the steps that a test plays.
class LobbyStepsTest : public GameTest {
protected:
    explicit LobbyStepsTest(int level = 3) {
        GetData<GameParams>()->AnalyticsTracking = level;
        GetData<GameVariables>()->FirstTutorial = true;
        GetData<GameParams>()->Save();
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        // The old manager must go first. Otherwise the next wait could be satisfied by the lobby
        // from before the restart.
        StepUntil([] { return !GameStateManager::Instance(); });
        const bool isReady = StepUntil([] {
            return GameStateManager::Instance() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
        });
        if (!isReady) throw Error("There is no lobby.");
        system = TutorialSystem::Instance();
        log.Clear();
    }

    // Starts steps that are written like in content: Begin(R"(["Checkpoint"])").
    void Begin(const std::string& steps) {
        Begin(MakeObject(R"({"Tutorial": {"steps": )" + steps + "}}")->GetComponent<Tutorial>());
    }
    void Begin(const Ref<Tutorial>& lesson) {
        lesson->Initialize(
            system, TutorialStatus::Unstarted, [] {}, [] {}, [] {});
        _lesson = lesson;
        _run = system->StartRoutine(lesson->Launch(0));
    }
    bool IsOver() const { return !_run.IsRunning(); }
    std::string CurrentStep() const {
        return _lesson->Steps().at(static_cast<std::size_t>(_lesson->CurrentStep()))->GetType().Name();
    }
    // Plays steps to their end.
    void Play(const std::string& steps) {
        Begin(steps);
        EXPECT_TRUE(StepUntil([&] { return IsOver(); })) << steps;
    }
    void BreakOff() {
        _run.Stop();
        // The stopped routine runs no further, so the steps' clean-up has to be called by hand.
        _lesson->CleanUp(*system);
    }

    Ref<TutorialSystem> system;

private:
    Ref<Tutorial> _lesson;
    RoutineHandle _run;
};

}  // namespace ombrik
