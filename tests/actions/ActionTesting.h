/*
 * Lets tests run actions from JSON in a started game without a unit. A performer with fixed values
 * fills the roles that a context asks for, and a shared blackboard carries values between test and
 * actions.
 */
#pragma once

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/skills/Skill.h"
#include "battlefield/targeting/ITargeting.h"
#include "platform/data/JsonReader.h"
#include "tests/Game.h"

namespace ombrik {

// Performs actions without being a unit.
class Performer : public Object, public IActionSource, public IStatHolder, public ITargetingSource {
    DESCRIBED_CLASS(Performer, Object)

public:
    double Power() const override { return 10; }
    bool IsAlly() const override { return true; }
    // Half of the maximum, which conditions on health thresholds can be compared with.
    double Health() const override { return 50; }
    double MaxHealth() const override { return 100; }
    StatsContainer& Stats() override { return AllStats; }
    float Width() const override { return 1; }
    Vec3 Position() const override { return {}; }
    Ref<IStatHolder> StatHolder() const override { return const_cast<Performer*>(this); }
    float GetKillPositionX() const override { return 10; }

    StatsContainer AllStats;
};

// A started game with a performer of actions and its blackboard.
class ActionTest : public GameTest {
protected:
    // Actions as content writes them: R"([{"$type": "WaitActionData", "Duration": 1}])".
    static ActionDataList Read(const std::string& json) {
        return ReadJson<SkillData>(R"({"Actions": )" + json + "}").Actions;
    }
    // Contexts are made anew for each call but share one blackboard, so a later sequence finds
    // what an earlier one wrote.
    LiveContext Context() { return {{&performer, nullptr, &performer}, parameters}; }

    // Destroyed before the base class resets the engine, so a test has to unhook triggers that
    // would still refer to it.
    Performer performer;
    const std::shared_ptr<ParametersContainer> parameters = std::make_shared<ParametersContainer>();
};

}  // namespace ombrik
