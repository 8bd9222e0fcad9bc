/*
 * Fires projectiles on a small battlefield from JSON written in the tests, and checks where they
 * fly, whom they hit and when they end. A test hands an action list to Do, which reads it as a
 * skill and runs it for a unit, and then lets time pass with Wait. Results come back through the
 * parameters that the content writes, the health that troops have lost, and the number of
 * projectiles the service still counts. Content finds its enemy through the parameter "target",
 * which the fixture sets. A test whose content names "flight" must call SetFlight before Do.
 */
#include "battlefield/projectiles/ProjectileService.h"

#include <gmock/gmock.h>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopReferenceContainer.h"
#include "battlefield/units/TroopStatsModule.h"
#include "framework/BaseGameContext.h"
#include "framework/sequences/SequenceService.h"
#include "platform/content/TemplateReader.h"
#include "platform/core/Clock.h"
#include "tests/Battle.h"

namespace ombrik {

namespace {

// An archer, and an enemy with 100 health under "target".
class ProjectilesTest : public BattlefieldTest, public ReferenceResolver {
protected:
    // Members are initialised before this body runs, although they are declared further down, so
    // the target exists here.
    ProjectilesTest() { Blackboard().SetParameter(TroopParameter("target"), target); }

    // Creates the asset to which content in this test can refer as "flight".
    void SetFlight(const char* kind, const std::string& content) {
        // Replaces, and so destroys, the asset of an earlier call.
        flight = Type::Find(kind)->Create();
        JsonReader(ContentOptions()).Populate(flight.get(), flight->GetType(), Json::Parse(content));
    }
    void Do(const std::string& actions, const Ref<TroopController>& who) {
        SkillData skill;
        JsonReader(ContentOptions()).Read(skill, Json::Parse(R"({"actions": )" + actions + "}"));
        // The content reads and writes the parameters of whoever fires, while Blackboard and
        // Number look at those of `unit`.
        const LiveContext context{{who->AIModule.get(), who, who->StatsModule.get()},
                                  who->AIModule->Parameters};
        ombrik::Run(std::make_shared<ActionSequenceRunner>(skill.Actions, context, "test"));
    }
    void Do(const std::string& actions) { Do(actions, unit); }
    ParametersContainer& Blackboard() { return *unit->AIModule->Parameters; }
    int Number(const char* key) { return Blackboard().GetParameter(IntParameter(key)); }
    static std::size_t InFlight() { return BaseGameContext::Get<ProjectileService>()->Count(); }
    // Takes 100 as the full health, so it doesn't fit troops that start with another amount.
    static double Lost(const Ref<TroopController>& troop) { return 100 - troop->HealthController->Health(); }

    const Ref<TroopController> unit = ReleaseDummy(true, {-1, 0, 0});
    const Ref<TroopController> target = ReleaseDummy(false, {1, 0, 0});
    // Resolve hands out a bare pointer to this asset, so it has to live as long as content that
    // refers to it is in use.
    std::unique_ptr<Described> flight;

private:
    JsonReadOptions ContentOptions() {
        return {.RefuseUnknown = true, .Authored = true, .TypeKey = "type", .References = this};
    }
    // Until SetFlight has been called "flight" resolves to null, because a dynamic_cast of a null
    // pointer gives null. Other names go on to the real assets.
    Object* Resolve(const Json& json, const ReferenceType& type, JsonReader& reader) override {
        if (json.AsString() == "flight") return dynamic_cast<Object*>(flight.get());
        return TemplateReader::ResolveAsset(json.AsString(), type, reader);
    }
};

// The members of a Projectile object without its braces, so that a test can append more of them. A
// hit writes the troop to "hit", from which the Attack takes its victim.
const std::string Arrow =
    R"("prefabs": ["battle/projectiles/Arrow"], "targetHitOutput": "hit", "actionsOnHit": [{"Attack": {"targetInput": "hit"}}],
       "projectileLauncher": {"TargetedProjectileLauncher": {"projectileData": "battle/projectiles/Flights/Arrow", "target": "target"}})";
// A fragment like Arrow, but a hit adds 1 to the number "hits" instead of hurting anybody.
const std::string Hits =
    R"("actionsOnHit": [{"IntOperation": {"operation": "ADDITION", "modifierInput": 1, "valueOutput": "hits"}}])";

}  // namespace

