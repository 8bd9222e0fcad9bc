#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/names/TutorialId.h"
#include "platform/scene/Component.h"
#include "tutorial/AStepCondition.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

enum class TutorialStatus : std::uint8_t { Unstarted, Started, Completed };

// A lesson. The scheduler plays a copy of its template, which stands in assets/tutorial/lessons.
class Tutorial : public Component {
    DESCRIBED_CLASS(Tutorial, Component)

public:
    static constexpr const char* DEFAULT_VERSION = "0.0";

    TutorialId Id = TutorialId::Core;
    bool Replayable = false;  // can be played again, always from its first step
    std::string Version = DEFAULT_VERSION;
    TutorialStatus Status = TutorialStatus::Unstarted;
    int Priority = 0;  // the lesson with the lowest number is played first

    // Initialises the handler, which may start or dispose of the lesson at once.
    void Initialize(Ref<TutorialSystem> system, TutorialStatus status, ITutorialHandler::Callback launch,
                    ITutorialHandler::Callback cancel, ITutorialHandler::Callback dispose);
    // Whether the player is where the lesson begins, and can do what it shows.
    bool CanBegin() const;
    // Plays the steps from `startStep` on. If a step raises an error, the next one follows.
    Routine Launch(int startStep);
    // Continues after the condition of a wait has failed, because such an error ends the routine.
    Routine GoOnBehindFailure();
    void Dispose();
    // Cleans up all steps that have begun, in reverse order.
    void CleanUp(TutorialSystem& system);

    const std::vector<std::unique_ptr<ATutorialStep>>& Steps() const { return _steps; }
    int CurrentStep() const { return _currentStep; }  // the last step that has begun, or -1
    std::string PlaceOf(int step) const;              // for messages
    int StepsLength() const { return static_cast<int>(_steps.size()); }

    TutorialStatus GetStatus(int savedStep, const std::string& completedVersion) const;
    // 2: both are equal. 1: only numbers after the major one have grown. 0: otherwise.
    static int CompareVersions(const std::string& completedVersion, const std::string& currentVersion);

private:
    bool IsCheckpoint(int step) const;
    Routine PlayFrom(int index);

    std::unique_ptr<ITutorialHandler> _handler;
    // It waits until all are true, and others come first.
    std::vector<std::unique_ptr<FTUE::AStepCondition>> _needs;
    std::vector<std::unique_ptr<ATutorialStep>> _steps;
    Ref<TutorialSystem> _system;
    int _firstStep = 0, _currentStep = -1;  // of the present run of the lesson
};

}  // namespace ombrik
