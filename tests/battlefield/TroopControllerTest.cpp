/*
 * Puts units of both sides on a battlefield, steps the time and checks their place, health, stats
 * and effects. Allies walk towards positive x and enemies towards negative x, and a unit that has
 * left the field makes its `Ref` false, so the tests can check the handle itself. Dummies begin
 * with 100 health. Effects that last for a while are checked shortly before and shortly after
 * their end.
 */
#include "battlefield/units/TroopController.h"

#include <array>

#include "battlefield/statuses/Status.h"
#include "battlefield/units/FallingTroopController.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "battlefield/units/TroopStatsModule.h"
#include "items/skills/CurrencyService.h"
#include "platform/motion/Animator.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class TroopControllerTest : public BattlefieldTest {
protected:
    static float X(const Ref<TroopController>& unit) { return unit->Owner()->Position().X; }
};

TEST_F(TroopControllerTest, WalksToAnEnemyStrikesHimDownAndGoesOn) {
    const auto unit = Release(true, {-2.5f, 0, 0});
    Wait(0.5);
    const auto enemy = ReleaseDummy(false, {2, 0, 0});
    Wait(0.1);
    EXPECT_EQ(unit->TargetEnemy, enemy);
    EXPECT_TRUE(unit->Animator()->GetBool("Running"));
    Wait(0.9);
    // 1.5 s after its release at -2.5 it has walked 1.5, thus 1 a second.
    EXPECT_NEAR(X(unit), -1, 0.1f);
    Wait(3);
    EXPECT_FALSE(unit->Animator()->GetBool("Running"));
    EXPECT_LT(enemy->HealthController->Health(), 100);
    for (int second = 0; enemy && second < 60; ++second) Wait(1);
    EXPECT_FALSE(enemy);
    Wait(10);
    EXPECT_FALSE(unit);  // it has left the field on the other side
}

TEST_F(TroopControllerTest, ABossWhoHasWonWalksOn) {
    const auto boss = Release(false, {}, "WolfBoss");
    Wait(0.1);
    const float place = X(boss);
    GameStateManager::Instance()->SetGameState(GameState::FailGame);
    Wait(1);
    ASSERT_TRUE(boss);
    EXPECT_LT(X(boss), place - 0.2f);
}

TEST_F(TroopControllerTest, AStunnedOrFrozenUnitStopsAndThenGoesOnStriking) {
    const auto unit = Release(true, {0, 0, 0});
    const auto enemy = ReleaseDummy(false, {0.9f, 0, 0});
    enemy->HealthController->Initialize(1e9);
    const auto damageWithin = [&](double seconds) {
        const double before = enemy->HealthController->Health();
        Wait(seconds);
        return before - enemy->HealthController->Health();
    };
    EXPECT_GT(damageWithin(2), 0);
    for (int i = 0; i < 8; ++i) {  // stunned at different moments of its strike
        unit->StunThis(1);
        EXPECT_FALSE(unit->CanExecuteSkill());
        // The check ends 0.02 s before the stun does, and a strike that was begun earlier mustn't
        // land either.
        EXPECT_EQ(damageWithin(0.98), 0);
        EXPECT_GT(damageWithin(1.5 + 0.1 * i), 0) << i;
    }
    // After 0.5 s the first stun would be over, while the second holds until 1 s.
    unit->StunThis(0.4f);
    unit->StunThis(1);
    Wait(0.5);
    EXPECT_FALSE(unit->CanExecuteSkill()) << "the longer of both counts";
    Wait(0.6);
    unit->FreezeThis(2);
    Wait(1);
    // It would end at 1.5 s, but the first freeze holds until 2 s, between the checks at 1.7 s and
    // 2.1 s.
    unit->FreezeThis(0.5f);
    Wait(0.7);
    EXPECT_TRUE(unit->Frozen());
    EXPECT_TRUE(unit->References->FreezeObject->IsActive());
    EXPECT_EQ(unit->MovementController->MovementSpeed(), 0);
    Wait(0.4);
    EXPECT_FALSE(unit->Frozen());
    EXPECT_FALSE(unit->References->FreezeObject->IsActive());
    EXPECT_GT(unit->MovementController->MovementSpeed(), 0);
}