TEST_F(ProjectilesTest, FlyInVolleysAndFollowTheirTarget) {
    Do(R"([{"Projectile": {)" + Arrow +
       R"(, "projectileFiredAmount": 3, "projectileSpawnedCounter": "fired"}}])");
    // The first arrow leaves within Do itself, before any time has passed. The second must come by
    // 0.15 s and the third between 0.15 s and 0.25 s, which evenly spaced shots meet with a gap
    // between 0.075 s and 0.125 s.
    EXPECT_EQ(Number("fired"), 1);
    Wait(0.15);
    EXPECT_EQ(Number("fired"), 2);
    Wait(0.1);
    EXPECT_EQ(Number("fired"), 3);
    EXPECT_EQ(InFlight(), 3u);
    // All three are in the air when the target steps from x = 1 to x = 3. An arrow that kept to
    // its old aim would end where nobody stands.
    target->Owner()->SetPosition({3, 0, 0});
    Wait(0.2);
    EXPECT_EQ(Lost(target), 0);
    Wait(0.5);
    EXPECT_GT(Lost(target), 0);
    EXPECT_EQ(InFlight(), 0u);
}  // namespace

TEST_F(ProjectilesTest, AreTakenBackInFlight) {
    Do(R"([{"Projectile": {)" + Arrow + "}}]");
    Wait(0.1);
    BaseGameContext::Get<ProjectileService>()->DespawnAll();
    // One second is longer than an arrow needs, so no damage after it means that the hit was
    // called off and isn't just late.
    Wait(1);
    EXPECT_EQ(Lost(target), 0);
    EXPECT_EQ(InFlight(), 0u);
    EXPECT_TRUE(log.Messages(LogLevel::Error).empty());
}  // namespace

TEST_F(ProjectilesTest, GoOnToOthersAndAreCopiedAsOftenAsContentAllows) {
    Blackboard().SetParameter(TroopParameter("me"), unit);
    // Both triggers must listen before the arrow is fired. At a launch the shot's clone count goes
    // to "clones": the arrow has 0, which is below 1, so it is copied with a count of 1. The
    // copy's own launch then finds 1 and makes no further copy. A shot that completes adds 1 to
    // "bounces" and is sent on for another 0.2 s.
    Do(R"([{"ActionsOnTrigger": {"trigger": {"ProjectileLaunchTrigger": {"targets": "me", "actionDataOutput": "by", "contextOutput": "context"}},
            "actions": [{"SplitProjectileContext": {"context": "context", "cloneBufferOutput": "clones"}},
                        {"Conditional": {"condition": {"IntParameterComparison": {"comparisonOperator": "INFERIOR", "parameter": "clones", "value": 1}},
                                         "actionsOnTrue": [{"CopyProjectile": {"actionInput": "by", "selfContext": {"cloneBuffer": 1}}}]}}]}},
           {"ActionsOnTrigger": {"trigger": {"ProjectileCompleteTrigger": {"targets": "me", "projectileOutput": "shot", "actionDataOutput": "by"}},
            "actions": [{"IntOperation": {"operation": "ADDITION", "modifierInput": 1, "valueOutput": "bounces"}},
                        {"BounceProjectile": {"projectile": "shot", "projectileActionData": "by", "bounceData": {"trajectory": {"JumpTrajectory": 1}, "duration": 0.2}}}]}}])");
    Do(R"([{"Projectile": {)" + Arrow + "}}]");
    EXPECT_EQ(InFlight(), 2u);  // the arrow and its copy
    Wait(0.6);
    EXPECT_EQ(Number("bounces"), 2);
    EXPECT_EQ(InFlight(), 2u);  // both have bounced once
    // The loss from one hit by the arrow and one by its copy. The bounces bring two more hits and
    // so double it. Nothing in the content above limits the bounces, yet after this second round
    // nothing flies any more.
    const double once = Lost(target);
    Wait(0.3);
    EXPECT_NEAR(Lost(target), 2 * once, 1e-3);
    EXPECT_EQ(InFlight(), 0u);
}

