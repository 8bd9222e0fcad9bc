#include <algorithm>
#include <memory>
#include <vector>

#include "actions/blessings/BlessingsService.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "persistence/records/BlessingData.h"
#include "platform/data/Describe.h"
#include "tutorial/AStepCondition.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik::FTUE {

namespace {

bool IsValidCondition(const std::unique_ptr<AStepCondition>& condition) { return condition->IsValid(); }

}  // namespace

class ANDStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ANDStepCondition, AStepCondition)

public:
    // True if there are no conditions.
    bool IsValid() const override { return std::ranges::all_of(_conditions, IsValidCondition); }

private:
    std::vector<std::unique_ptr<AStepCondition>> _conditions;
};
DESCRIBE(ANDStepCondition, _conditions)

class ORStepCondition : public AStepCondition {
    DESCRIBED_CLASS(ORStepCondition, AStepCondition)

public:
    // False if there are no conditions.
    bool IsValid() const override { return std::ranges::any_of(_conditions, IsValidCondition); }

private:
    std::vector<std::unique_ptr<AStepCondition>> _conditions;
};
DESCRIBE(ORStepCondition, _conditions)

class NOTStepCondition : public AStepCondition {
    DESCRIBED_CLASS(NOTStepCondition, AStepCondition)

public:
    bool IsValid() const override { return !_condition->IsValid(); }

private:
    std::unique_ptr<AStepCondition> _condition;
};
DESCRIBE(NOTStepCondition, _condition)

// Compares with content whether new players have blessings, and whether one can be claimed now.
class BlessingsFTUEStepCondition : public AStepCondition {
    DESCRIBED_CLASS(BlessingsFTUEStepCondition, AStepCondition)

public:
    bool IsValid() const override {
        const auto blessings = GetBlessingsService();
        const bool isAnyClaimable = std::ranges::any_of(BlessingsService::Types, [&](BlessingType type) {
            return !blessings->GetBlessingData(type).IsActive();
        });
        return GetRemoteConfiguration<ABTestingFTUE>()->BlessingsActive == _blessingsShouldBeActive &&
               isAnyClaimable == _blessingsShouldBeClaimable;
    }

private:
    bool _blessingsShouldBeActive = false, _blessingsShouldBeClaimable = false;
};
DESCRIBE(BlessingsFTUEStepCondition, _blessingsShouldBeActive, _blessingsShouldBeClaimable)

// Always false, since the double speed is never free.
class IsSpeedUpFreeStepCondition : public AStepCondition {
    DESCRIBED_CLASS(IsSpeedUpFreeStepCondition, AStepCondition)

public:
    bool IsValid() const override { return false; }
};
DESCRIBE(IsSpeedUpFreeStepCondition)

// Runs its own steps if a condition is true when it begins. Checkpoints among them have no effect: if the
// lesson is continued after a restart, the condition is checked again.
class ConditionalStep : public ATutorialStep {
    DESCRIBED_CLASS(ConditionalStep, ATutorialStep)

public:
    Routine Execute(Ref<TutorialSystem> system) override {
        _begun = 0;
        if (_condition && !_condition->IsValid()) co_return;
        for (const auto& step : _steps) {
            ++_begun;
            co_await step->Execute(system);
        }
    }

    void CleanUp(TutorialSystem& system) override {
        for (std::size_t step = _begun; step > 0; --step) _steps[step - 1]->CleanUp(system);
        system.UI()->Release();  // the remaining steps would have done this
    }

private:
    std::unique_ptr<AStepCondition> _condition;
    std::vector<std::unique_ptr<ATutorialStep>> _steps;
    std::size_t _begun = 0;
};
DESCRIBE(ConditionalStep, _condition, _steps)

}  // namespace ombrik::FTUE