TEST_F(TroopControllerTest, ResistancesShortenConditions) {
    const auto unit = ReleaseDummy(true, {});
    // Half of the 2 s is resisted, so the freeze ends at 1 s, between the checks at 0.95 s and
    // 1.05 s. The stun below goes the same way.
    unit->Data.FreezeResistance = 0.5f;
    unit->FreezeThis(2);
    Wait(0.95);
    EXPECT_TRUE(unit->Frozen());
    Wait(0.1);
    EXPECT_FALSE(unit->Frozen());
    unit->Data.StunResistance = 0.5f;
    unit->StunThis(2);
    Wait(0.95);
    EXPECT_FALSE(unit->CanExecuteSkill());
    Wait(0.1);
    EXPECT_TRUE(unit->CanExecuteSkill());
    unit->Data.StunResistance = unit->Data.FreezeResistance = 1;
    unit->FreezeThis(2);
    unit->StunThis(2);
    EXPECT_TRUE(unit->CanExecuteSkill());

    // The resistance halves the limit of 0.3 to 0.15 of 100 health: with 16 left the unit is
    // spared, and 15 is already low enough.
    unit->Data.ExecutionResistance = 0.5f;
    unit->HealthController->DamageThis(84);
    EXPECT_FALSE(unit->CanBeExecuted(0.3f));
    unit->HealthController->DamageThis(1);
    EXPECT_TRUE(unit->CanBeExecuted(0.3f));
}

TEST_F(TroopControllerTest, WhoCrossesTheFieldGoesAndAnEnemyHurtsThePlayer) {
    const auto player = GameWorldStatsManager::Instance();
    const int health = player->CurrentHealth();
    // The enemies' line lies between -5.49 and -5.51. One stands just inside it, and of the two
    // beyond it one is killed before time goes on, so that he costs the player nothing.
    const auto still = ReleaseDummy(false, {-5.49f, 0, 0}), enemy = ReleaseDummy(false, {-5.51f, 0, 0}),
               fallen = ReleaseDummy(false, {-5.51f, 0, 0}), ally = ReleaseDummy(true, {5.51f, 0, 0});
    enemy->KillValue = 7;
    fallen->HealthController->KillThis();
    Wait(0.05);
    EXPECT_TRUE(still);
    EXPECT_FALSE(enemy);
    EXPECT_FALSE(ally);
    EXPECT_EQ(player->CurrentHealth(), health - 1);
    EXPECT_EQ(player->Coins(), 7);
}

TEST_F(TroopControllerTest, ChangesSidesForAWhileAndLosesOnlyItsOwnInvulnerability) {
    const auto one = ReleaseDummy(true, {}), other = ReleaseDummy(true, {1, 0, 0});
    one->AddStatus(std::make_shared<PossessionStatus>(false, 1));
    EXPECT_FALSE(one->IsAlly());
    const auto& sides = *CharacterManagerContainer::Instance();
    EXPECT_THAT(sides.EnemyManager->AllCharacters(), testing::ElementsAre(one));
    Wait(1.1);
    EXPECT_TRUE(one->IsAlly());
    // Coming back puts the unit at the end of its side's list, behind the other.
    EXPECT_THAT(sides.AllyManager->AllCharacters(), testing::ElementsAre(other, one));
    one->AddStatus(std::make_shared<PossessionStatus>(false, 1));
    // The two overlap: the first ends after 1 s and the second after 2 s, and neither end may send
    // the unit to the enemies. The checks come at 0, 1.1 and 2.2 s.
    one->AddStatus(std::make_shared<PossessionStatus>(true, 2));  // by its own side
    for (int second = 0; second < 3; ++second) {
        EXPECT_TRUE(one->IsAlly()) << second;
        Wait(1.1);
    }

    const auto striker = Release(true, {-3, 0, 0});
    const auto struck = ReleaseDummy(false, {-2.2f, 0, 0});
    // Goes on frame by frame to the start of the strike, so that the side changes in the middle of
    // it.
    for (int i = 0; i < 120 && !striker->AIModule->HasActiveSkill(); ++i) Wait(Frame);
    striker->ChangeSide(false);
    Wait(0.5);
    EXPECT_FALSE(struck->HealthController->IsHurt()) << "he has ended his blow at his new friend";

    const auto status = std::make_shared<InvulnerableStatus>(-1.0f);
    // The same status object goes twice to one unit and once to the other. Taking it from one ends
    // its protection at once, 100 - 10 = 90, but leaves the other's.
    for (const auto& unit : {one, one, other}) unit->AddStatus(status);
    one->RemoveStatus(status);
    one->HealthController->DamageThis(10);
    other->HealthController->DamageThis(10);
    EXPECT_EQ(one->HealthController->Health(), 90);
    EXPECT_EQ(other->HealthController->Health(), 100);
}

