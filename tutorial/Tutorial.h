#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/names/TutorialId.h"
#include "platform/scene/Component.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/ITutorialHandler.h"

namespace ombrik {

enum class TutorialStatus : std::uint8_t { Unstarted, Started, Completed };

// A lesson. Its template in assets/tutorial/lessons is never changed; the scheduler plays a live copy.
class Tutorial : public Component {
    DESCRIBED_CLASS(Tutorial, Component)

public:
    static constexpr const char* DEFAULT_VERSION = "0.0";

    TutorialId Id = TutorialId::Core;
    bool Replayable = false;  // comes again each time, from its first step on
    std::string Version = DEFAULT_VERSION;
    TutorialStatus Status = TutorialStatus::Unstarted;
    int Priority = 0;  // the lowest begins first

    // Tells the handler, which may launch or dispose of the lesson at once.
    void Initialize(Ref<TutorialSystem> system, TutorialStatus status, ITutorialHandler::Callback launch,
                    ITutorialHandler::Callback cancel, ITutorialHandler::Callback dispose);
    // Plays the steps from that one on. A step that raises an error counts as ended.
    Routine Launch(int startStep);
    // Plays the rest when the condition of a wait has failed, which ends the routine.
    Routine GoOnBehindFailure();
    void Dispose();
    // Of all steps that have begun, the last one first.
    void CleanUp(TutorialSystem& system);

    const std::vector<std::unique_ptr<ATutorialStep>>& Steps() const { return _steps; }
    int CurrentStep() const { return _currentStep; }  // the last that has begun, or -1
    std::string PlaceOf(int step) const;              // for messages
    int StepsLength() const { return static_cast<int>(_steps.size()); }

    TutorialStatus GetStatus(int savedStep, const std::string& completedVersion) const;
    // 2 when both are equal, 1 when only what follows the major number has grown, otherwise 0.
    static int CompareVersions(const std::string& completedVersion, const std::string& currentVersion);

private:
    Routine PlayFrom(int index);

    std::unique_ptr<ITutorialHandler> _handler;
    std::vector<std::unique_ptr<ATutorialStep>> _steps;
    Ref<TutorialSystem> _system;
    int _firstStep = 0, _currentStep = -1;  // of this run
};

}  // namespace ombrik
