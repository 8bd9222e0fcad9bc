/*
 * Decides when a unit may use an ability and runs its actions. CanExecute goes from the cooldown
 * to the condition to the targeting, and Execute then builds a new runner. When that finishes, its
 * callback drops it, restarts the cooldown and raises OnComplete. A failed check may set
 * _waitsUntil, and until that time CanExecute returns false without looking further.
 */
#include "battlefield/actions/skills/Skill.h"

#include <algorithm>
#include <set>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "framework/sequences/SequenceService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/Engine.h"

namespace ombrik {

DESCRIBE(SkillData, Name, Cooldown, ConfigParameters, Condition, Targeting, Actions)

namespace {

std::set<const SkillData*> brokenSkills;  // whose error has been logged
const ResetHook reset([] { brokenSkills.clear(); });

// How long a skill isn't checked again, if nothing has told of a change.
constexpr float LongestWait = 0.1f, LongestWaitForCooldown = 0.5f;

float Now() { return static_cast<float>(Clock::Time()); }

}  // namespace

Skill::Skill(const SkillData& data, SkillReferences references,
             std::shared_ptr<ParametersContainer> parameters)
    : _data(data), _references(std::move(references)), _parameters(std::move(parameters)) {
    // Dated back by a full cooldown, so the skill starts out ready: at time 20 with a cooldown of
    // 5 this is 15, and 20 - 15 is enough.
    _lastExecution = Now() - static_cast<float>(MaxCooldown());
    if (_data.Condition) {
        _condition = _data.Condition->Create({_references.Owner, _parameters});
    } else {
        Log::Warning(
            Format("Skill [{0}] from [{1}] has no condition. Please integrate AlwaysTrue if it is meant "
                   "like this.",
                   Name(), _references.Name));
    }
}

double Skill::MaxCooldown() const {
    if (!_data.Cooldown) return 0;
    const auto reduction =
        static_cast<float>(_references.Owner.StatHolder->GetStatValue(StatNames::COOLDOWN));
    // The stat is a fraction taken off the cooldown: 10 seconds with 0.25 gives 7.5. Clamping
    // keeps a negative stat from lengthening it and one above 1 from making it negative.
    return _parameters->GetParameter(_data.Cooldown) * (1 - std::clamp(reduction, 0.0f, 1.0f));
}

bool Skill::IsCooldownUp() {
    const float now = Now();
    if (now < _waitsUntil) return false;
    _waitsUntil = 0;
    if (!_data.Cooldown) return true;
    const double cooldown = MaxCooldown();
    if (cooldown <= now - _lastExecution) return true;
    constexpr float shortly = 0.001f;  // shortly before the end it is checked in every step
    // The cap lets a cooldown that has become shorter be noticed within half a second. Last used
    // at 10 with a cooldown of 8, a check at 12 waits until 12.5, and one at 17.7 until 17.999.
    _waitsUntil =
        std::min(_lastExecution + static_cast<float>(cooldown) - shortly, now + LongestWaitForCooldown);
    return false;
}

bool Skill::HasTarget() {
    if (_data.Targeting) return _data.Targeting->TryFindTarget(*_references.TargetingSource, *_parameters);
    Log::Warning(
        Format("Skill [{0}] from [{1}] has no targeting. Please integrate NoTarget if it is meant like "
               "this.",
               Name(), _references.Name));
    return true;
}

// An error here would repeat in every frame, for every unit of this kind, so it is logged only once.
bool Skill::CanExecute() {
    if (!IsCooldownUp()) return false;
    try {
        // A missing condition counts as met, just as missing targeting counts as a target found.
        if (!_condition || _condition->CheckOnce()) return HasTarget();
        // Other failures leave the wait at 0, where IsCooldownUp has put it, so the next call
        // checks again.
        if (_condition->AsksOnlyForKeys()) _waitsUntil = Now() + LongestWait;
        return false;
    } catch (const std::exception& error) {
        if (brokenSkills.insert(&_data).second)
            Log::Error(
                Format("Skill [{0}] from [{1}] can't be used: {2}", Name(), _references.Name, error.what()));
        return false;
    }
}

void Skill::Execute() {
    // The callback holds the skill weakly, since the skill owns the runner and a strong pointer
    // would make a cycle.
    _runner = std::make_shared<ActionSequenceRunner>(
        _data.Actions, LiveContext{_references.Owner, _parameters}, Name(), [self = weak_from_this()] {
            if (const auto skill = self.lock()) skill->OnExecutionComplete();
        });
    // Run gets its own pointer because an instant use sets _runner to null before Run returns.
    Run(std::shared_ptr(_runner));  // an instant use is over when this returns
}

bool Skill::TryExecute() {
    if (!CanExecute()) return false;
    Execute();
    return true;
}

void Skill::LaunchCooldown() { _lastExecution = Now(); }

void Skill::OnExecutionComplete() {
    // Cleared before the event, so a listener can start the next use without losing its runner.
    _runner = nullptr;
    LaunchCooldown();
    OnComplete.Raise();
}

void Skill::Cancel() {
    // Taken out first, so a nested Cancel finds nothing to do. Cleanup comes before cancelling, so
    // the running action is already marked when it ends.
    const auto runner = std::exchange(_runner, nullptr);
    if (!runner) return;
    runner->CleanupAll();
    ombrik::Cancel(runner);
}

void Skill::Dispose() {
    if (_condition) _condition->Disable();
    _condition = nullptr;
}

}  // namespace ombrik
