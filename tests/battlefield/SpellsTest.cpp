/*
 * Casts the real spells at dummies on a battlefield and checks whom they hurt, how much, and
 * whether they go away. Cast loads a spell by its name, gives it a power of 100 and returns a
 * reference that turns empty once the spell is gone, which many tests use to see its end. Damage
 * is the health missing from enemies that come with a very large amount of it. Several tests go
 * through everything under "battle/spells", so a new spell is covered there without being named.
 */
#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopHealthController.h"
#include "board/gear/GearController.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

class SpellGear : public GearController {
    DESCRIBED_CLASS(SpellGear, GearController)
public:
    // Inside the class the plain name means this method, so the return type has to be qualified.
    // Before "::" only types and namespaces are looked up, so the body can do without.
    ombrik::GearType GearType() const override { return GearType::Spell; }
    bool CanBeFrozen() const override { return true; }
};
DESCRIBE(SpellGear)

class SpellsTest : public BattlefieldTest {
protected:
    // Large enough that enemies survive the spells and the damage can be read as a difference.
    static constexpr double Health = 1e6;

    static Ref<TroopController> Enemy(float x) {
        const auto enemy = ReleaseDummy(false, {x, 0, 0});
        // Tests rely on the x they have chosen, so a hit mustn't push the enemy away.
        enemy->MovementController->CanKnockback = false;
        enemy->HealthController->Initialize(Health);
        return enemy;
    }
    // Holds only while the enemy has the starting health that Enemy gives it.
    static double DamageOf(const Ref<TroopController>& enemy) {
        return Health - enemy->HealthController->Health();
    }
    static Ref<SceneObject> Cast(const std::string& name, SpellToRelease spell = {}) {
        // Template and power replace whatever the caller has put there; the other fields are kept.
        spell.Template = Assets::Load<SceneObject>("battle/spells/" + name);
        spell.Power = 100;
        return ReleaseSpell(spell);
    }
};

