#pragma once

#include "platform/core/Ref.h"
#include "platform/data/Described.h"
#include "platform/scene/Routine.h"

namespace ombrik {

class TutorialSystem;

// One step of a lesson: it points at something, waits for a press, gives a gift. Each running lesson has its
// own copies of the steps, so a step can store its state. The classes stand in tutorial/steps, in the
// namespace FTUE. In content they are written like actions:
//
//     "steps": [{"WaitForGameState": {"gameState": "Pregame"}}, "Checkpoint"]
class ATutorialStep : public Described {
    DESCRIBED_CLASS(ATutorialStep, Described)

public:
    // The step ends with this routine.
    virtual Routine Execute(Ref<TutorialSystem> system) = 0;
    // Releases what the step holds, and everything that would keep the player from playing on. Called after an
    // error in the step, or when its lesson is aborted; perhaps after the end of the step, and more than once.
    virtual void CleanUp(TutorialSystem& system) {}
    // Whether it has done everything when Execute first waits. Then a Checkpoint behind it is saved together with what it
    // gives: if the game is killed, the player has both or neither.
    virtual bool ActsAtOnce() const { return false; }

    bool IsSkippable = false;  // skipped when a lesson is continued after a restart
};

// A lesson that was interrupted by the end of the game continues here. Only counts in versions below "1.0".
class Checkpoint : public ATutorialStep {
    DESCRIBED_CLASS(Checkpoint, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override;
};

}  // namespace ombrik