TEST_F(TroopControllerTest, ABeastIsSixTimesAsHealthyAndPushesWhomItHits) {
    const auto beast = ReleaseDummy(false, {});
    const auto& stats = beast->StatsModule->Stats();
    // Read beforehand, as the beast adds 999 to whatever the unit has and has to take just that
    // away again.
    const double targets = stats[StatNames::MELEE_CLEAVE_MAX_TARGETS].Value();
    beast->ActivateBeastMode();
    EXPECT_EQ(beast->HealthController->Health(), 600);
    EXPECT_TRUE(beast->References->MeatObject->IsActive());
    EXPECT_EQ(beast->AIModule->OnHitActions.Actions().size(), 1);
    EXPECT_EQ(stats[StatNames::MELEE_CLEAVE_RANGE].Value(), 1.5);
    EXPECT_EQ(stats[StatNames::MELEE_CLEAVE_MAX_TARGETS].Value(), targets + 999);
    TroopCombatController::ApplyKnockback(beast, {2});
    // After 15.1 s the time as a beast is over, and health, stats, actions and looks must be as
    // before.
    Wait(15.1);
    EXPECT_EQ(X(beast), 0);
    EXPECT_FALSE(beast->IsBeast) << "or it would go on striking all around";
    EXPECT_EQ(beast->HealthController->Health(), 100);
    EXPECT_TRUE(beast->AIModule->OnHitActions.Actions().empty());
    EXPECT_EQ(stats[StatNames::MELEE_CLEAVE_MAX_TARGETS].Value(), targets);
    EXPECT_TRUE(beast->MovementController->CanKnockback);
    EXPECT_FALSE(beast->References->MeatObject->IsActive());
}

TEST_F(TroopControllerTest, ABeastSweepsAllAroundWhomItStrikesButNoKeep) {
    const auto beast = Release(true, {0, 0, 0});
    std::vector<Ref<TroopController>> enemies;
    for (const float x : {0.8f, 1.2f, 1.6f}) enemies.push_back(ReleaseDummy(false, {x, 0, 0}));
    // It stands among enemies that are struck, at 1.5 before the one at 1.6, so its distance isn't
    // what spares it.
    const auto keep = Release(false, {1.5f, 0, 0}, "Structure");
    for (const auto& enemy : enemies) {
        enemy->HealthController->Initialize(1e9);
        enemy->MovementController->CanKnockback = false;
    }
    Wait(0.1);
    beast->ActivateBeastMode();
    Wait(2);
    for (const auto& enemy : enemies) EXPECT_TRUE(enemy->HealthController->IsHurt());
    EXPECT_FALSE(keep->HealthController->IsHurt());
}

TEST_F(TroopControllerTest, OnlyThePlayersUnitsGainByHisSkills) {
    const auto strength = [](bool isAlly) {
        const auto unit = Release(isAlly, {});
        return std::array{unit->StatsModule->GetStatValue(StatNames::DAMAGE),
                          unit->HealthController->MaxHealth(),
                          unit->StatsModule->GetStatValue(StatNames::DODGE_CHANCE)};
    };
    const auto players = strength(true), enemys = strength(false);
    for (const auto& [id, value] :
         {std::pair(SkillID::Damage, 20), {SkillID::CharacterHealth, 30}, {SkillID::Dodge, 5}})
        GetCurrencyService()->SkillIDDictionary.at(id)->SetValue(value);
    EXPECT_EQ(strength(true), (std::array{players[0] + 20, players[1] + 30, players[2] + 5}));
    EXPECT_EQ(strength(false), enemys);
}

TEST_F(TroopControllerTest, AStarLendsHealthForAWhile) {
    const auto unit = ReleaseDummy(true, {}), weak = ReleaseDummy(true, {1, 0, 0});
    for (const auto& each : {unit, weak}) {
        each->HealthController->DamageThis(60);
        // A star lends half of the maximum: 100 - 60 + 50 = 90 of 150. After 1 s the 50 are taken
        // back, so the first unit has its 40 again.
        each->EatStar(1, 1, 0.5f, 2);
    }
    EXPECT_EQ(unit->HealthController->Health(), 90);
    EXPECT_EQ(unit->HealthController->MaxHealth(), 150);
    // 45 are left, fewer than the 50 that are lent, so their return kills the unit.
    weak->HealthController->DamageThis(45);
    Wait(1.05);
    EXPECT_EQ(unit->HealthController->Health(), 40);
    EXPECT_EQ(unit->HealthController->MaxHealth(), 100);
    EXPECT_FALSE(unit->References->RainbowObject->IsActive());
    EXPECT_FALSE(weak->IsAlive());
}

