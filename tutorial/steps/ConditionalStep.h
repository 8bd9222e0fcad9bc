#pragma once

#include <memory>
#include <vector>

#include "tutorial/ATutorialStep.h"

namespace ombrik::FTUE {

// What a ConditionalStep asks when it begins.
class AStepCondition : public Described {
    DESCRIBED_CLASS(AStepCondition, Described)

public:
    virtual bool IsValid() const = 0;
};

class ANDStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ANDStepCondition, AStepCondition)

public:
    bool IsValid() const override;  // without any it is

private:
    std::vector<std::unique_ptr<AStepCondition>> _conditions;
};

class ORStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ORStepCondition, AStepCondition)

public:
    bool IsValid() const override;  // without any it isn't

private:
    std::vector<std::unique_ptr<AStepCondition>> _conditions;
};

// Whether new players have blessings, and whether one can be claimed now.
class BlessingsFTUEStepCondition : public AStepCondition {
    DESCRIBED_CLASS(BlessingsFTUEStepCondition, AStepCondition)

public:
    bool IsValid() const override;

private:
    bool _blessingsShouldBeActive = false, _blessingsShouldBeClaimable = false;
};

// The faster fight is never free.
class IsSpeedUpFreeStepCondition : public AStepCondition {
    DESCRIBED_CLASS(IsSpeedUpFreeStepCondition, AStepCondition)

public:
    bool IsValid() const override { return false; }
};

// Runs steps of its own while a condition holds at its beginning. A Checkpoint among them saves nothing: whoever comes back begins
// with the condition.
class ConditionalStep : public ATutorialStep {
    DESCRIBED_CLASS(ConditionalStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override;
    void CleanUp(TutorialSystem& system) override;

private:
    std::unique_ptr<AStepCondition> _condition;
    std::vector<std::unique_ptr<ATutorialStep>> _steps;
    std::size_t _begun = 0;
};

}  // namespace ombrik::FTUE
