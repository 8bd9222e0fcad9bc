/*
 * Steps a battlefield in small waits and watches how units pick their skills and how they walk.
 * The skills made here do nothing but wait for half a second, so the order of their completions
 * shows which one was picked. Other tests take the skills away or watch the health, so that the
 * place where a unit stops or the harm that it does tells how it has decided.
 */
#include "battlefield/units/TroopAIModule.h"

#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopStatsModule.h"
#include "platform/data/JsonReader.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class TroopAIModuleTest : public BattlefieldTest {
protected:
    // A skill that can always be used and lasts half a second.
    static std::shared_ptr<const SkillData> MakeSkill(const std::string& name) {
        auto skill = std::make_shared<SkillData>();
        JsonReader({.RefuseUnknown = true, .Authored = true})
            .Populate(
                static_cast<Described*>(skill.get()), SkillData::StaticType(),
                Json::Parse(
                    R"({"condition": "AlwaysTrue", "targeting": "NoTarget", "actions": [{"Wait": 0.5}]})"));
        // The JSON has no name, and the tests find the skill by this one once a module has taken
        // it.
        skill->Name = name;
        return skill;
    }
};

TEST_F(TroopAIModuleTest, UsesTheFirstSkillThatCanBeUsedOneAtATime) {
    const auto unit = ReleaseDummy(true, {});
    TroopAIModule& module = *unit->AIModule;
    std::string uses;
    const auto add = [&](const std::string& name, bool isFirst) {
        module.AddSkill(MakeSkill(name), isFirst);
        module.GetSkill(name)->OnComplete.Add([&uses, name] { uses += name; });
    };
    add("B", false);
    add("C", false);
    Wait(0.3);
    EXPECT_TRUE(module.HasActiveSkill());
    // B is still under way after 0.3 s, so A has to wait for its end in spite of its place at the
    // front.
    add("A", true);
    Wait(1);
    EXPECT_EQ(uses, "BA");
    // By 1.3 s B and A have ended and A has begun again. Its removal doesn't cut that use short,
    // hence the second A before C.
    module.RemoveSkill("A");
    module.RemoveSkill("B");
    Wait(1.2);
    EXPECT_EQ(uses.substr(0, 4), "BAAC");
    module.RemoveSkill("Z");
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Tried to remove skill Z"));
}

TEST_F(TroopAIModuleTest, UsesASkillAtOnceWhenItsCooldownIsShortened) {
    const auto unit = ReleaseDummy(true, {});
    const FloatParameter cooldown("cooldown");
    unit->AIModule->Parameters->SetParameter(cooldown, 60);
    // MakeSkill gives a skill that can't be changed, so the cooldown is set in a copy.
    const auto skill = std::make_shared<SkillData>(*MakeSkill("Slow"));
    skill->Cooldown = cooldown;
    unit->AIModule->AddSkill(skill);
    Wait(1);
    ASSERT_FALSE(unit->AIModule->HasActiveSkill());
    // 59 s would still be left if the wait had been fixed when the skill was added.
    unit->StatsModule->Stats().AddModifier(StatNames::COOLDOWN, std::make_shared<StatModifier>(1));
    Wait(Frame);
    EXPECT_TRUE(unit->AIModule->HasActiveSkill());
}

TEST_F(TroopAIModuleTest, ReadsTheBalancingValuesOfSkillsThatItLearnsLater) {
    const auto boss = Release(true, {0, 0, 0}, "WolfBoss");
    Wait(0.1);
    EXPECT_FALSE(boss->AIModule->GetSkill("Leap"));
    const double health = boss->HealthController->MaxHealth();
    // Down at 0.4 of its health the boss learns Leap, which must get its cooldown then.
    boss->HealthController->Reinitialize(health, 0.4 * health);
    Wait(0.1);
    ASSERT_TRUE(boss->AIModule->GetSkill("Leap"));
    EXPECT_GT(boss->AIModule->GetSkill("Leap")->MaxCooldown(), 0);
}

TEST_F(TroopAIModuleTest, StopsBeforeAnEnemyButNeverBehindThePlayersTower) {
    const auto tower =
        Assets::Load<ScriptableTroop>("run/towers/Player")
            ->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None, Vec3{3, 0, 0});
    GetSiegeTowerService()->StartAttempt(tower.As<SiegeTowerPlayer>());
    const auto unit = Release(true, {0, 0, 0});
    unit->AIModule->ForceUseSkills({});
    const auto enemy = ReleaseDummy(false, {1.2f, 0, 0});
    Wait(2);
    // The two touch when their centres are as far apart as the sum of their widths.
    const float touching = enemy->Owner()->Position().X - unit->Data.Width - enemy->Data.Width;
    EXPECT_NEAR(unit->Owner()->Position().X, touching, 0.01f);

    GetSiegeTowerService()->EndAttempt();
    const auto free = Release(true, {-1, -1, 0});
    free->AIModule->ForceUseSkills({});
    Wait(3);
    // Without the attempt the next unit stops more than 0.2 earlier.
    EXPECT_LT(free->Owner()->Position().X, touching - 0.2f);
}

// A crowd would stand before it and couldn't touch it.
TEST_F(TroopAIModuleTest, ComesIntoTheViewSoonToBeAttacked) {
    Release(true, {4.5f, 0, 0})->HealthController->Initialize(1000);
    for (const char* kind : {"BoneArcher", "Cactus"}) {
        const auto enemy = Release(false, {5.6f, 0, 0}, kind);
        const double health = enemy->HealthController->Health();
        Wait(2.5);
        EXPECT_LT(enemy->HealthController->Health(), health) << kind;
        enemy->HealthController->InstantKillThis();
    }
}

TEST_F(TroopAIModuleTest, StaysAtTheFarEndAsLongAsAnEnemyIsInRange) {
    TroopHelper::AllowTargetingBehind = true;
    const auto enemy = ReleaseDummy(false, {4.5f, 0, 0});
    // It starts beyond the enemy and near the line where allies leave the field, so walking on
    // would soon take it away.
    const auto archer = Release(true, {5.2f, 0, 0}, "BoneArcher");
    const double health = enemy->HealthController->Health();
    Wait(4);
    EXPECT_TRUE(archer && archer->IsAlive());
    EXPECT_LT(enemy->HealthController->Health(), health);
}

}  // namespace
}  // namespace ombrik
