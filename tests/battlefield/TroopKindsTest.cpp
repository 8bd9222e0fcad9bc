/*
 * Plays short fights between real kinds of units and dummies and checks that what is peculiar to a
 * kind doesn't break a fight. Some tests stage one kind with dummies around it; others go through
 * the kinds under battle/troops and compare a unit's state before and after, or the fights of the
 * two sides with each other. Enemies often get 1e9 health so that they survive. Loops over several
 * fights clear the field in between, since leftovers would join the next one.
 */
#include "battlefield/targeting/TargetingConfig.h"
#include "battlefield/units/TroopKinds.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "actions/perks/APerkSO.h"
#include "battlefield/effects/OrbController.h"
#include "battlefield/effects/TetherLines.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "battlefield/units/TroopStatsModule.h"
#include "debug/simulator/FightSetup.h"
#include "framework/RemoteConfigService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/core/Clock.h"
#include "platform/data/Format.h"
#include "platform/data/JsonReader.h"
#include "platform/data/Random.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

// Units with behaviour that no other kind has.
class TroopKindsTest : public BattlefieldTest {
public:
    using BattlefieldTest::Release, BattlefieldTest::ReleaseDummy, BattlefieldTest::Wait;

protected:
    static std::size_t Count(bool isAlly) {
        return TroopHelper::GetCharacterManager(isAlly)->AllCharacters().size();
    }
};

TEST_F(TroopKindsTest, NobodyTouchesAWhisper) {
    const auto whisper = Release(false, {1, 0, 0}, "Whisper");
    const auto attacker = Release(true, {0.5f, 0, 0});
    Wait(1);
    EXPECT_FALSE(attacker->TargetEnemy);
    // A blow that would kill it many times over is dealt past the targeting, so the whisper has to
    // resist it itself.
    TroopCombatController::ApplyDamage(whisper, 1e9, 1, attacker);
    EXPECT_TRUE(whisper->IsAlive());
}

TEST_F(TroopKindsTest, AnIceWallFreezesThoseAroundItHoweverItEnds) {
    for (const bool isStruckDown : {true, false}) {
        const auto wall = Release(true, {0, 0, 0}, "IceWall");
        const auto near = ReleaseDummy(false, {0.8f, 0, 0}), far = ReleaseDummy(false, {4, 0, 0});
        Wait(0.5);
        if (isStruckDown) wall->HealthController->KillThis();
        // Without a blow the wall has to end by itself within these 840 frames.
        for (int i = 0; i < 14 * 60 && wall; ++i) Engine::Step(Frame);
        EXPECT_FALSE(wall);
        EXPECT_TRUE(near->Frozen()) << isStruckDown;
        EXPECT_FALSE(far->Frozen());
        near->HealthController->KillThis();
        far->HealthController->KillThis();
        Wait(0.5);
    }
}

TEST_F(TroopKindsTest, SkinsThatHurtThrowPartOfABlowBack) {
    // Of the blow of 10 the first skin returns 3 and the second 2.5, while Chompy returns nothing.
    for (const auto& [name, left] : {std::pair("MechaFairy", 97.0), {"Cactus", 97.5}, {"Chompy", 100.0}}) {
        const auto attacker = ReleaseDummy(false, {1, 0, 0});
        TroopCombatController::ApplyDamage(Release(true, {0, 0, 0}, name), 10, 1, attacker);
        EXPECT_NEAR(attacker->HealthController->Health(), left, 1e-3) << name;
        // Only the strongest skin counts, so an ability that is weaker is for others.
        const auto ability = Assets::Load<GearPerkSO>("items/Abilities/StrikeBack");
        const auto gear = Assets::Load<ScriptableGear>("items/Gears/" + std::string(name));
        EXPECT_EQ(ability->IsFor(*gear), left == 100) << name;
    }
}

