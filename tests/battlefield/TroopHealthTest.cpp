/*
 * Hurts, heals and re-initializes one unit and checks how its health controller reckons. The unit
 * is a dummy on the player's side at the origin with 100 health, made anew for each test. Dodging,
 * critical hits, multipliers and a shield change how much of a blow reaches the health. Death
 * follows at once, but the unit stays on the field for a moment longer.
 */
#include "battlefield/units/TroopHealthController.h"

#include <limits>

#include "battlefield/stage/HealthBarController.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "platform/data/Random.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class TroopHealthTest : public BattlefieldTest {
protected:
    const Ref<TroopController> unit = ReleaseDummy(true, {});
    // Refers into the unit, so it has to be declared after it.
    TroopHealthController& health = *unit->HealthController;
};

TEST_F(TroopHealthTest, TakesDamageByItsSizeTheCriticalMultiplierAndWhatTheUnitReceives) {
    // A negative blow hurts like a positive one, and a critical multiplier below 1 doesn't soften
    // it. Two multipliers of 0.5 make 10 of 40; a shield of 20 lets 30 of 50 through and stops a
    // blow of 10.
    const struct {
        double Damage;
        float Crit;
        std::vector<float> Multipliers;
        double Shield, Left;
    } cases[] = {{30, 1, {}, 0, 70},           {-30, 1, {}, 0, 70}, {30, 0.5f, {}, 0, 70}, {30, 2, {}, 0, 40},
                 {40, 1, {0.5f, 0.5f}, 0, 90}, {50, 1, {}, 20, 70}, {10, 1, {}, 20, 100}};
    for (const auto& [damage, crit, multipliers, shield, left] : cases) {
        health.Initialize(100);
        health.ClearShielding();
        health.IncrementShield(shield);
        for (const float multiplier : multipliers) health.AddDamageMultiplier(multiplier);
        health.DamageThis(damage, crit);
        EXPECT_DOUBLE_EQ(health.Health(), left) << damage << " x " << crit;
        for (const float multiplier : multipliers) health.RemoveDamageMultiplier(multiplier);
    }
}

TEST_F(TroopHealthTest, DodgesAsOftenAsItsStatSays) {
    unit->StatsModule->Stats().SetBaseStat(StatNames::DODGE_CHANCE, 30);
    // The scripted draws stand on both sides of 30 %: 0.29 dodges and 0.31 doesn't.
    Random::Shared().Script({0.29, 0.31});
    health.DamageThis(10);
    EXPECT_EQ(health.Health(), 100);
    health.DamageThis(10);
    EXPECT_EQ(health.Health(), 90);
}

TEST_F(TroopHealthTest, ReflectsAtMostWhatItHadToMeleeAttackersOnly) {
    const auto attacker = ReleaseDummy(false, {1, 0, 0});
    attacker->HealthController->AddDamageReflection(1, this);  // must not reflect the reflected damage
    // Of two reflections the stronger counts, and it throws back a part of the 30 health that
    // there was, not of the blow of 100: 0.5 * 30 = 15, which leaves the attacker 85.
    health.AddDamageReflection(0.5f, this);
    health.AddDamageReflection(0.2f, &health);
    health.Initialize(30);
    health.DamageThis(100, 1, attacker);
    EXPECT_EQ(attacker->HealthController->Health(), 85);

    health.Reinitialize(100);
    health.DamageThis(10);
    health.RemoveDamageReflection(this);
    health.RemoveDamageReflection(&health);
    health.DamageThis(10, 1, attacker);
    EXPECT_EQ(attacker->HealthController->Health(), 85);
}

TEST_F(TroopHealthTest, KeepsAFullUnitFullAndAWoundedOneAsItIsWhenTheMaximumChanges) {
    double told = 0;
    health.OnHealthChanged.Add([&](TroopHealthController&, double value) { told = value; });
    auto& stats = unit->StatsModule->Stats();
    // A full unit rises with the maximum, from 100 to 150. Wounded to 100 it stays at 100 of 300,
    // and a maximum of 80 cuts it down to 80.
    stats.SetBaseStat(StatNames::HEALTH, 150);
    EXPECT_EQ(health.Health(), 150);
    health.DamageThis(50);
    stats.SetBaseStat(StatNames::HEALTH, 300);
    EXPECT_EQ(health.Health(), 100);
    EXPECT_EQ(told, 100);
    stats.SetBaseStat(StatNames::HEALTH, 80);
    EXPECT_EQ(health.Health(), 80);
}

TEST_F(TroopHealthTest, DiesWhenAModifierLeavesItNothing) {
    // 100 * (1 - 1.5) = -50, which is held at 0, and a unit with a maximum of 0 is dead.
    unit->StatsModule->Stats().AddModifier(StatNames::HEALTH,
                                           std::make_shared<StatModifier>(-1.5, StatModType::PercentAdd));
    EXPECT_EQ(health.MaxHealth(), 0);
    EXPECT_FALSE(unit->IsAlive());
}

