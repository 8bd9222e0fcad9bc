/*
 * Plays short battles around an enemy structure and the bosses, and checks health, position, music
 * and popups as time goes by. Units are released by name on the enemy side and the clock is moved
 * on with Wait, so the waits within a test add up and their order matters. Where a test looks at
 * the log for exceptions, it catches errors that were written there and did not stop the battle.
 */
#include "battlefield/stage/GameplayMusicController.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "battlefield/structures/MiniBossSpottedCanvasController.h"
#include "battlefield/units/Puppet.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/sound/AudioSource.h"
#include "run/hud/MiniBossCollectableHead.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class StructuresTest : public BattlefieldTest {
protected:
    // Lets the time pass before it reads the health, so each check that calls it also moves the
    // battle on. The result is a share of full health, from 0 to 1.
    static double HealthAfter(const Ref<TroopController>& unit, double seconds) {
        Wait(seconds);
        return unit->HealthController->GetHealthPercentage();
    }
};

TEST_F(StructuresTest, LeftAloneItCrumblesAndLeavesAChest) {
    const auto keep = Release(false, {3, 0, 0}, "Structure");
    const auto fire = keep->Owner()->FindBelow("Fire");
    // This dummy is on the structure's own side. While it lives, the structure must not lose
    // health.
    const auto enemy = ReleaseDummy(false, {2, 0, 0});
    EXPECT_EQ(HealthAfter(keep, 1), 1);
    enemy->HealthController->InstantKillThis();
    Wait(0.2);
    // The loss is about 0.1 a second, so 2 seconds leave 0.8. The tolerance of 0.02 is worth 0.2
    // seconds, which covers the wait above.
    EXPECT_NEAR(HealthAfter(keep, 2), 0.8, 0.02);
    EXPECT_TRUE(fire->IsActive());

    // Outside combat the decay must stand still and the fire go out. The health is read after the
    // switch, so it can be compared exactly.
    GameStateManager::Instance()->SetGameState(GameState::Store);
    const double health = keep->HealthController->GetHealthPercentage();
    EXPECT_EQ(HealthAfter(keep, 1), health);
    EXPECT_FALSE(fire->IsActive());
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // From about 0.8 the health is back to full, and the second that follows costs 0.1 again,
    // hence 0.9.
    keep->Owner()->GetComponent<EnemyStructureController>()->Heal();
    EXPECT_NEAR(HealthAfter(keep, 1), 0.9, 0.02);

    // Read before the kill, so that the check does not depend on what becomes of the structure's
    // object.
    const Vec3 gate = keep->Owner()->GetComponent<EnemyStructureController>()->SpawnTransform()->Position();
    keep->HealthController->InstantKillThis();
    Ref<MiniBossCollectableHead> chest;
    // Nothing hands out the chest, so it is looked for below each root of the first loaded scene.
    for (const auto& root : Scenes::Loaded().at(0)->Roots()) {
        if (const auto found = root->GetComponentInChildren<MiniBossCollectableHead>()) chest = found;
    }
    ASSERT_TRUE(chest);
    EXPECT_NEAR(chest->Owner()->Position().X, gate.X, 0.1f);
    // The chest appears at the gate and must have moved to the middle, X 0, within these 2
    // seconds.
    Wait(2);
    EXPECT_NEAR(chest->Owner()->Position().X, 0, 0.01f);
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(StructuresTest, ABossBracesHimselfAtEachStepOfHisHealthHoweverHardHeIsHit) {
    const auto boss = Release(false, {3, 0, 0}, "WolfBoss");
    auto& health = *boss->HealthController;
    for (const double step : {0.75, 0.5, 0.25}) {
        // A blow worth his whole health would kill him, but it is stopped at the next quarter: 1
        // goes to 0.75, then 0.5, then 0.25.
        health.DamageThis(health.MaxHealth());
        EXPECT_EQ(health.GetHealthPercentage(), step);
        Wait(0.1);
        EXPECT_EQ(health.GetReceivedDamageMultiplier(), 0) << step;
        // A multiplier of 0 means that blows do nothing. This wait must outlast that spell, or the
        // next round's blow would be lost and the health would stay a step too high.
        Wait(4.2);
        EXPECT_EQ(health.GetReceivedDamageMultiplier(), 1) << step;
    }
    // Below 0.25 there is no further step to hold him, so the same blow now kills.
    health.DamageThis(health.MaxHealth());
    EXPECT_FALSE(boss->IsAlive());
}

TEST_F(StructuresTest, BlowsPushBossesBackButNotIntoTheAir) {
    for (const char* name : {"WolfBoss", "DraculaBoss", "RobotBossTwo", "RobotBossThree", "RobotBossMelee",
                             "RobotBossRanged", "RatKing", "Frankenstein", "DemonKing"}) {
        const auto boss = Release(false, {0, 0, 0}, name);
        // A push of 2 to the right carries him about 1 unit within the quarter second, from 0 to
        // 1, with the height unchanged.
        TroopCombatController::ApplyKnockback(boss, {2});
        Wait(0.25);
        EXPECT_NEAR(boss->Owner()->Position().X, 1, 0.1f) << name;
        EXPECT_NEAR(boss->Owner()->Position().Y, 0, 0.01f) << name;
        // The next boss is released on the same spot, so this one has to go first.
        Destroy(boss->Owner());
    }
}

TEST_F(StructuresTest, ABossAtTheFarEndComesForwardHoweverOftenHeIsThrownBack) {
    // An opponent on the far left gives the boss somewhere to go.
    ReleaseDummy(true, {-3, 0, 0});
    const auto boss = Release(false, {3, 0, 0}, "WolfBoss");
    float nearest = 3;
    int thrown = 0;
    for (int second = 0; second < 15; ++second) {
        const float before = boss->Owner()->Position().X;
        TroopCombatController::ApplyKnockback(boss, {2});
        Wait(1);
        // Counts the seconds at whose end he stands farther right than at their start; the
        // comparison adds 0 or 1.
        thrown += boss->Owner()->Position().X > before;
        // The lowest X at the end of a second. Starting from 3, he must get below 2.2 in spite of
        // 15 pushes.
        nearest = std::min(nearest, boss->Owner()->Position().X);
    }
    EXPECT_LT(nearest, 2.2f);
    EXPECT_GT(thrown, 1) << "he stands firm for a while only";

    const auto stormer = Release(false, {3, 0, 0}, "WolfBoss");
    TroopCombatController::ApplyKnockback(stormer, {2});
    stormer->StopForNobody();  // not even when he has made up for it
    Wait(5);
    const float x = stormer->Owner()->Position().X;
    TroopCombatController::ApplyKnockback(stormer, {2});
    Wait(0.5);
    // The second push must not win him any ground to the right: half a second later he is still
    // farther left than before it.
    EXPECT_LT(stormer->Owner()->Position().X, x);
}

TEST_F(StructuresTest, AMiniBossBreaksOutOfTheGroundWithItsOwnMusic) {
    const auto music = GameplayMusicController::Instance();
    const auto source = music->Owner()->GetComponent<AudioSource>();
    music->PlayMusic(Assets::Load<AudioClip>("battle/sounds/BossMusic"), 0.5f);
    Wait(0.5);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_FLOAT_EQ(source->Volume(), 0.5f);

    const auto boss = Release(false, {3, 0, 0}, "DemonKing");
    // The body stays hidden while he is underground. He comes out between 2 and 2.5 seconds after
    // his release and does not move before that.
    const auto body = boss->Owner()->Find("Tilt");
    Wait(2);
    EXPECT_FALSE(body->IsActive());
    EXPECT_EQ(boss->Owner()->Position().X, 3);
    Wait(0.5);
    EXPECT_TRUE(body->IsActive());
    // His appearance silences the music of the stage and opens the popup that announces him.
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_TRUE(Popup::TryGetActive<MiniBossSpottedCanvasController>());
    // Making and destroying a puppet of the same troop must not set the stage's music going while
    // the boss still lives.
    Destroy(MakePuppet(*Assets::Load<ScriptableTroop>("battle/troops/DemonKing")));  // the preview shows him
    // The waits add up to 5.7 seconds since his release, by which time the popup has closed by
    // itself.
    Wait(3.2);
    EXPECT_FALSE(source->IsPlaying()) << "two pieces at once";
    EXPECT_FALSE(Popup::TryGetActive<MiniBossSpottedCanvasController>());
    Wait(0.6);
    // The argument chooses the side, here the boss's own. He counts as one himself, so more than
    // one means that others have joined him.
    EXPECT_GT(TroopHelper::GetAllyTroops(false).size(), 1u);  // the structure has summoned help

    boss->HealthController->KillThis();
    Wait(0.5);
    // His death gives the stage its music back.
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