TEST_F(TroopKindsTest, HatredHidesBehindOthersButNotBehindItsKind) {
    const auto hatred = Release(false, {3, 0, 0}, "Hatred");
    // Another of its own kind behind it isn't enough to hide it.
    Release(false, {3.5f, 0, 0}, "Hatred");
    Wait(1.1);
    EXPECT_TRUE(hatred->IsTargetable());
    const auto other = ReleaseDummy(false, {4, 0, 0});
    Wait(1.1);
    EXPECT_FALSE(hatred->IsTargetable());
    other->HealthController->KillThis();
    Wait(1.3);
    EXPECT_TRUE(hatred->IsTargetable());
}

TEST_F(TroopKindsTest, AFlubberShowsItsSideAndSplitsOnce) {
    for (const bool isAlly : {true, false}) {
        // Released on the opposite side first, so that what it shows has to follow the change of
        // sides.
        const auto flubber = Release(!isAlly, {0, 0, 0}, "Flubber");
        flubber->ChangeSide(isAlly);
        EXPECT_EQ(flubber->Owner()->Find("Tilt/Body/Friendly")->IsActive(), isAlly);
        EXPECT_EQ(flubber->Owner()->Find("Tilt/Body/Grim")->IsActive(), !isAlly);
        Wait(0.1);
        flubber->HealthController->KillThis();
        Wait(0.5);
        EXPECT_EQ(Count(isAlly), 2u);
        // Goes through a copy, since the deaths may change the list itself. The drops have a power
        // of 35 and leave nothing behind, so the splitting ends with them.
        for (const auto& drop : std::vector(TroopHelper::GetAllyTroops(isAlly))) {
            EXPECT_FLOAT_EQ(drop->Power, 35);
            drop->HealthController->KillThis();
        }
        Wait(0.5);
        EXPECT_EQ(Count(isAlly), 0u);
    }
}

TEST_F(TroopKindsTest, ThePossessedComeBackAndTheWrappedGetOnAgain) {
    const auto victim = Release(false, {1, 0, 0});
    const auto rat = Release(true, {0, 0, 0}, "PossessedRat");
    Wait(1.5);
    EXPECT_TRUE(victim->IsAlly());
    rat->HealthController->KillThis();
    Wait(4);
    EXPECT_FALSE(victim->IsAlly());

    // Read once the victim is back on its side, as the measure for the end of the wrapping.
    const double speed = victim->MovementController->MovementSpeed();
    victim->HealthController->Initialize(1e9);
    const auto mummy = Release(true, victim->Owner()->Position() + Vec3{-1, 0, 0}, "Mummy");
    Wait(1.5);
    EXPECT_LT(victim->MovementController->MovementSpeed(), speed);
    mummy->HealthController->KillThis();  // its effect on the victim goes on for a while
    Wait(4);
    EXPECT_EQ(victim->MovementController->MovementSpeed(), speed);
}

// Curses, encouragement and all else that a skill does to others for a while.
TEST_F(TroopKindsTest, NothingThatAUnitDoesToOthersOutlastsItForEver) {
    // Puts what others may change about a unit into one line, so that two moments compare as text
    // and a failure shows both. The health is left out, as blows change it for good.
    const auto state = [](const Ref<TroopController>& unit) {
        if (!unit) return std::string("gone");
        return fmt::format(
            "damage {}, speed {}, hurt by {}, acts {}, ally {}",
            unit->StatsModule->GetStatValue(StatNames::DAMAGE), unit->MovementController->MovementSpeed(),
            unit->HealthController->GetReceivedDamageMultiplier(), unit->CanExecuteSkill(), unit->IsAlly());
    };
    for (const auto& kind : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
        if (!kind->troopController) continue;
        for (const double lifetime : {1.6, 3.0}) {
            Release(true, {-1, 0, 0}, kind->Asset::Name());
            const auto enemy = ReleaseDummy(false, {0.3f, 0, 0}),
                       friendly = ReleaseDummy(true, {-1.5f, 0, 0});
            for (const auto& other : {enemy, friendly}) other->HealthController->Initialize(1e9);
            const std::string before = state(enemy) + "; " + state(friendly);
            Wait(lifetime);
            for (const bool isAlly : {true, false}) {
                // Kills whatever the unit has called up as well, but spares the two that are
                // compared.
                for (const auto& other : std::vector(TroopHelper::GetAllyTroops(isAlly)))
                    if (other != enemy && other != friendly) other->HealthController->KillThis();
            }
            Wait(5);
            EXPECT_EQ(state(enemy) + "; " + state(friendly), before) << kind->Asset::Name();
            EXPECT_THAT(LeftOnField(), testing::IsEmpty()) << kind->Asset::Name();
            for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
            Wait(0.5);
        }
    }
}

