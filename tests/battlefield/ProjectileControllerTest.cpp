/*
 * Shoots projectiles built from JSON at rows of dummies and compares the health each one lost.
 * Create reads a template and places an instance of it, and Throw adds a target and a base damage
 * of 60. The tests then let time pass and read the losses in the order in which the enemies were
 * released. Expected numbers follow from that damage, the distances between the enemies and the
 * fields in the JSON.
 */
#include "battlefield/projectiles/LaunchingAttacker.h"

#include "battlefield/projectiles/BulletController.h"
#include "battlefield/stage/AllyManager.h"
#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/content/TemplateReader.h"
#include "tests/Battle.h"

namespace ombrik {

namespace {

class ProjectileControllerTest : public BattlefieldTest {
protected:
    Ref<SceneObject> Create(const std::string& content, Vec3 position) {
        // The fixture owns the template, so it outlives this call, and the next call replaces it.
        thrown = TemplateReader().Read(Json::Parse(content), "Thrown");
        return Instantiate(Ref(thrown.get()), position);
    }
    Ref<ProjectileController> Throw(const std::string& content, Vec3 position,
                                    const Ref<TroopController>& target) {
        const auto projectile = Create(content, position)->GetComponent<ProjectileController>();
        projectile->Attack(target, *TroopHelper::GetCharacterManager(false));
        projectile->SetDamage(60, 1);
        return projectile;
    }
    static std::vector<double> Lost(const std::vector<Ref<TroopController>>& troops) {
        std::vector<double> lost;
        // Counts from the 100 health of a dummy. Rounding gives whole numbers that can be compared
        // exactly.
        for (const auto& troop : troops) lost.push_back(std::round(100 - troop->HealthController->Health()));
        return lost;
    }
    std::vector<Ref<TroopController>> ReleaseEnemies(std::initializer_list<float> places) {
        std::vector<Ref<TroopController>> enemies;
        for (const float x : places) enemies.push_back(ReleaseDummy(false, {x, 0, 0}));
        return enemies;
    }

    std::unique_ptr<SceneObject> thrown;
};

}  // namespace

TEST_F(ProjectileControllerTest, HitsTheNearestOfAnAreaAndSharesItsDamage) {
    // All four are within 1 of the target at 1.4, but only two may be hit: the target itself and
    // the one at 1.8, which is 0.4 away while the one at 0.9 is 0.5 away. Each takes 60 * 1.5 / 2
    // = 45.
    const auto enemies = ReleaseEnemies({0.9f, 1.4f, 1.8f, 2.2f});
    const auto projectile =
        Throw(R"({"ProjectileController": {"isAOE": true, "aoeRange": 1, "splitDamage": true,
        "totalDamageMultiplierIfSplit": 1.5, "maxTargetsInAOE": 2, "freezeDuration": 1}})",
              {-1, 0, 0}, enemies[1]);
    Wait(0.6);
    EXPECT_EQ(Lost(enemies), (std::vector<double>{0, 45, 45, 0}));
    EXPECT_TRUE(enemies[1]->Frozen());
    EXPECT_FALSE(projectile);
}

TEST_F(ProjectileControllerTest, FindsAnotherTargetNearby) {
    for (const auto& [place, lost] : {std::pair(1.5f, 60.0), {2.5f, 0.0}}) {
        const auto enemies = ReleaseEnemies({1, place});
        Throw(R"({"ProjectileController": {}})", {-1, 0, 0}, enemies[0]);
        // The target goes while the projectile is in flight. The other enemy takes the full 60 if
        // it stands 0.5 from that place, and nothing at 1.5.
        DestroyNow(enemies[0]->Owner());
        Wait(0.6);
        EXPECT_EQ(Lost({enemies[1]}), std::vector<double>{lost});
        // Clears the field, so that the next round doesn't find this enemy.
        DestroyNow(enemies[1]->Owner());
    }
}

