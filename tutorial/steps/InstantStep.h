#pragma once

#include "tutorial/ATutorialStep.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik::FTUE {

// Base of steps that do something at once. The next step begins in the next frame.
class AnInstantStep : public ATutorialStep {
public:
    Routine Execute(Ref<TutorialSystem> system) final {
        Do(*system);
        co_await wait::NextFrame();
    }

    bool ActsAtOnce() const final { return true; }

    virtual void Do(TutorialSystem& system) = 0;
};

}  // namespace ombrik::FTUE