// Who pays for double speed gets the same fights, and so does who plays on a slow phone.
TEST_F(TroopKindsTest, BeamsOrbsAndVolleysHitAsOftenAtAnySpeed) {
    // Steps of real time shrink as the speed grows, so that each brings `frame` seconds of the
    // fight and 12 s are played. At speed 2 a step of frame / 2 counts twice.
    const auto fight = [](const char* name, double speed, double frame) {
        const auto enemy = ReleaseDummy(false, {1, 0, 0});
        enemy->HealthController->Initialize(1e9);
        // The same seed for each fight leaves speed and frame as the differences.
        Random::Shared().Seed(1);
        Release(true, {-0.5f, 0, 0}, name);
        Clock::SetTimeScale(speed);
        for (double passed = 0; passed < 12; passed += frame) Engine::Step(frame / speed);
        // The time scale is shared, so it is reset before the field is cleared and time goes on.
        Clock::SetTimeScale(1);
        const double health = enemy->HealthController->Health();
        for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
        Wait(0.5);
        return 1e9 - health;
    };
    for (const char* name : {"BeamBot", "MechaFairy", "FlyingDemon"}) {
        const double damage = fight(name, 1, Frame);
        EXPECT_GT(damage, 0);
        EXPECT_NEAR(fight(name, 2, Frame), damage, 0.05 * damage) << name;
        EXPECT_NEAR(fight(name, 1, 2 * Frame), damage, 0.05 * damage) << name;
    }
}

// Drawn for each tick and everybody before it, a small chance to stun stopped the whole field.
TEST_F(TroopKindsTest, ABeamIsOneStrikeAtWhomItAimsAt) {
    const auto near = ReleaseDummy(false, {1, 0, 0}), behind = ReleaseDummy(false, {2, 0, 0});
    for (const auto& enemy : {near, behind}) enemy->HealthController->Initialize(1e9);
    const auto bot = Release(true, {-0.5f, 0, 0}, "BeamBot");
    // 100 s is longer than the test, so a stun at any moment of the beam still shows at the end.
    const auto stun =
        ReadJson<SkillData>(
            R"({"Actions": [{"$type": "StunData", "Targets": ["onHitTargets"], "StunDuration": 100}]})")
            .Actions;
    bot->AIModule->OnHitActions.AddActions(this, stun);
    Wait(2);
    // The beam passes through and hurts the one behind too, but what goes with a hit meets the
    // first alone.
    EXPECT_LT(behind->HealthController->Health(), 1e9);
    EXPECT_FALSE(near->CanExecuteSkill());
    EXPECT_TRUE(behind->CanExecuteSkill());
}

TEST_F(TroopKindsTest, ABruteThrowsTheWeakOffTheField) {
    Release(true, {0, 0, 0}, "ZombieBrute");
    const auto victim = ReleaseDummy(false, {1.2f, 0, 0});
    victim->HealthController->Initialize(1e9);
    // A tenth of its health is left, which makes it weak enough to be thrown.
    victim->HealthController->DamageThis(9e8, 1, nullptr);
    Wait(0.3);
    EXPECT_FALSE(victim->IsTargetable());
    Wait(2.5);
    EXPECT_FALSE(victim);
    EXPECT_EQ(Count(false), 0u);  // otherwise the wave would never end
}

// Otherwise both sides could stand there for ever.
// Outside of it nobody could strike it.
TEST_F(TroopKindsTest, ARobotDrivesBackWithItsVictimOnlyToTheEdgeOfTheField) {
    const auto robot = Release(false, {3.5f, 0, 0}, "RobotBossMelee");
    const auto victim = ReleaseDummy(true, {2, 0, 0});
    victim->HealthController->Initialize(1e6);
    float furthest = 0;
    for (double passed = 0; passed < 8; passed += Frame) {
        Engine::Step(Frame);
        // The greatest x is kept frame by frame, as the robot may have come back before the end.
        furthest = std::max(furthest, robot->Owner()->Position().X);
    }
    EXPECT_GT(victim->Owner()->Position().X, 2.2f);
    EXPECT_LT(furthest, 5);
}