TEST_F(ProjectilesTest, HitFlyersInTheAirAndNotOnTheirShadows) {
    const auto aim = target->References->TargetPointProjectile;
    // With the aim point raised by 1.4, a shot at the target's position on the ground would be off
    // by far more than the 0.01 allowed below.
    aim->SetLocalPosition({0, 1.4f, 0});
    target->Owner()->SetPosition({1, TroopHelper::GetCharacterManager(false)->YSpawnRange().Y, 0});
    std::vector<float> misses;
    // The inner handler is added at the launch, so it is in place for the first hit as well as for
    // the one after the bounce. It notes how far the shot is below the aim point.
    unit->AIModule->OnProjectileLaunched.Add([&](AProjectile& shot, const ProjectileActionData&) {
        shot.OnHit.Add(
            [&](const Ref<TroopController>&) { misses.push_back(aim->Position().Y - shot.Position().Y); });
    });
    Blackboard().SetParameter(TroopParameter("me"), unit);
    Do(R"([{"ActionsOnTrigger": {"trigger": {"ProjectileCompleteTrigger": {"targets": "me", "projectileOutput": "shot", "actionDataOutput": "by"}},
            "actions": [{"BounceProjectile": {"projectile": "shot", "projectileActionData": "by", "bounceData": {"trajectory": {"JumpTrajectory": 1}, "duration": 0.2}}}]}}])");
    Do(R"([{"Projectile": {)" + Arrow + "}}]");
    Wait(1);
    // Together the two checks ask for exactly two hits, the arrow's first and that of its bounce,
    // both at the right height.
    EXPECT_THAT(misses, testing::Contains(testing::FloatNear(0, 0.01f)).Times(2));
    EXPECT_EQ(misses.size(), 2u);
}

// Uses effects that need to know who has fired the projectile.
TEST_F(ProjectilesTest, DoTheirWorkAlsoAfterTheEndOfWhoFiredThem) {
    Do(R"([{"Projectile": {"projectileLauncher": {"TargetedProjectileLauncher": {"projectileData": "battle/projectiles/Flights/Arrow", "target": "target"}},
            "prefabs": ["battle/projectiles/Arrow"], "targetHitOutput": "hit", "actionsOnHit": [
                {"Attack": {"targetInput": "hit", "damageTypes": ["battle/Melee"]}},
                {"SetStatModifier": {"stat": "DAMAGE", "onSelf": true, "statAmountInput": 1}},
                {"Spawn": {"targetPosition": "hit", "spawnedTroop": "battle/troops/Caveman"}},
                {"Possess": {"targets": "hit"}}]}}])");
    // He dies while the arrow is on its way, so the four actions on its hit run without him.
    unit->HealthController->InstantKillThis();
    Wait(0.6);
    EXPECT_FALSE(unit);
    EXPECT_GT(Lost(target), 0);
    // The last action on the hit has changed the target's side, which is why it counts among the
    // allies below.
    EXPECT_TRUE(target->IsAlly());
    EXPECT_EQ(TroopHelper::GetAllyTroops(true).size(), 2u);  // the target, and the unit from the arrow
    EXPECT_TRUE(log.Messages(LogLevel::Error).empty());
}

