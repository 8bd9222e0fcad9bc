#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "battlefield/actions/runtime/ActionsContainer.h"
#include "battlefield/actions/skills/Skill.h"
#include "battlefield/targeting/TargetSelection.h"
#include "items/definitions/TroopAIModuleData.h"
#include "platform/core/Clock.h"

namespace ombrik {

class SiegeTowerService;
class TroopController;

// Uses the skills of a unit, one at a time, and lets it stand still while it has somebody in reach.
class TroopAIModule : public Object, public IActionSource, public ITargetingSource {
    DESCRIBED_CLASS(TroopAIModule, Object)

public:
    // Missing balancing values are logged, and the skill that needs them is left out.
    TroopAIModule(TroopController& troop, const TroopAIModuleData& data);

    // Works only in combat, and not while the unit is stunned or frozen. Returns the time until which there
    // is nothing to do; events before that wake the unit.
    float Update();

    void AddSkill(std::shared_ptr<const SkillData> data, bool addFirst = false);
    void RemoveSkill(std::string_view name, bool logIfNotFound = true);
    std::shared_ptr<Skill> GetSkill(std::string_view name) const;  // null when there is none
    // These replace all others.
    void ForceUseSkills(const std::vector<std::shared_ptr<const SkillData>>& skills);
    bool HasActiveSkill() const { return _activeSkill.Use != nullptr; }
    void Interrupt();
    void OnCooldownChanged();

    // Call this before the unit goes.
    void Dispose();

    double Power() const override;
    bool IsAlly() const override;
    float Width() const override;
    Vec3 Position() const override;
    Ref<IStatHolder> StatHolder() const override;
    float GetKillPositionX() const override;
    TroopController& Troop() const { return _troop; }

    const std::shared_ptr<ParametersContainer> Parameters = std::make_shared<ParametersContainer>();
    ActionsContainer OnHitActions;  // run for each hit of the unit
    TargetLock AttackTargetLock;

private:
    struct LiveSkill {
        std::shared_ptr<const SkillData> Data;
        std::shared_ptr<Skill> Use;
    };
    LiveSkill CreateSkill(std::shared_ptr<const SkillData> data);
    void SetParameters(const SkillData& data);
    void RefreshActiveSkill();
    void RefreshMovementBlocker();

    // Most units need only the first three members in a frame.
    LiveSkill _activeSkill;
    float _skillsWaitUntil = 0;
    float _lastMovementBlockerCheck = 0;
    float _lastInView = static_cast<float>(Clock::Time());
    TroopController& _troop;  // owns this
    std::vector<LiveSkill> _skills;
    std::shared_ptr<ICondition> _stopMovementCondition;
    const Ref<SiegeTowerService> _siegeTowerService;
    ScopedConnection _activeSkillCompletes;
};

}  // namespace ombrik