TEST_F(TroopKindsTest, WhoeverStopsBeforeAnEnemyStrikesItFromThere) {
    const std::set<std::string> harmless{"DummyTarget", "IceWall", "Structure", "Whisper"};
    for (const auto& [mode, isAlly] : {std::pair(UnitTargetingMode::CONTROL, true),
                                       {UnitTargetingMode::IDEAL, true},
                                       {UnitTargetingMode::IDEAL, false}}) {
        const float ahead = isAlly ? 1 : -1;
        GetRemoteConfiguration<TargetingConfig>()->UnitTargetingMode = mode;
        for (const auto& kind : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
            const std::string name = kind->Asset::Name();
            if (!kind->troopController || harmless.contains(name)) continue;
            const auto unit = Release(isAlly, {-2 * ahead, 0, 0}, name);
            const auto enemy = ReleaseDummy(!isAlly, {3 * ahead, 0, 0});
            enemy->HealthController->Initialize(1e9);
            // Possessed it would change sides and might not be struck.
            enemy->Data.PossessionImmune = true;
            const float touching = 3 - unit->Data.Width - enemy->Data.Width;
            // How far from touching the unit stops: its attack range in one mode, 0.6 of it in the
            // other but at least its own width. With a range of 2 and a width of 0.5 that makes 2
            // or 1.2; with a range of 0.5 it makes 0.5 either way.
            const float reach = mode == UnitTargetingMode::IDEAL
                                    ? unit->Data.AttackRange
                                    : std::max(0.6f * unit->Data.AttackRange, unit->Data.Width);
            // Puts the unit 0.001 nearer than where it stops, so it needn't walk and has to strike
            // from there. With widths of 0.3 and a reach of 1 that is 3 - 0.6 - 1 + 0.001 = 1.401.
            unit->Owner()->SetPosition({ahead * (touching - reach + 0.001f), 0, 0});
            Wait(8);
            EXPECT_TRUE(enemy->HealthController->IsHurt())
                << name << " stops " << reach << " before an enemy: the maxRange of its skill is too short";
            FightSetup::Clear();
            Wait(0.5);
        }
    }
}

// What a unit does to two hurt friends and three enemies, and where all are then, as its own side sees it.
struct Story {
    std::string Text;
    // Mirrored, so that ahead is positive for both sides; compared with a tolerance.
    std::vector<float> Places;

    // Plays the whole fight while it is constructed and leaves the field empty for the next one.
    // It checks with EXPECT, because an ASSERT doesn't compile in a constructor.
    Story(const std::string& kind, bool isAlly) {
        const float ahead = isAlly ? 1 : -1;
        // Both sides have to draw the same random numbers to be compared.
        Random::Shared().Seed(7);
        // Everybody but the unit itself starts at 5e8, half of 1e9, so less means hurt, more means
        // healed and just that means untouched. One who has gone gets the place 0, which keeps
        // both lists equally long.
        const auto tell = [&](const Ref<TroopController>& unit) {
            Places.push_back(unit ? ahead * unit->Owner()->Position().X : 0);
            if (!unit) return void(Text += "gone, ");
            const double health = unit->HealthController->Health();
            Text += health < 5e8 ? "hurt" : health > 5e8 ? "healed" : "well";
            Text += unit->IsAlly() == isAlly ? " friend, " : " enemy, ";
        };
        std::vector<Ref<TroopController>> others;
        const auto add = [&](bool isFriend, float x, float y) {
            // A friend of a unit on the enemies' side is an enemy of the player, which the
            // comparison gives: false == true is false.
            others.push_back(TroopKindsTest::ReleaseDummy(isAlly == isFriend, {ahead * x, y, 0}));
            others.back()->HealthController->Initialize(1e9);
            others.back()->HealthController->DamageThis(5e8);
        };
        const auto unit = TroopKindsTest::Release(isAlly, {ahead * -2.5f, 0, 0}, kind);
        add(true, -3, 0.2f);
        add(false, -0.5f, 0.1f);
        add(false, 0.3f, -0.1f);
        add(false, 2.2f, 0);
        TroopKindsTest::Wait(1);
        // The newcomer comes after 1 s, so that the speed told next shows whether effects reach
        // those who come later.
        add(true, -2.1f, -0.2f);
        Text = Format("A newcomer has a speed of {0:0.00}. ",
                      others.back()->MovementController->MovementSpeed());
        TroopKindsTest::Wait(6);
        for (const auto& other : others) tell(other);
        for (const bool side : {isAlly, !isAlly})
            Text += Format("{0} units, ", static_cast<int>(TroopHelper::GetAllyTroops(side).size()));
        // The opponents go first, so that the unit's last place shows whether it walks on.
        TroopHelper::GetCharacterManager(!isAlly)->ClearNow(false);
        TroopKindsTest::Wait(1);
        tell(unit);
        FightSetup::Clear();
        TroopKindsTest::Wait(4);
        const bool leavesAChest = kind == "Structure";
        EXPECT_EQ(LeftOnField().empty(), !leavesAChest) << kind;
    }
};