TEST_F(ProjectilesTest, StayAwayWhenTheirTargetHasGone) {
    Do(R"([{"Projectile": {"projectileLauncher": {"GenericProjectileLauncher": {"projectileSO": "battle/projectiles/Paths/Rocket"}},
                           "prefabs": ["battle/projectiles/Rocket"]}}])");
    EXPECT_EQ(InFlight(), 1u);
    // The parameter stays but holds nobody. The same content then launches nothing, and the count
    // remains that of the first rocket.
    Blackboard().SetParameter(TroopParameter("target"), nullptr);
    Do(R"([{"Projectile": {"projectileLauncher": {"GenericProjectileLauncher": {"projectileSO": "battle/projectiles/Paths/Rocket"}},
                           "prefabs": ["battle/projectiles/Rocket"]}}])");
    EXPECT_EQ(InFlight(), 1u);
    Wait(0.1);

    // Nor is anything shown at somebody who was called and didn't come.
    Do(R"([{"Instantiate": {"prefab": "battle/effects/Leaves", "targetInput": "target"}}])");
    EXPECT_FALSE(log.Contains(LogLevel::Error, "InstantiateAction"));
}

TEST_F(ProjectilesTest, PullWhoThrewAnAnchorToItsTargetThroughAllBetween) {
    // Stands in the way at x = 1. One knockback of 1 takes him to x = 2, and a second would take
    // him to x = 3.
    const auto between = ReleaseDummy(false, {1, 0, 0});
    target->Owner()->SetPosition({2.5f, 0, 0});
    Do(R"([{"AnchorPull": {"prefab": "battle/effects/Anchor", "speedCurve": [[0, 20]], "dashSpeed": 10,
            "targeting": {"Self": "me"}, "targetInput": "target", "knockbackRange": 0.2, "knockback": 1, "stunDuration": 5}}])");
    // At a speed of 20 the anchor needs about 3.5 / 20 = 0.175 s from x = -1 to x = 2.5. After
    // 0.05 s it is still on its way and has to follow the target.
    Wait(0.05);
    target->Owner()->SetPosition({3, 0, 0});  // he walks on
    Wait(1.5);
    // The unit stops one width short of where the target is now, not of the 2.5 where it was at
    // the throw.
    EXPECT_NEAR(unit->Owner()->Position().X, 3 - target->Data.Width, 0.01);
    // The stun of 5 s outlasts the 1.55 s that have passed since the throw.
    EXPECT_FALSE(target->CanExecuteSkill());
    EXPECT_NEAR(between->Owner()->Position().X, 2, 0.01);  // pushed once
}

TEST_F(ProjectilesTest, OfEnemiesFlyTheOtherWayAndHitSoManyOnce) {
    // The direction is written as +x, but an enemy's shot has to go towards -x.
    SetFlight(
        "GenericProjectileSO",
        R"({"data": {"trajectory": {"data": "LerpTrajectory"}, "lifeTime": 0.5, "destroyDelay": 0.3, "totalHitAmount": 2,
        "hitRadius": 0.1, "endPosition": {"DistancePosition": {"fromSource": true, "direction": [1, 0, 0], "distance": 4}}}})");
    const auto shooter = ReleaseDummy(false, {2, 0, 0});
    std::vector<Ref<TroopController>> victims;
    // In the order in which the shot passes them. Its two hits are used up on the first two, so it
    // flies through the third without harm to him.
    for (const float x : {1.0f, 0.5f, 0.0f}) victims.push_back(ReleaseDummy(true, {x, 0, 0}));
    std::vector<float> ways;  // from the shooter to the start, and to the end
    shooter->AIModule->OnProjectileLaunched.Add([&](AProjectile& shot, const ProjectileActionData&) {
        // The offset of 0.2 is mirrored as well: the shot starts at 2 - 0.2 = 1.8, which gives the
        // first expected entry, -0.2.
        ways.push_back(shot.Position().X - 2);
        shot.OnComplete.Add([&] { ways.push_back(shot.Position().X - 2); });
    });
    Do(R"([{"Projectile": {"prefabs": ["battle/projectiles/Arrow"], "targetHitOutput": "hit", "actionsOnHit": [{"Attack": {"targetInput": "hit"}}],
            "spawning": {"SourcePosition": {"offset": [0.2, 0, 0]}},
            "projectileLauncher": {"GenericProjectileLauncher": {"projectileSO": "flight", "usePooling": true}}}}])",
       shooter);
    Wait(0.55);
    EXPECT_GT(Lost(victims[0]), 0);
    EXPECT_GT(Lost(victims[1]), 0);
    EXPECT_EQ(Lost(victims[2]), 0);
    EXPECT_THAT(ways, testing::Pointwise(testing::FloatNear(0.01f), {-0.2f, -4.4f}));
    // The flight is over at 0.5 s, and the delay of 0.3 s keeps the shot until 0.8 s. So it still
    // counts at 0.55 s and no longer at 0.85 s.
    EXPECT_EQ(InFlight(), 1u);
    Wait(0.3);
    EXPECT_EQ(InFlight(), 0u);
}

