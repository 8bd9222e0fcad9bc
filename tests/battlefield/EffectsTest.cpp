/*
 * Lets effects loose on dummies in a running battle and checks their outcome: speed, health,
 * sounds or drawn points. Some effects are built from a line of JSON to fix their numbers, while
 * others are loaded as the game's own assets, so changes to those assets can alter the expected
 * values. Time only moves through Wait or Engine::Step, which makes the moments of each check
 * exact.
 */
#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/effects/SimpleDOTController.h"
#include "battlefield/effects/TetherLines.h"
#include "battlefield/spells/Blizzard.h"
#include "platform/draw/LineRenderer.h"
#include "platform/sound/AudioOutput.h"
#include "tests/Battle.h"
#include "tests/Content.h"

namespace ombrik {

using EffectsTest = BattlefieldTest;

TEST_F(EffectsTest, SlowAUnitForAWhile) {
    const auto unit = ReleaseDummy(false, {1, 0, 0});
    const float speed = unit->MovementController->MovementSpeed();
    const auto effect =
        MakeObject(R"({"SlowEffect": {"slowFactor": 0.5, "slowDuration": 1}})")->GetComponent<SlowEffect>();
    effect->ApplySlow(unit);
    // A missing unit has to be accepted and must not disturb the slowdown already under way.
    effect->ApplySlow(nullptr);
    EXPECT_FLOAT_EQ(unit->MovementController->MovementSpeed(), speed / 2);
    Wait(1.1);
    EXPECT_FLOAT_EQ(unit->MovementController->MovementSpeed(), speed);
}

TEST_F(EffectsTest, OfAStormEndForWhoeverGetsOut) {
    const auto unit = ReleaseDummy(true, {0, 0, 0});
    const double speed = unit->MovementController->MovementSpeed();
    const auto storm = Instantiate(Assets::Load<SceneObject>("battle/effects/Blizzard"));
    storm->GetComponent<Blizzard>()->Initialize(
        {.SlowFactor = 0.5f, .Size = 2, .Duration = 2, .AffectedSides = TroopSide::ALLY});
    // Goes up with each status added and down with each one removed. It must be 1 after a second
    // inside the storm, so the slowdown isn't added anew all the time, and 0 at the end, so
    // nothing is left behind.
    int signs = 0;
    unit->OnStatusAdded.Add([&](Status&) { ++signs; });
    unit->OnStatusRemoved.Add([&](Status&) { --signs; });
    Wait(1);
    EXPECT_FLOAT_EQ(unit->MovementController->MovementSpeed(), speed / 2);
    EXPECT_EQ(signs, 1);
    unit->Owner()->SetPosition({3, 0, 0});
    Wait(0.1);
    EXPECT_FLOAT_EQ(unit->MovementController->MovementSpeed(), speed);
    unit->Owner()->SetPosition({});
    Wait(0.1);
    EXPECT_FLOAT_EQ(unit->MovementController->MovementSpeed(), speed / 2);
    // The waits now add up to 2.7 seconds, past the storm's duration of 2, while the unit still
    // stands inside.
    Wait(1.5);
    EXPECT_FLOAT_EQ(unit->MovementController->MovementSpeed(), speed) << "the storm is over";
    EXPECT_EQ(signs, 0);
}

TEST_F(EffectsTest, BurnAsLongOnAnyScreen) {
    for (const double frames : {30.0, 60.0, 90.0, 120.0}) {
        const auto unit = ReleaseDummy(false, {1, 0, 0});
        const auto fire = MakeObject(R"({"SimpleDOTController": {"damagePerSecond": 10, "aliveTimer": 4}})");
        fire->GetComponent<SimpleDOTController>()->Attach(*unit);
        // Five seconds in steps of the given rate, which is longer than the fire's 4. At 10 damage
        // per second it takes 40 and leaves 60, whatever the length of a step.
        for (int i = 0; i < 5 * frames; ++i) Engine::Step(1 / frames);
        EXPECT_NEAR(unit->HealthController->Health(), 60, 1e-3) << frames;
    }
}

TEST_F(EffectsTest, LetAnArmHitWhoStandsWhereItComesUp) {
    const auto near = ReleaseDummy(false, {0.3f, 0, 0}), far = ReleaseDummy(false, {3, 0, 0});
    Instantiate(Assets::Load<SceneObject>("battle/effects/ZombieArm"), Vec3{0, 0, 0});
    Wait(1);
    EXPECT_EQ(near->HealthController->Health(), 70);
    EXPECT_EQ(far->HealthController->Health(), 100);
}

TEST_F(EffectsTest, OfOneKindSoundLikeOneWhenTheyBeginTogether) {
    int sounds = 0;
    AudioOutput::TakeOver([&](const AudioClip&) { ++sounds; });
    for (const std::string name : {"AxeImpact", "Beam", "FireBlast", "FrostBlast", "HeavyBlow", "Howl",
                                   "Mark", "Screech", "Shock", "Steam", "Sweep", "Tentacle"}) {
        sounds = 0;
        // Three of a kind begin in the same frame and may make only one sound between them.
        for (int i = 0; i < 3; ++i) Instantiate(Assets::Load<SceneObject>("battle/effects/" + name), Vec3{});
        Wait(1);
        EXPECT_EQ(sounds, 1) << name;
    }
    // The handler refers to the local counter, so it has to be taken out before the test returns.
    // The checks above use EXPECT, which does not leave the test early.
    AudioOutput::TakeOver(nullptr);
}

TEST_F(EffectsTest, DrawASwayingLineBetweenTwoPoints) {
    const auto line =
        MakeObject(R"({"LineRenderer": {}, "BezierLineDrawer": {"startPoint": "A", "endPoint": "B"},
        "children": [{"name": "A", "position": [1, 0, 0]}, {"name": "B", "position": [3, 1, 0]}]})");
    Wait(Frame);
    const auto points = line->GetComponent<LineRenderer>()->Points();
    // Stops here on a wrong size, since the middle point is read by its index below.
    ASSERT_EQ(points.size(), 21u);
    EXPECT_NEAR(points.front().X, 1, 1e-4);
    EXPECT_NEAR(points.back().X, 3, 1e-4);
    // A straight line would pass the middle at a height of 0.5, so a point above 1 shows the
    // curve.
    EXPECT_GT(points[10].Y, 1);
    // Losing one of its end points must take the whole line away.
    Destroy(line->Find("A"));
    Wait(0.1);
    EXPECT_FALSE(line);
}

}  // namespace ombrik