TEST_F(TroopKindsTest, DoTheSameForEachSide) {
    for (const auto& kind : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
        if (!kind->troopController) continue;
        const std::string name = kind->Asset::Name();
        const Story players(name, true), enemies(name, false);
        EXPECT_EQ(enemies.Text, players.Text) << name;
        EXPECT_THAT(enemies.Places, testing::Pointwise(testing::FloatNear(0.8f), players.Places)) << name;
    }
}

TEST_F(TroopKindsTest, WhoWalksToABossBehindHimStrikesIt) {
    const auto unit = Release(true, {0, 0, 0});
    const auto boss = ReleaseDummy(false, {-1.5f, 0, 0});
    boss->Data.TroopCategory = TroopCategory::Boss;
    Wait(3);
    EXPECT_TRUE(boss->HealthController->IsHurt());
    boss->HealthController->KillThis();
    Wait(1.5);
    // A point 1 before it in its own space lies at a greater x, so it faces the enemies' end.
    EXPECT_GT(unit->Owner()->ToWorld({1, 0, 0}).X, unit->Owner()->Position().X) << "he walks on backwards";
}

TEST_F(TroopKindsTest, AnAnchorDoesNothingMoreOnceItsThrowerIsStunnedOrDead) {
    constexpr double flies = 1.95, pulls = 2.4;
    // The first two cases stop the thrower while the anchor flies, by a stun and by death, and the
    // third stuns it while it is being pulled.
    for (const auto& [moment, dies] : {std::pair(flies, false), {flies, true}, {pulls, false}}) {
        const auto thrower = Release(true, {-3, 0, 0}, "Frankenstein");
        const auto target = ReleaseDummy(false, {2, 0, 0});
        // It can't walk, so a change of its place comes from the anchor.
        thrower->MovementController->AddMovementBlocker(this);
        Wait(moment);
        EXPECT_TRUE(thrower->AIModule->HasActiveSkill());
        const float place = thrower->Owner()->Position().X;
        EXPECT_EQ(place > -3, moment == pulls);
        if (dies)
            thrower->HealthController->InstantKillThis();
        else
            thrower->StunThis(2);
        Wait(0.7);
        // Stopped in flight the anchor mustn't reach its target, which can still act; once it
        // pulls it has already hit.
        EXPECT_EQ(target->CanExecuteSkill(), moment == flies);
        EXPECT_FALSE(Scenes::FindFirst<Anchor>());
        if (thrower) EXPECT_EQ(thrower->Owner()->Position().X, place);
        for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
        Wait(0.5);
    }
    EXPECT_FALSE(log.Contains(LogLevel::Error, ""));
}