TEST_F(ProjectilesTest, EndWithTheirHitsOrTheirAnimation) {
    SetFlight("SimpleProjectileSO", R"({"speed": 4, "lifeTime": 5, "hitRadius": 0.1})");
    const auto shoot = [&](const std::string& launcher) {
        Do(R"([{"Projectile": {"prefabs": ["battle/projectiles/Flame"], )" + Hits +
           R"(, "projectileLauncher": )" + launcher + "}}]");
    };
    shoot(
        R"({"SimpleProjectileLauncher": {"projectileData": "flight", "directionInput": [1, 0, 0], "hitAmountInput": 1}})");
    // At a speed of 4 the shot needs about 0.5 s for the 2 units to the target. It is in flight at
    // 0.2 s and gone at 0.7 s, long before its lifetime of 5 s, so the one hit it is allowed has
    // ended it.
    Wait(0.2);
    EXPECT_EQ(InFlight(), 1u);
    Wait(0.5);
    EXPECT_EQ(InFlight(), 0u);
    shoot(R"({"AnimatedProjectileLauncher": {"hitRadiusInput": 9}})");
    Wait(2 * Frame);
    EXPECT_EQ(InFlight(), 0u);  // without an animation it ends at once
}

TEST_F(ProjectilesTest, BeamsHitAllBeforeThemUntilTheCombatEnds) {
    // Stands behind the unit, whose beam goes towards +x, and must be missing from the list of
    // those hit.
    ReleaseDummy(false, {-3, 0, 0});
    const auto muzzle = SceneObject::Create("Muzzle", unit->Owner());
    muzzle->SetLocalPosition({0.3f, 0.8f, 0});
    Blackboard().SetParameter(GameObjectParameter("muzzle"), muzzle);
    Do(R"([{"Laser": {"laserPrefab": "battle/projectiles/Flame", "laserPositionInput": "muzzle", "durationInput": 10, "tickRateInput": 0.1,
            "hitsOutput": "burnt", "actionsOnHit": [{"IntOperation": {"operation": "ADDITION", "modifierInput": 1, "valueOutput": "ticks"}}]}}])");
    Wait(0.45);
    const int ticks = Number("ticks");
    // With a tick every 0.1 s from the start, 0.45 s hold those at 0, 0.1, 0.2, 0.3 and 0.4 s. One
    // more or less is allowed for the length of the frames.
    EXPECT_NEAR(ticks, 5, 1);
    const auto burnt = Blackboard().GetParameter(TroopListParameter("burnt"));
    // The target is listed once, however many ticks have hit it.
    EXPECT_EQ(*burnt, std::vector{target});
    EXPECT_NEAR(unit->Owner()->FindBelow("Flame")->Position().Y, muzzle->Position().Y, 0.01);
    // A beam that counted unscaled time would go on ticking here.
    Clock::SetTimeScale(0);
    Wait(1);
    EXPECT_EQ(Number("ticks"), ticks);
    Clock::SetTimeScale(1);
    // Most of the beam's 10 s are still left, so its end must come from the change of state. One
    // last tick may slip in before that is noticed.
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.3);
    EXPECT_LE(Number("ticks"), ticks + 1);
    EXPECT_EQ(unit->Owner()->Find("Flame"), nullptr);
}

}  // namespace ombrik
