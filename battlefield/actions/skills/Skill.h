#pragma once

#include <memory>
#include <string>

#include "battlefield/actions/conditions/Condition.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/targeting/ITargeting.h"

namespace ombrik {

// An ability of a unit as content writes it.
class SkillData : public Described {
    DESCRIBED_CLASS(SkillData, Described)

public:
    std::string Name;
    FloatParameter Cooldown;                    // in seconds; without a key there is none
    ombrik::ConfigParameters ConfigParameters;  // balancing values that it needs
    std::shared_ptr<const IConditionData> Condition;
    std::shared_ptr<const ITargeting> Targeting;
    ActionDataList Actions;
};

// Who uses a skill.
struct SkillReferences {
    std::string Name;  // for the log
    ActionReferences Owner;
    Ref<ITargetingSource> TargetingSource;
};

// An ability in use. Its actions are made anew each time and run on the owner's blackboard, which all skills of the owner
// share.
class Skill : public std::enable_shared_from_this<Skill> {
public:
    // The data has to outlive it.
    Skill(const SkillData& data, SkillReferences references, std::shared_ptr<ParametersContainer> parameters);

    // A use has ended, also when it was cancelled.
    Event<> OnComplete;

    const std::string& Name() const { return _data.Name; }
    double MaxCooldown() const;
    // Checks in this order: the cooldown is over, the condition holds, and the targeting finds a target, which it stores.
    bool CanExecute();
    // Only right after CanExecute has returned true.
    void Execute();
    bool TryExecute();
    // After CanExecute has returned false: the time before which it needn't be called again; 0 if it has to
    // be called in every frame. Until then a change of the blackboard is noticed within a tenth of a second.
    float WaitsUntil() const { return _waitsUntil; }
    // Call this when the length of the cooldown has changed.
    void LookAgain() { _waitsUntil = 0; }
    // Starts the cooldown now instead of at the end of the use.
    void LaunchCooldown();
    // Ends the use together with its current action. OnComplete is only raised then.
    void Cancel();
    void Reset() { _runner = nullptr; }  // forgets a use without ending it
    void Dispose();

private:
    bool IsCooldownUp();
    bool HasTarget();
    void OnExecutionComplete();

    const SkillData& _data;
    const SkillReferences _references;
    const std::shared_ptr<ParametersContainer> _parameters;
    std::shared_ptr<ICondition> _condition;
    std::shared_ptr<ActionSequenceRunner> _runner;
    float _lastExecution = 0;
    float _waitsUntil = 0;
};

}  // namespace ombrik