TEST_F(TroopHealthTest, FallsAtTheFirstBlowWithoutAnyPower) {
    const auto weak =
        Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InstantiateAndInitializeTroop(false, 0, 1, 1, SuperHyperTier::None, Vec3{1, 0, 0});
    Wait(1);
    ASSERT_TRUE(weak && weak->IsAlive());
    weak->HealthController->DamageThis(1);
    EXPECT_FALSE(weak->IsAlive());
    EXPECT_EQ(health.Health(), 100);  // its death hurt nobody
}

TEST_F(TroopHealthTest, ForgetsBookingsOfAnEarlierLife) {
    health.AddBookedDamage(100);
    EXPECT_TRUE(health.IsDoomed());
    const int life = health.LifeGeneration();
    health.Reinitialize(100);
    health.AddBookedDamage(30);
    // Whoever booked 100 in the earlier life names that life, so the 30 of the new one stay.
    // Below, 100 taken from 30 ends at 0 and not at -70.
    health.RemoveBookedDamage(100, life);
    EXPECT_EQ(health.BookedDamage(), 30);
    health.RemoveBookedDamage(100, health.LifeGeneration());
    EXPECT_EQ(health.BookedDamage(), 0);
}

TEST_F(TroopHealthTest, CountsWhatIsNoNumberAsNothing) {
    // Ordered comparisons with NaN are false and sums with it stay NaN, so one such blow would
    // spoil the health for good.
    health.DamageThis(std::numeric_limits<double>::quiet_NaN());
    health.IncrementHealth(std::numeric_limits<double>::quiet_NaN());
    EXPECT_EQ(health.Health(), 100);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "no number"));
}

TEST_F(TroopHealthTest, DiesOnceAMomentAfterItsLastHit) {
    int kills = 0;
    unit->OnCharacterKilled.Add([&](TroopController&) { ++kills; });
    health.DamageThis(200);
    health.DamageThis(200);
    EXPECT_FALSE(health.IsAlive());
    Wait(0.05);
    EXPECT_TRUE(unit);
    Wait(0.1);
    EXPECT_FALSE(unit);
    EXPECT_EQ(kills, 1);
    EXPECT_TRUE(CharacterManagerContainer::Instance()->AllyManager->AllCharacters().empty());
}

TEST_F(TroopHealthTest, CleavesTheFirstOfTheTargetsSideAndPushesThemBack) {
    std::vector<Ref<TroopController>> others, hit;
    for (const float x : {0.5f, 1.5f, 2.5f}) others.push_back(ReleaseDummy(true, {x, 0, 0}));
    // The one aimed at, at 2.5, isn't struck itself: the two places go to the first in the order
    // of their release. The unit at 0 is out of reach, 2.5 being more than 2.01, while 0.5 is just
    // within.
    TroopCombatController::ApplyAttack(
        others[2],
        {.Damage = 10, .DoesCleave = true, .MaxCleaveNumber = 2, .CleaveRange = 2.01f, .Knockback = {2}},
        nullptr, &hit);
    EXPECT_THAT(hit, testing::ElementsAre(others[0], others[1]));
    Wait(0.6);
    EXPECT_NEAR(others[0]->Owner()->Position().X, -1.5f, 0.01f);
    EXPECT_EQ(others[2]->Owner()->Position().X, 2.5f);
}

TEST_F(TroopHealthTest, ABarThatWasFullAgainLosesItsPiecesFromTheEnd) {
    const auto bar = Instantiate(Assets::Load<SceneObject>("battle/effects/HealthBar"), unit->Owner());
    const auto width = [&](const char* part) { return bar->FindBelow(part)->LocalScale().X; };
    bar->GetComponent<HealthBarController>()->Initialize(&health, true, false, nullptr);
    const auto ofTower =
        Instantiate(Assets::Load<SceneObject>("battle/effects/TowerHealthBar"), unit->Owner());
    ofTower->GetComponent<HealthBarController>()->Initialize(&health, true, true, nullptr);
    health.DamageThis(60);
    Wait(2);
    health.HealThis(60, false, false);
    EXPECT_FALSE(bar->FindBelow("Canvas")->IsActive()) << "a full health bar is hidden";
    EXPECT_TRUE(ofTower->FindBelow("Canvas")->IsActive());
    Wait(2);
    // The blow of 60 had left the trailing piece at 0.4. It has to start from the full bar now, so
    // that it shrinks from 1 down to 0.8.
    health.DamageThis(20);
    Wait(0.1);
    EXPECT_FLOAT_EQ(width("HealthImage"), 0.8f);
    EXPECT_FLOAT_EQ(width("DamageImage"), 1);
    Wait(3);
    EXPECT_NEAR(width("DamageImage"), 0.8f, 0.01f);
}

}  // namespace
}  // namespace ombrik