TEST_F(TroopKindsTest, FirefliesHealOthersOnly) {
    Release(true, {0, 0, 0}, "Firefly");
    const auto other = Release(true, {0.5f, 0, 0}, "Firefly"), friendly = ReleaseDummy(true, {-0.5f, 0, 0});
    for (const auto& unit : {other, friendly}) {
        unit->HealthController->Initialize(1e6);
        unit->HealthController->DamageThis(1e5);
    }
    Wait(3);
    // Fireflies heal neither each other nor themselves, so this one keeps exactly what it had.
    EXPECT_EQ(other->HealthController->Health(), 9e5);
    EXPECT_GT(friendly->HealthController->Health(), 9e5);
}

TEST_F(TroopKindsTest, AMinotaurWhosePreyHasDiedWalksOn) {
    const auto minotaur = Release(true, {-4, 0, 0}, "Minotaur");
    const double speed = minotaur->MovementController->MovementSpeed();
    const auto prey = ReleaseDummy(false, {-0.5f, 0, 0});
    Wait(0.3);
    EXPECT_GT(minotaur->MovementController->MovementSpeed(), 2 * speed);
    // Its prey dies in the middle of the charge, where its speed is more than doubled; the usual
    // speed has to come back without a hit.
    prey->HealthController->InstantKillThis();
    Wait(0.3);
    EXPECT_FLOAT_EQ(minotaur->MovementController->MovementSpeed(), speed);

    const auto stunned = Release(true, {-4, 0, 0}, "Minotaur");
    ReleaseDummy(false, {-0.5f, 0, 0});
    Wait(0.3);
    // The stun ends after 0.1 s, so 0.2 s later the unit has its usual speed and neither stands
    // nor charges on.
    stunned->StunThis(0.1f);
    Wait(0.2);
    EXPECT_FLOAT_EQ(stunned->MovementController->MovementSpeed(), speed);
}

TEST_F(TroopKindsTest, EachOrbOfAFairyHitsAnEnemyOfItsOwn) {
    std::vector<Ref<TroopController>> enemies;
    for (const float x : {0.0f, 0.5f, 1.0f}) {
        enemies.push_back(ReleaseDummy(false, {x, 0, 0}));
        enemies.back()->HealthController->Initialize(1e9);
    }
    Release(true, {-1, 0, 0}, "MechaFairy");
    Wait(3.5);
    // With three enemies close together, orbs that chose the same one would leave the others
    // unhurt.
    for (const auto& enemy : enemies) EXPECT_TRUE(enemy->HealthController->IsHurt());

    const auto orb =
        Instantiate(Assets::Load<SceneObject>("battle/projectiles/FairyOrb"))->GetComponent<OrbController>();
    orb->Initialize(enemies[1]->Owner());
    // Its enemy falls right after this, before the orb has flown, so it has to vanish within 0.3 s
    // instead of staying.
    orb->Launch(enemies[0], nullptr, 0.2f);
    enemies[0]->HealthController->InstantKillThis();
    Wait(0.3);
    EXPECT_FALSE(orb) << "its enemy has fallen before its flight";
}

TEST_F(TroopKindsTest, WhatFliesAtAWalkingEnemyIsSeenToReachHim) {
    for (const char* name : {"MechaFairy", "BoneArcher", "Vulcan"}) {
        for (const float ahead : {1.0f, -1.0f}) {
            const auto enemy = ReleaseDummy(ahead < 0, {});
            enemy->HealthController->Initialize(1e9);
            Release(ahead > 0, {ahead * -2, 0, 0}, name);
            std::vector<float> misses;
            // At each change of health this looks for the nearest sprite that belongs to no unit
            // and keeps its distance along x. 99 stays if there is none, which fails the test as a
            // miss. The connection ends with the scope, since the callback writes to a local list.
            const ScopedConnection hits = enemy->HealthController->OnHealthChanged.Add([&](auto&, double) {
                misses.push_back(99);
                for (const auto& part : Scenes::FindAll<SpriteRenderer>()) {
                    if (part->Owner()->GetComponentInParent<TroopController>()) continue;
                    const float way = part->Owner()->Position().X - enemy->Owner()->Position().X;
                    misses.back() = std::min(misses.back(), std::abs(way));
                }
            });
            for (int i = 0; i < 180; ++i) {
                // Moved by hand away from the shooter, 0.01 a frame, so that a shot at its first
                // place would land behind it.
                enemy->Owner()->SetPosition({ahead * 0.01f * static_cast<float>(i), 0, 0});
                Engine::Step(Frame);
            }
            // The check of each miss passes on an empty list, so a shooter that doesn't hit has to
            // be caught here.
            EXPECT_FALSE(misses.empty()) << name;
            EXPECT_THAT(misses, testing::Each(testing::Lt(0.1f))) << name;
            FightSetup::Clear();
            Wait(0.5);
        }
    }
}