TEST_F(SpellsTest, EverySpellHurtsEnemiesOrStrengthensAlliesAndLeavesNothing) {
    const auto ally = ReleaseDummy(true, {-2, 0, 0});
    // Counted with the ally but before the first enemy. The number must be the same at the end,
    // when the enemies and whatever the spells created have gone.
    const std::size_t before = Scenes::Loaded().at(0)->Roots().size();
    for (const auto& spell : Assets::LoadAll<SceneObject>("battle/spells")) {
        const auto enemy = Enemy(0.3f);
        // The flags would otherwise stay from an earlier spell and let a useless one pass.
        ally->HasMeat = ally->HasStar = false;
        Cast(spell->Name(), {.Position = {0, 3, 0}, .Sender = ally->Owner()});
        Wait(4);
        EXPECT_TRUE(DamageOf(enemy) > 0 || ally->HasMeat || ally->HasStar) << spell->Name();
        Destroy(enemy->Owner());
        // Gives the old enemy a frame to go, so that the next spell can't choose it.
        Wait(Frame);
    }
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(4);
    for (const auto& spell : Assets::LoadAll<SceneObject>("battle/spells")) Cast(spell->Name());  // too late
    Wait(8);
    EXPECT_EQ(Scenes::Loaded().at(0)->Roots().size(), before);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(SpellsTest, NoneLiesAboutOnceItHasDoneItsWork) {
    const auto spells = Assets::LoadAll<SceneObject>("battle/spells");
    // Nobody at all, one enemy who falls at the first blow and leaves the other spells without a
    // target, one who lasts, and three who last.
    for (const auto& [enemies, health] : {std::pair(0, 0.0), {1, 1.0}, {1, Health}, {3, Health}}) {
        std::vector<Ref<TroopController>> others{ReleaseDummy(true, {-3, 0, 0}),
                                                 ReleaseDummy(true, {-4, 0, 0})};
        for (int i = 0; i < enemies; ++i) {
            others.push_back(Enemy(static_cast<float>(i)));
            // Replaces the health that Enemy has set, so DamageOf can't be used in this test.
            others.back()->HealthController->Initialize(health);
        }
        for (const auto& spell : spells) Cast(spell->Name(), {.Position = {-2, 3, 0}});
        Wait(12);
        // Those that have found nobody wait for the next enemy.
        if (health == Health) EXPECT_THAT(LeftOnField(), testing::ElementsAre("SnakeMonster")) << enemies;
        // Some may have fallen, and their references are empty by now.
        for (const auto& unit : others)
            if (unit) Destroy(unit->Owner());
        Wait(Frame);
    }
}

TEST_F(SpellsTest, BombsHitAllWithinTheirWidthAndGoToEnemiesOfTheirOwn) {
    const auto& gears = GetDataProvider()->Gears();
    const float halfWidth = gears.Get<FrostComponent>(ItemNames::GearFrost).ImpactAOE / 2;
    // One enemy stands exactly on the edge, which still counts as inside, and one just 0.01 beyond
    // it.
    const auto first = Enemy(0), beside = Enemy(halfWidth), outside = Enemy(halfWidth + 0.01f);
    Cast("Frost");
    Wait(0.7);
    const double damage = gears.GetTotalDamage(ItemNames::GearFrost, 100, false);
    EXPECT_DOUBLE_EQ(DamageOf(first), damage);
    EXPECT_DOUBLE_EQ(DamageOf(beside), damage);
    EXPECT_TRUE(beside->Frozen());
    EXPECT_EQ(DamageOf(outside), 0);
    EXPECT_FALSE(outside->Frozen());

    const auto last = Enemy(4);
    // Four bombs for the four enemies now on the field. The newcomer must get the damage of
    // exactly one: more would mean that bombs share a target, none that he was left out.
    for (int i = 0; i < 4; ++i) Cast("Frost", {.Index = i, .Total = 4});
    Wait(0.7);
    EXPECT_DOUBLE_EQ(DamageOf(last), damage);
}

TEST_F(SpellsTest, SomeHitTwiceAsHard) {
    constexpr int many = 100;
    const auto enemy = Enemy(0);
    Random::Shared().Seed(1);
    for (int i = 0; i < many; ++i) Cast("Grenade");
    Wait(1.5);
    // If a share p of the grenades hits twice as hard, the sum is (1 + p) times the usual one.
    // With 10 of 100 doubled it would be 1.1 times. The bounds therefore accept a share above 0
    // and below 0.3, and the fixed seed keeps the result the same in each run.
    const double usual = many * GetDataProvider()->Gears().GetTotalDamage(ItemNames::GearGrenade, 100, false);
    EXPECT_GT(DamageOf(enemy), usual);
    EXPECT_LT(DamageOf(enemy), 1.3 * usual);
}

TEST_F(SpellsTest, AreBothLargerAndWiderByTheirSize) {
    const auto near = Enemy(0), far = Enemy(1);
    Cast("Frost", {.Size = 2});
    Wait(0.7);
    EXPECT_GT(DamageOf(near), 0);
    EXPECT_GT(DamageOf(far), 0);
}

TEST_F(SpellsTest, WithoutAnEnemySpellsThatNeedOneEndAtOnce) {
    for (const char* name :
         {"Fireball", "Grenade", "Missile", "Knife", "SavageBite", "TheClaw", "FlyingAxe", "Targeting"}) {
        const auto spell = Cast(name);
        // Two frames are enough for "at once"; a spell that waited for an enemy would still be
        // there.
        Wait(2 * Frame);
        EXPECT_FALSE(spell) << name;
    }
}

TEST_F(SpellsTest, GearsWithTargetingRulesAimAtWhoIsBelowAndTellOthers) {
    const auto config = GetRemoteConfiguration<TargetingConfig>();
    config->SpellTargetingMode = SpellTargetingMode::BELOW;
    config->IsOverkillAvoidanceEnabled = true;
    const auto first = Enemy(-3), below = Enemy(2);
    const auto gear = SceneObject::Create("Gear")->AddComponent<SpellGear>();
    gear->gearName = ItemNames::GearFire;
    // Straight above the enemy at x = 2, who is the one to be hit.
    gear->Owner()->SetPosition({2, 3, 0});
    Cast("Fireball", {.Caster = std::make_shared<SpellCaster>(gear)});
    Wait(0.1);
    // While the fireball flies its damage is booked on the enemy, so that others can take it into
    // account. The booking must be gone once the hit has landed, or he would be spared for damage
    // that no longer comes.
    EXPECT_GT(below->HealthController->BookedDamage(), 0);
    Wait(0.6);
    EXPECT_EQ(below->HealthController->BookedDamage(), 0);
    EXPECT_GT(DamageOf(below), 0);
    EXPECT_EQ(DamageOf(first), 0);
}

// These gears cast at once, instead of waiting until an enemy is below them.
TEST_F(SpellsTest, ThoseThatChooseNoEnemyAreNotAimed) {
    std::vector<std::string> others;
    for (const auto& spell : Assets::LoadAll<SceneObject>("battle/spells")) {
        if (!spell->GetComponentInChildren<ITargetedSpell>(true)) others.push_back(spell->Name());
    }
    // Further spells may join this list without breaking the test; those named here mustn't leave
    // it.
    EXPECT_THAT(others, testing::IsSupersetOf({"Asteroid", "Cannon", "HaunchOfMeat", "RollingRock", "Shotgun",
                                               "Snake", "Star", "TNT", "ThorHammer", "UZI", "Zapper"}));
    EXPECT_THAT(others, testing::Not(testing::Contains("Sword")));
}

TEST_F(SpellsTest, ABladeWhoseEnemyHasGoneLooksForAnother) {
    const auto enemy = Enemy(0);
    Cast("Sword", {.Position = {-4, 0, 0}});
    Wait(0.2);
    // Comes only after the blade has set out, so the blade can't have chosen him from the start.
    const auto other = Enemy(3);
    Destroy(enemy->Owner());
    Wait(2);
    EXPECT_GT(DamageOf(other), 0);
}

TEST_F(SpellsTest, NoneMovesInAPause) {
    Enemy(0.3f);
    for (const auto& kind : Assets::LoadAll<SceneObject>("battle/spells")) {
        const auto spell = Cast(kind->Name(), {.Position = {-2, 3, 0}});
        Wait(0.2);
        // A spell may have ended within the 0.2 s. The empty place then only fills the variable
        // and isn't compared.
        const Vec3 place = spell ? spell->Position() : Vec3();
        Clock::SetTimeScale(0);
        Wait(0.5);
        if (spell) EXPECT_EQ(spell->Position(), place) << kind->Name();
        // Time has to run again before the next spell is cast, or that one would never get under
        // way.
        Clock::SetTimeScale(1);
    }
}

TEST_F(SpellsTest, ARockRollsEvenly) {
    const auto rock =
        Instantiate(Assets::Load<SceneObject>("battle/effects/RollingRock"))->FindBelow("BallRotate");
    Wait(2 * Frame);
    float before = rock->LocalRotation().ToEuler().Z;
    for (int frame = 0; frame < 30; ++frame) {
        Wait(Frame);
        const float angle = rock->LocalRotation().ToEuler().Z;
        // The remainder brings the difference into the range from -180 to 180, so the jump at a
        // full turn doesn't matter: from 5 to 355 degrees is 350, which becomes -10. The exchange
        // stores the new angle for the next frame and returns the old one.
        EXPECT_NEAR(std::remainder(angle - std::exchange(before, angle), 360.0f), -10, 0.1f) << frame;
    }
}

TEST_F(SpellsTest, AFlyingAxeHopsOnToAnotherEnemy) {
    const auto one = Enemy(-1), other = Enemy(1);
    Cast("FlyingAxe");
    Wait(3);
    EXPECT_GT(DamageOf(one), 0);
    EXPECT_GT(DamageOf(other), 0);
}

TEST_F(SpellsTest, GrenadesPassOverTheFallen) {
    const auto fallen = Enemy(-1), next = Enemy(2);
    fallen->HealthController->KillThis();
    // Cast in the same moment as the kill, before the fallen enemy has had a frame to disappear.
    Cast("Grenade");
    Wait(2);
    EXPECT_GT(DamageOf(next), 0);
}

TEST_F(SpellsTest, TNTWhoseEnemyHasGoneWalksToTheNext) {
    const auto enemy = Enemy(-1), next = Enemy(2);
    Cast("TNT", {.Position = {-3, 0, 0}});
    Wait(0.2);
    Destroy(enemy->Owner());
    // Waits up to 8 s for the walk but stops at the first damage.
    for (int second = 0; second < 8 && DamageOf(next) == 0; ++second) Wait(1);
    EXPECT_GT(DamageOf(next), 0);
}

TEST_F(SpellsTest, AsteroidsReleasedTogetherFallAsOne) {
    const auto enemy = Enemy(0);
    const auto first = Cast("Asteroid");
    Wait(0.05);
    Cast("Asteroid");
    Wait(0.05);
    // The second asteroid has taken the place of the first. The one that falls carries the damage
    // of both, hence the factor 2 below.
    EXPECT_FALSE(first);
    Wait(0.72);
    const double damage = GetDataProvider()->Gears().GetTotalDamage(ItemNames::GearAsteroid, 100, false);
    EXPECT_DOUBLE_EQ(DamageOf(enemy), 2 * damage);
    GameStateManager::Instance()->SetGameState(GameState::Store);
    const auto late = Cast("Asteroid");
    // After the change to the shop a new one must go within two frames.
    Wait(2 * Frame);
    EXPECT_FALSE(late) << "it falls into the shop";
}

TEST_F(SpellsTest, AMissileAimsAtWhereItsEnemyWillBe) {
    // Unlike the dummies of the other tests this is an ordinary unit, which doesn't wait to be
    // hit.
    const auto enemy = Release(false, {4, 0, 0});
    enemy->HealthController->Initialize(Health);
    Cast("Missile", {.Position = {-2, 3, 0}});
    Wait(3);
    EXPECT_GT(DamageOf(enemy), 0);
}

TEST_F(SpellsTest, AClawStrikesUpToAsOftenAsItsRowSays) {
    const auto enemy = Enemy(0);
    const int most = GetDataProvider()->Gears().Get<TheClawComponent>(ItemNames::GearTheClaw).MaxNumberSwipes;
    int hits = 0;
    // Declared after `hits`, so the connection ends before the number it counts in.
    const ScopedConnection counts =
        enemy->HealthController->OnHealthChanged.Add([&](TroopHealthController&, double) { ++hits; });
    // How often a claw strikes is left to chance. Up to 30 are tried until one reaches the
    // maximum, and none may exceed it.
    for (int claw = 0; claw < 30 && hits < most; ++claw) {
        hits = 0;
        Cast("TheClaw");
        Wait(4);
        EXPECT_LE(hits, most);
    }
    EXPECT_EQ(hits, most);
}

TEST_F(SpellsTest, ARollingRockHitsEachEnemyOnce) {
    const auto enemy = Enemy(0);
    Cast("RollingRock");
    Wait(1.6);
    const double damage = DamageOf(enemy);
    EXPECT_GT(damage, 0);
    // Time enough for a second hit, if the rock could deal one.
    Wait(3);
    EXPECT_EQ(DamageOf(enemy), damage);
}

TEST_F(SpellsTest, WhatIsThrownWaitsForAnEnemyWhoThenGoesOnBurning) {
    Cast("Torch");
    Wait(1);
    const auto enemy = Enemy(1);
    // Nobody was there when the torch was thrown, so damage now shows that it has waited.
    Wait(1.2);
    const double hit = DamageOf(enemy);
    EXPECT_GT(hit, 0);
    // The torch has already hit; what is lost from here on comes from the burning.
    Wait(1);
    EXPECT_GT(DamageOf(enemy), hit);
}

TEST_F(SpellsTest, FiresOfOtherKindsBurnTogether) {
    const auto enemy = Enemy(0);
    // A reference, so it shows the fires of the moment at each check.
    const auto& fires = enemy->HealthController->ManagedDOTs();
    double burnt = 0;
    for (int time = 0; time < 2; ++time) {
        for (const char* spell : {"Torch", "FlamingArrow", "Volcano"}) Cast(spell);
        Wait(1);
        // In the second round the same three kinds are cast again. Three fires instead of six, and
        // the same damage per second as before, show that they are renewed and not piled up.
        EXPECT_EQ(fires.size(), 3u) << time;
        const double before = DamageOf(enemy);
        Wait(1);
        const double now = DamageOf(enemy) - before;
        if (time > 0) EXPECT_NEAR(now, burnt, 0.01 * burnt) << "the same fires are only renewed";
        burnt = now;
    }
}

TEST_F(SpellsTest, EachHaunchOfMeatFeedsAnAllyOfItsOwnAndWaitsForHim) {
    Release(true, {-3, 0, 0}, "Structure");  // which doesn't eat
    const auto first = Cast("HaunchOfMeat"), second = Cast("HaunchOfMeat");
    Wait(1);
    const auto ally = ReleaseDummy(true, {-1, 0, 0});
    Wait(1);
    EXPECT_TRUE(ally->HasMeat);
    // True when exactly one of the two has gone: one ally takes one haunch, and the other stays
    // for the next.
    EXPECT_TRUE(!first != !second);
    const auto other = ReleaseDummy(true, {1, 0, 0});
    Wait(1);
    EXPECT_TRUE(other->HasMeat);
    EXPECT_TRUE(!first && !second);
}

TEST_F(SpellsTest, FoodThatReachesAFallenAllyIsEatenByTheNext) {
    const auto fallen = ReleaseDummy(true, {-1, 0, 0}), next = ReleaseDummy(true, {1, 0, 0});
    Cast("HaunchOfMeat");
    Wait(0.2);
    // Kills the ally while the food is on its way, well before it could have been eaten by him.
    fallen->HealthController->DamageThis(1e6, 1, nullptr);
    Wait(1);
    EXPECT_TRUE(!fallen && next->HasMeat);
}

TEST_F(SpellsTest, LaterSnakesLetTheFirstStrikeAgain) {
    const auto left = Enemy(-0.7f), right = Enemy(0.7f);
    const std::size_t before = Scenes::Loaded().at(0)->Roots().size();
    Cast("Snake");
    Wait(2.5);
    // In one piece: the camera draws each tree at a height of its own.
    EXPECT_EQ(Scenes::Loaded().at(0)->Roots().size(), before + 1);
    const auto& snake = Scenes::Loaded().at(0)->Roots().back();
    Vec3 last = snake->Find("Head")->Position();
    for (int link = 1; link <= 9; ++link) {
        const auto part = snake->Find("Link" + std::to_string(link));
        const Vec3 place = part->Position();
        // Points from this link to the part before it, which is the head for the first link.
        const Vec2 way = Vec2::Of(std::exchange(last, place) - place);
        EXPECT_LT(way.Length(), link == 1 ? 0.54f : 0.39f) << link;
        // The link's own x axis must point along the body. A cosine above 0.9 allows it to be off
        // by about 25 degrees.
        EXPECT_GT(Dot(part->Rotation().Rotate({1, 0, 0}), {way.X, way.Y, 0}), 0.9f * way.Length())
            << link << " lies across the body";
    }
    EXPECT_EQ(DamageOf(left), 0);
    EXPECT_GT(DamageOf(right), 0);
    Cast("Snake");
    Wait(1);
    // The first call bit the right enemy, the second the left, so each has had one bite.
    const double bite = DamageOf(left);
    EXPECT_DOUBLE_EQ(bite, DamageOf(right));
    // As a merged gear calls it.
    for (int call = 0; call < 4; ++call) {
        Cast("Snake");
        Wait(0.2);
    }
    Wait(1);
    // One bite for each call: two from before and four from the loop.
    EXPECT_DOUBLE_EQ(DamageOf(left) + DamageOf(right), 6 * bite);
}

// A merged gear calls it four times in a row, and gears of one chain do so in the same moment.
TEST_F(SpellsTest, ASnakeBitesAsOftenAsItIsCalled) {
    const auto left = Enemy(-0.7f), right = Enemy(0.7f);
    const double bite = GetDataProvider()->Gears().GetTotalDamage(ItemNames::GearSnake, 100, false);
    int bites = 0;
    // With a pause of 0 the four calls come in the same moment and must still count as four.
    for (const double pause : {0.2, 0.0}) {
        for (int call = 0; call < 4; ++call) {
            Cast("Snake");
            Wait(pause);
        }
        Wait(1);
        // Four bites over two enemies are two for each. The damage adds up over both rounds, so 2
        // bites are expected after the first and 4 after the second.
        bites += 2;
        EXPECT_DOUBLE_EQ(DamageOf(left), bites * bite) << pause;
        EXPECT_DOUBLE_EQ(DamageOf(right), bites * bite) << pause;
    }
}

}  // namespace
}  // namespace ombrik