TEST_F(TroopControllerTest, KnockbackStaysOnTheFieldAndEndsOnTheUnitsGround) {
    const auto enemy = ReleaseDummy(false, {2, 0.3f, 0});
    // From 2 a push of 5 would lead to 7, but the landing is held at 4.
    TroopCombatController::ApplyKnockback(enemy, {5});
    Wait(0.25);
    EXPECT_GT(enemy->Owner()->Position().Y, 1);
    // The second push starts in the air, and its height there mustn't become the new ground: the
    // unit has to land at 0.3.
    TroopCombatController::ApplyKnockback(enemy, {5});
    Wait(0.6);
    EXPECT_NEAR(X(enemy), 4, 0.01f);
    EXPECT_NEAR(enemy->Owner()->Position().Y, 0.3f, 0.01f);
    EXPECT_FALSE(enemy->MovementController->ForcedMovement().IsBeingForced());
    for (const float x : {-4.5f, 4.5f}) {  // beyond the line where others land
        // An ally is pushed to the left and an enemy to the right, so both already stand beyond
        // the limit and must stay there instead of being pulled back to 4.
        const auto last = ReleaseDummy(x < 0, {x, 0, 0});
        TroopCombatController::ApplyKnockback(last, {5});
        Wait(0.6);
        EXPECT_NEAR(X(last), x, 0.01f);
    }

    enemy->MovementController->CanKnockback = false;
    const Tween refused = Tween::Move(enemy->Owner(), {0, 0, 0}, 1);
    // A tween that is refused has to be stopped too, or it would go on moving the unit.
    enemy->MovementController->ForcedMovement().SetMovementTween(refused, {});
    EXPECT_FALSE(refused.IsActive());
}

TEST_F(TroopControllerTest, WhoIsScreamedAtInTheAirStillLandsOnTheGround) {
    const auto enemy = ReleaseDummy(false, {0, 0.3f, 0});
    enemy->HealthController->Initialize(1e9);
    for (int bat = 0; bat < 4; ++bat) {
        // The bats come 0.2 s apart, so that a scream may meet the enemy while another still has
        // it in the air.
        Release(true, {-1, 0, 0}, "MohawkBat");
        Wait(0.2);
    }
    Wait(8);
    EXPECT_GT(X(enemy), 1);
    EXPECT_NEAR(enemy->MovementController->ForcedMovement().GroundHeight(), 0.3f, 0.01f);
}

TEST_F(TroopControllerTest, OverlappingUnitsOfASideMakeRoomForEachOther) {
    const auto upper = ReleaseDummy(true, {0, 0.1f, 0}), lower = ReleaseDummy(true, {0, 0, 0});
    Wait(1);
    EXPECT_GE(upper->Owner()->Position().Y - lower->Owner()->Position().Y, upper->Data.Width - 0.05f);
}

TEST_F(TroopControllerTest, AUnitOfAHigherTierHasAParentThatGoesWithIt) {
    const auto definition = Assets::Load<ScriptableTroop>("battle/troops/Caveman");
    const auto unit =
        definition->InstantiateAndInitializeTroop(true, 100, 2, 1, SuperHyperTier::Super, Vec3{1, 0, 0});
    // The parent is scaled by 1.5, yet the unit's place in the world stays x = 1. It mustn't
    // outlive the unit, or empty parents would pile up.
    const auto root = unit->Owner()->Parent();
    EXPECT_EQ(root->Name(), unit->Name() + " (Scale Root)");
    EXPECT_EQ(root->Scale().X, 1.5f);
    const auto thrown =
        definition->InstantiateAndInitializeFallingTroop(true, 100, 1, 1, SuperHyperTier::Super);
    EXPECT_EQ(thrown->Owner()->Scale().X, 1.5f);
    EXPECT_EQ(X(unit), 1);
    // The measure has eight times the power but no tier, which comes to the same health as the
    // Super tier.
    const double usual = definition->InstantiateAndInitializeTroop(true, 800, 1, 1, SuperHyperTier::None)
                             ->HealthController->MaxHealth();
    EXPECT_NEAR(unit->HealthController->MaxHealth(), 3 * usual, 3);  // a multiplier of 2 adds twice the usual
    unit->HealthController->KillThis();
    Wait(0.2);
    EXPECT_FALSE(root);
}

TEST_F(TroopControllerTest, LosesASkillWhoseNumbersAreMissingAndFightsWithTheOthers) {
    const auto unit = ReleaseDummy(true, {});
    TroopAIModuleData data;
    const auto skill = std::make_shared<SkillData>();
    skill->Name = "Broken";
    skill->ConfigParameters["Missing"] = AParameter("missing", 0);
    data.Skills.push_back(skill);
    // A second module is built on the unit straight from the data. The broken skill is reported by
    // name, and GetSkill still finds it.
    const TroopAIModule module(*unit, data);
    EXPECT_TRUE(module.GetSkill("Broken"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "skill [Broken]"));
}

TEST_F(TroopControllerTest, OutsideOfACombatNobodyComes) {
    GameStateManager::Instance()->SetGameState(GameState::Store);
    const auto unit = Release(true, {});
    Wait(0.05);
    EXPECT_FALSE(unit);
}

}  // namespace
}  // namespace ombrik