// At any moment of what it does.
TEST_F(TroopKindsTest, WhoeverWasStunnedIsAsBeforeAndWalksOn) {
    const auto state = [](const TroopController& unit) {
        const auto stars = unit.References->StunnedObject;
        return fmt::format("damage {}, speed {}, hurt by {}, acts {}, can be hit {}, sees stars {}, casts {}",
                           unit.StatsModule->GetStatValue(StatNames::DAMAGE),
                           unit.MovementController->MovementSpeed(),
                           unit.HealthController->GetReceivedDamageMultiplier(), unit.CanExecuteSkill(),
                           unit.IsTargetable() && unit.HealthController->Damageable,
                           stars && stars->IsActive(), unit.Animator()->GetBool("Special1"));
    };
    for (const auto& kind : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
        const std::string name = kind->Asset::Name();
        if (!kind->troopController || name == "Hatred") continue;  // which grows with each blow
        // The moments lie 0.35 s apart to meet leaps, casts and blows in different stages.
        for (const double moment : {0.35, 0.7, 1.05, 1.4, 1.75, 2.1, 2.45}) {
            const auto unit = Release(true, {-2.5f, 0, 0}, name);
            if (!unit->MovementController) break;
            const auto place = [&] { return unit->Owner()->Position().X; };
            const std::string before = state(*unit);
            const auto enemy = ReleaseDummy(false, {});
            enemy->HealthController->Initialize(1e9);
            enemy->Data.PossessionImmune = true;
            Wait(moment);
            unit->StunThis(0.5f);
            const float stunned = place();
            Wait(0.45);
            EXPECT_LT(std::abs(place() - stunned), 0.9f) << name << " does more than come down from its leap";
            enemy->HealthController->KillThis();
            // With the enemy dead and the stun over, 2 s have to suffice for whatever it had begun
            // to wear off.
            Wait(2);
            const float later = place();
            Wait(0.5);
            EXPECT_GT(place(), later) << name << " at " << moment;
            EXPECT_EQ(state(*unit), before) << name << " at " << moment;
            FightSetup::Clear();
            Wait(0.3);
        }
    }
}

TEST_F(TroopKindsTest, AShadeTurnsToTheOneBehindWhomItAppears) {
    const auto shade = Release(true, {-3, 0, 0}, "Shade");
    const auto prey = ReleaseDummy(false, {1, 0, 0});
    ReleaseDummy(false, {-0.5f, 0, 0});
    // The shade has to get behind the prey within these 120 frames, past the nearer enemy at -0.5.
    for (int i = 0; i < 120 && shade->Owner()->Position().X < 1; ++i) Engine::Step(Frame);
    EXPECT_GT(shade->Owner()->Position().X, 1);
    Wait(0.1);
    EXPECT_EQ(shade->TargetEnemy, prey);
    // It stands at a greater x than its prey, so it has to face the smaller x.
    EXPECT_LT(shade->Owner()->ToWorld({1, 0, 0}).X, shade->Owner()->Position().X) << "it shows its back";
}

TEST_F(TroopKindsTest, ANecromancerRaisesTheFallenOneAtATime) {
    Release(true, {-3, 0, 0}, "Necro");
    Wait(0.1);
    for (int i = 0; i < 3; ++i) ReleaseDummy(false, {3, 0, 0})->HealthController->KillThis();
    Wait(0.5);
    // The necromancer and one of the three that fell at the same time; all three would make 4.
    EXPECT_EQ(Count(true), 2u);
}

}  // namespace
}  // namespace ombrik
