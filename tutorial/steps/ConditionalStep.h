#pragma once

#include <memory>
#include <vector>

#include "tutorial/AStepCondition.h"
#include "tutorial/ATutorialStep.h"

namespace ombrik::FTUE {

class ANDStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ANDStepCondition, AStepCondition)

public:
    bool IsValid() const override;  // true if there are no conditions

private:
    std::vector<std::unique_ptr<AStepCondition>> _conditions;
};

class ORStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ORStepCondition, AStepCondition)

public:
    bool IsValid() const override;  // false if there are no conditions

private:
    std::vector<std::unique_ptr<AStepCondition>> _conditions;
};

class NOTStepCondition : public AStepCondition {
    DESCRIBED_CLASS(NOTStepCondition, AStepCondition)

public:
    bool IsValid() const override { return !_condition->IsValid(); }

private:
    std::unique_ptr<AStepCondition> _condition;
};

// Compares with content whether new players have blessings, and whether one can be claimed now.
class BlessingsFTUEStepCondition : public AStepCondition {
    DESCRIBED_CLASS(BlessingsFTUEStepCondition, AStepCondition)

public:
    bool IsValid() const override;

private:
    bool _blessingsShouldBeActive = false, _blessingsShouldBeClaimable = false;
};

// Always false, since the double speed is never free.
class IsSpeedUpFreeStepCondition : public AStepCondition {
    DESCRIBED_CLASS(IsSpeedUpFreeStepCondition, AStepCondition)

public:
    bool IsValid() const override { return false; }
};

// Runs its own steps if a condition is true when it begins. Checkpoints among them have no effect: if the
// lesson is continued after a restart, the condition is checked again.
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
