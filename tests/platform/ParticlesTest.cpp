/*
 * Checks a particle effect through its live particle count, its bounds and the pixels it leaves in
 * a headless frame. The fixture resets the engine and builds one stopped effect for each test. A
 * test then sets the fields of the effect, starts it with Play or Emit and advances the engine by
 * hand. A life of 0.5 seconds and steps of 0.1 mean that a free particle dies in the fifth step,
 * and many expected counts rest on this.
 */
#include "platform/motion/Particles.h"

#include <gmock/gmock.h>

#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {
namespace {

class ParticlesTest : public testing::Test {
protected:
    ParticlesTest() {
        Engine::Reset();
        Display::Open({.Width = 1, .Height = 1, .IsHeadless = true});
        System = SceneObject::Create("Effect")->AddComponent<ParticleSystem>();
        System->Stop();
        // Equal bounds leave no chance in the life of a particle, so the tests can expect exact
        // counts.
        System->Lifetime = {0.5f, 0.5f};
        System->Speed = {1, 2};
    }
    ~ParticlesTest() override {
        Engine::Reset();
        Display::Close();
    }

    static void Step(int times = 1) {
        for (int i = 0; i < times; ++i) Engine::Step(0.1);
    }
    std::vector<int> Counts(int frames) {
        std::vector<int> counts;
        for (int i = 0; i < frames; ++i) {
            Step();
            counts.push_back(System->ParticleCount());
        }
        return counts;
    }
    // A camera sees them in a picture of 100 pixels.
    void ShowAsSquares() {
        Display::Open({.Width = 100, .Height = 100, .IsHeadless = true});
        // The camera stands back at z = -10 to see the effect at z = 0. The view is 10 units high,
        // so one unit covers 10 of the 100 pixels.
        SceneObject::Create("Camera")->AddComponent<Camera>()->Owner()->SetPosition({0, 0, -10});
        _square = Sprite::FromSvg(
            R"(<svg xmlns="http://www.w3.org/2000/svg" width="10" height="10"><rect width="10" height="10" fill="#fff"/></svg>)");
        System->Sprite = _square.get();
    }

    Ref<ParticleSystem> System;

private:
    // The effect gets a plain pointer to this sprite, so the fixture keeps it. Members are
    // destroyed after the destructor's body, so the engine is reset while the sprite still exists.
    std::unique_ptr<Sprite> _square;
};

TEST_F(ParticlesTest, EmitsBurstsAndStreamsWhileItPlays) {
    System->Burst = 5;
    System->Duration = 0.4f;
    System->Play();
    System->Play();
    EXPECT_EQ(System->ParticleCount(), 5) << "at once, and once";
    // The second Play added no second burst. The five particles live through 0.4 seconds and die
    // in the step that reaches 0.5.
    EXPECT_THAT(Counts(6), testing::ElementsAre(5, 5, 5, 5, 0, 0));
    EXPECT_FALSE(System->IsAlive());

    System->Loop = true;
    System->Rate = 20;
    System->Play();
    // Each step adds 20 * 0.1 = 2 particles to the burst of 5. In the fourth the duration of 0.4
    // is over and the loop bursts again: 11 + 2 + 5 = 18. In the fifth the first burst dies: 18 +
    // 2 - 5 = 15.
    EXPECT_THAT(Counts(5), testing::ElementsAre(7, 9, 11, 18, 15));
    System->Clear();
    EXPECT_TRUE(System->IsPlaying());
    System->Play();
    EXPECT_EQ(System->ParticleCount(), 5) << "a cleared effect begins anew";
    // A huge request is cut to the limit of 10,000 live particles.
    System->Emit(2'000'000'000);
    EXPECT_EQ(System->ParticleCount(), 10'000);
    System->Stop();
    // Stopping ends only the emission here. The effect counts as alive until its last particle has
    // died.
    EXPECT_TRUE(System->IsAlive());
    Step(6);
    EXPECT_FALSE(System->IsAlive());
}

TEST_F(ParticlesTest, AWholeEffectStopsAndVanishesTogether) {
    const auto child = SceneObject::Create("Child", System->Owner())->AddComponent<ParticleSystem>();
    child->Burst = 3;
    child->Clear();
    System->Play();
    EXPECT_EQ(child->ParticleCount(), 3);
    System->Stop(true, ParticleStop::StopEmittingAndClear);
    EXPECT_FALSE(System->IsAlive());

    System->DestroysItself = true;
    // The particle belongs to the child, yet it must keep the parent from destroying itself until
    // it has died.
    child->Emit(1);
    Step(5);
    EXPECT_TRUE(System);
    Step(6);
    EXPECT_FALSE(System);
}

TEST_F(ParticlesTest, EveryParticleReachesTheAttractorAndIsReportedOnce) {
    const auto counter = SceneObject::Create("Counter")->AddComponent<ParticleAttractor>();
    counter->Owner()->SetPosition({500, 900, 0});
    counter->AddParticleSystem(System);
    std::vector<int> liveAtArrival;
    counter->ParticleArrived.Add([&] { liveAtArrival.push_back(System->ParticleCount()); });
    System->Emit(3);
    Step(7);
    EXPECT_EQ(System->ParticleCount(), 3) << "a flight outlasts the life of a free particle";
    EXPECT_THAT(liveAtArrival, testing::IsEmpty());
    Step();
    // The listener runs while the arriving particle still counts, so the last arrival sees 1 and
    // not 0.
    EXPECT_THAT(liveAtArrival, testing::ElementsAre(3, 2, 1));
    EXPECT_EQ(System->ParticleCount(), 0);

    System->Emit(2);
    Step(3);
    counter->Owner()->SetActive(false);
    Step(20);
    EXPECT_EQ(System->ParticleCount(), 0) << "without it they fly on and die";
    EXPECT_EQ(liveAtArrival.size(), 3u);
}

TEST_F(ParticlesTest, ListenersMayClearOrDestroyTheEffect) {
    const auto counter = SceneObject::Create("Counter")->AddComponent<ParticleAttractor>();
    counter->AddParticleSystem(System);
    int arrived = 0;
    counter->ParticleArrived.Add([&] {
        if (++arrived == 1)
            System->Clear();
        else
            DestroyNow(System->Owner());
    });
    System->Emit(3);
    Step(10);
    // Clearing inside the first arrival also drops the two particles that were due in the same
    // step, so they report nothing.
    EXPECT_EQ(arrived, 1);
    System->Emit(3);
    Step(10);
    EXPECT_EQ(arrived, 2);
    EXPECT_FALSE(System);
}

TEST_F(ParticlesTest, AreSeenWhereTheyFly) {
    ShowAsSquares();
    System->StartColor = {1, 0, 0, 1};
    System->Alpha = Curve::Linear(0, 1, 1, 0);
    System->Direction = {90, 90};
    System->Speed = {10, 10};
    System->Emit(1);
    Engine::Step(0.25);
    const Bitmap frame = Display::LastFrame();
    // At speed 10 the particle rises 2.5 units in 0.25 seconds, which is pixel 50 + 25 = 75. Half
    // of its life is over, so its alpha is 0.5.
    EXPECT_NEAR(frame.At(50, 75).R, 0.5, 0.02) << "2.5 units up, half faded";
    EXPECT_EQ(frame.At(50, 50).R, 0);
}

TEST_F(ParticlesTest, AnEffectThatPlaysAgainElsewhereLeavesNoTrailBetween) {
    ShowAsSquares();
    System->Rate = 100;
    System->Speed = {0, 0};
    System->Play();
    Engine::Step(0.1);
    System->Stop(true, ParticleStop::StopEmittingAndClear);
    System->Owner()->SetPosition({0, 4, 0});
    System->Play();
    Engine::Step(0.1);
    EXPECT_GT(System->ParticleCount(), 5);
    // The particles don't move by themselves. Had the emission been spread over the way from y = 0
    // to y = 4, the bounds would begin near 0.
    EXPECT_GT(System->Bounds().Y, 2);
}

TEST_F(ParticlesTest, GoWithTheirObjectAndRestWithIt) {
    ShowAsSquares();
    System->Speed = {0, 0};
    System->FollowsObject = true;
    System->Emit(1);
    Engine::Step(0.1);
    System->Owner()->SetPosition({0, 2.5f, 0});
    for (int i = 0; i < 3; ++i) Engine::Step(0.1);
    EXPECT_EQ(Display::LastFrame().At(50, 75).R, 1);
}

TEST_F(ParticlesTest, TheirTimeIsTheGamesOrRealAndTheirChanceIsTheirOwn) {
    Clock::SetTimeScale(0);
    System->Emit(1);
    Step(6);
    EXPECT_EQ(System->ParticleCount(), 1);
    System->RealTime = true;
    Step(6);
    EXPECT_EQ(System->ParticleCount(), 0);

    Random::Shared().Seed(7);
    const double expected = Random::Shared().Double();
    Random::Shared().Seed(7);
    System->Emit(10);
    // Emitting must not draw from the shared generator, or an effect would change the random
    // course of a seeded game.
    EXPECT_EQ(Random::Shared().Double(), expected);
}

}  // namespace
}  // namespace ombrik
