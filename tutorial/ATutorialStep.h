#pragma once

#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "platform/scene/Routine.h"

namespace ombrik {

class TutorialSystem;

// One thing that a lesson does: it points at something, waits for a press, gives a gift. Each live lesson has steps of its own,
// so a step may keep what it needs while it runs. The classes stand in tutorial/steps, in the namespace FTUE; content writes
// them as it writes actions:
//
//     "steps": [{"WaitForGameState": {"gameState": "Pregame"}}, "Checkpoint"]
class ATutorialStep : public Described {
    DESCRIBED_CLASS(ATutorialStep, Described)

public:
    // The step is over when this ends.
    virtual Routine Execute(Ref<TutorialSystem> system) = 0;
    // Gives back what the step holds and what would keep the player from playing on: after an error in it, or when its lesson is
    // broken off. It may come after the step has ended, and more than once.
    virtual void CleanUp(TutorialSystem& system) {}

    bool IsSkippable = false;  // passed over by whoever comes back to the lesson
};

// Here a lesson goes on after the game was closed. It counts only in versions below "1.0".
class Checkpoint : public ATutorialStep {
    DESCRIBED_CLASS(Checkpoint, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override;
};

}  // namespace ombrik