TEST_F(ProjectileControllerTest, DoesWhatContentAddsToItsHit) {
    const auto enemies = ReleaseEnemies({1, 2});
    Throw(R"({"ProjectileController": {"onProjectileHit": "GroundAOEEffect.ApplyBaseDamage"},
        "GroundAOEEffect": {"doesTick": false, "aliveTimer": -1, "damage": 5}})",
          {-1, 0, 0}, enemies[0]);
    Wait(0.6);
    // The first takes the hit of 60 and the added 5, the second only the 5 of the area.
    EXPECT_EQ(Lost(enemies), (std::vector<double>{65, 5}));
}

TEST_F(ProjectileControllerTest, SweepsThroughAllAndHitsThemAgainOnItsWayBack) {
    const auto enemies = ReleaseEnemies({0, 0.43f, 1.5f});
    const auto sender = SceneObject::Create("Sender");
    sender->SetPosition({-2, 0, 0});
    const auto sweep = [&](const Ref<TroopController>& target) {
        return Throw(
                   R"({"LaunchingAttacker": {"destroyOnEnemyHit": false, "tweenMotionTime": 0.05, "motionCurve": "Linear", "distanceAttack": 4, "hitDistance": 0.1,
        "damageMultiplierPerHit": 0.5, "minimumDamagePerHitMultiplierOfBase": 0.1, "returnToSender": true, "returnSpeed": 40}})",
                   {-2, 0, 0}, target)
            .As<LaunchingAttacker>();
    };
    const auto attacker = sweep(enemies[2]);
    // Set before the first step, so the way back has somewhere to lead.
    attacker->SendingTransform = sender;
    Wait(0.5);
    // Each hit does half of the one before, but at least 60 * 0.1 = 6. On the way out that is 60,
    // 30 and 15. On the way back the last enemy takes 7.5 more, 22.5 in all and rounded to 23, and
    // the other two take 6 each.
    EXPECT_EQ(Lost(enemies), (std::vector<double>{66, 36, 23}));
    EXPECT_FALSE(attacker);

    const auto keep = Release(false, {3, 0, 0}, "Structure");
    int hits = 0;
    keep->HealthController->OnHealthChanged.Add([&](auto&, double) { ++hits; });
    sweep(keep);
    Wait(0.5);
    // The flight covers 4 from x -2 and so turns at x 2, short of the place at x 3, yet it has to
    // hit once each way.
    EXPECT_EQ(hits, 2) << "its wall stands before its place";
}

TEST_F(ProjectileControllerTest, WhatFliesBeyondAllBoundsHoldsNobodyUp) {
    const auto enemies = ReleaseEnemies({0, 1});
    Throw(
        R"({"LaunchingAttacker": {"tweenMotionTime": 0.5, "doLimitDistance": false, "overshootDistance": 1e30}})",
        {-2, 0, 0}, enemies[0]);
    // The test has to get through these steps in spite of the enormous distance, and the enemies
    // on the line of flight stay unharmed.
    Wait(0.2);
    EXPECT_EQ(Lost(enemies), (std::vector<double>{0, 0}));
}

TEST_F(ProjectileControllerTest, BulletsEndWhereTheyCameThroughTheGround) {
    const auto enemies = ReleaseEnemies({0, 3});
    const auto bullet = Create(
        R"({"BulletController": {"movementSpeed": 30, "impactObject": "Impact"}, "children": [{"name": "Impact", "active": false}]})",
        {0, 1, 0});
    // Fetched while the bullet still exists, because the impact has to outlive it.
    const auto impact = bullet->Find("Impact");
    bullet->GetComponent<BulletController>()->Direction = {0, -1, 0};
    // The amounts are changes to health, so damage is negative here.
    bullet->GetComponent<BulletController>()->SetAttackInformation(-40, -40, 1);
    Wait(0.2);
    EXPECT_EQ(Lost(enemies), (std::vector<double>{40, 0}));
    EXPECT_FALSE(bullet);
    EXPECT_TRUE(impact->IsActive());
    // At speed 30 a bullet covers half a unit in a sixtieth of a second. The impact must therefore
    // be put where the path crosses the lower edge of the spawn range, not where the step happened
    // to end.
    EXPECT_NEAR(impact->Position().Y, CharacterManagerContainer::Instance()->AllyManager->YSpawnRange().X,
                0.1f);
}

}  // namespace ombrik
