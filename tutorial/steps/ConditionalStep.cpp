#include "tutorial/steps/ConditionalStep.h"

#include <algorithm>

#include "actions/blessings/BlessingsService.h"
#include "common/config/FirstTimeExperience.h"
#include "framework/RemoteConfigService.h"
#include "persistence/records/BlessingData.h"
#include "platform/data/Describe.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik::FTUE {

DESCRIBE(ANDStepCondition, _conditions)
DESCRIBE(ORStepCondition, _conditions)
DESCRIBE(NOTStepCondition, _condition)
DESCRIBE(BlessingsFTUEStepCondition, _blessingsShouldBeActive, _blessingsShouldBeClaimable)
DESCRIBE(IsSpeedUpFreeStepCondition)
DESCRIBE(ConditionalStep, _condition, _steps)

namespace {

bool IsValidCondition(const std::unique_ptr<AStepCondition>& condition) { return condition->IsValid(); }

}  // namespace

bool ANDStepCondition::IsValid() const { return std::ranges::all_of(_conditions, IsValidCondition); }
bool ORStepCondition::IsValid() const { return std::ranges::any_of(_conditions, IsValidCondition); }

bool BlessingsFTUEStepCondition::IsValid() const {
    const auto blessings = GetBlessingsService();
    const bool isAnyClaimable = std::ranges::any_of(BlessingsService::Types, [&](BlessingType type) {
        return !blessings->GetBlessingData(type).IsActive();
    });
    return GetRemoteConfiguration<ABTestingFTUE>()->BlessingsActive == _blessingsShouldBeActive &&
           isAnyClaimable == _blessingsShouldBeClaimable;
}

Routine ConditionalStep::Execute(Ref<TutorialSystem> system) {
    _begun = 0;
    if (_condition && !_condition->IsValid()) co_return;
    for (const auto& step : _steps) {
        ++_begun;
        co_await step->Execute(system);
    }
}

void ConditionalStep::CleanUp(TutorialSystem& system) {
    for (std::size_t step = _begun; step > 0; --step) _steps[step - 1]->CleanUp(system);
    system.UI()->Release();  // the remaining steps would have done this
}

}  // namespace ombrik::FTUE
