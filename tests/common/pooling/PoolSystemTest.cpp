/*
 * Spawns, despawns and clears copies of a template object to check what PoolSystem hands out and
 * takes back. The fixture resets the engine, puts a PoolSystem into the scene and builds a
 * template carrying an Arrow. Arrow counts creations in a static and calls in a member, and offers
 * a routine and a task that end its own object after a delay. The tests let time pass with
 * Engine::Step, so handles to destroyed objects are checked after a step or a new spawn.
 */
#include "common/pooling/PoolSystem.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

class Arrow : public Component {
    DESCRIBED_CLASS(Arrow, Component)
public:
    void OnCreated() override { ++created; }
    void Hear() { ++Heard; }
    Routine HideLater() {
        co_await wait::Seconds(0.3);
        Owner()->SetActive(false);
    }
    Task<> DespawnLater() {
        co_await tasks::Delay(0.3);
        PoolSystem::Despawn(Owner());
    }
    // Shared by all copies, so the fixture sets it back to 0 before each test.
    static inline int created = 0;
    int Heard = 0;
};
DESCRIBE(Arrow)

namespace {

using testing::ElementsAre;

class PoolSystemTest : public testing::Test {
protected:
    PoolSystemTest() {
        Engine::Reset();
        Arrow::created = 0;
        SceneObject::Create("pools")->AddComponent<PoolSystem>();
        Template = SceneObject::Create("Arrow");
        // The template is inactive while Arrow is added and becomes active again only under the
        // inactive holder. In another order OnCreated could run on the template itself, and the
        // count of 0 expected after CreatePool would fail.
        Template->SetActive(false);
        Template->AddComponent<Arrow>();
        Template->SetPosition({1, 2, 0});
        // Templates are usually active, but since they are in no scene, they don't start.
        Holder = SceneObject::Create("templates");
        Holder->SetActive(false);
        Template->SetParent(Holder);
        Template->SetActive(true);
    }
    ~PoolSystemTest() override { Engine::Reset(); }

    Ref<SceneObject> Holder, Template;
};

TEST_F(PoolSystemTest, HandsOutWhatWaitsAndGrows) {
    PoolSystem::CreatePool(Template, 2);
    EXPECT_EQ(Arrow::created, 0) << "nothing runs before the first use";
    const auto waiting = Scenes::Active()->FindRoot("Arrow- Pool");
    // Child 1 is the last of the two waiting copies, and the first spawn takes exactly this one.
    const auto last = waiting->Child(1);
    const Quaternion turned{0, 1, 0, 0};
    const auto first = PoolSystem::Spawn(Template, Vec3{5, 0, 0}, turned);
    EXPECT_EQ(first, last);
    const auto second = PoolSystem::Spawn(Template);
    // The pool of 2 is used up by now, so this third spawn has to create a copy. Passing a
    // component instead of an object gives back the component of the copy.
    const auto third = PoolSystem::Spawn(Template->GetComponent<Arrow>(), first);
    EXPECT_EQ(Arrow::created, 3);
    EXPECT_EQ(first->Position(), (Vec3{5, 0, 0}));
    EXPECT_EQ(first->Rotation(), turned);
    // Without a position the copy starts where the template stands.
    EXPECT_EQ(second->Position(), (Vec3{1, 2, 0}));
    EXPECT_EQ(third->Owner()->Parent(), first);

    PoolSystem::Despawn(second);
    // The second call must change nothing: all copies had left the pool, so one despawn brings the
    // child count from 0 to 1.
    PoolSystem::Despawn(second);
    EXPECT_FALSE(second->IsActive());
    EXPECT_EQ(waiting->ChildCount(), 1) << "a new one is ready";
}

TEST_F(PoolSystemTest, NothingOfOneLifeReachesTheNext) {
    Event<> warCry;
    const auto old = PoolSystem::Spawn(Template->GetComponent<Arrow>());
    const auto object = old->Owner();
    // Everything from here to the task is tied to the first life and falls due after 0.3 or 0.4
    // seconds. DespawnAll comes after 0.1, so none of it may touch the next copy.
    Tween::Scale(object, 0, 0.4f).OnComplete([=] { PoolSystem::Despawn(object); });
    Destroy(object, 0.3);
    PoolSystem::Despawn(object, 0.3);
    warCry.Add(old.Get(), &Arrow::Hear);
    old->StartRoutine(old->HideLater());
    old->DespawnLater().Forget();
    Engine::Step(0.1);

    PoolSystem::DespawnAll();
    const auto next = PoolSystem::Spawn(Template->GetComponent<Arrow>());
    // Six steps bring the time to 0.7 seconds, past the longest delay of 0.4.
    for (int i = 0; i < 6; ++i) Engine::Step(0.1);
    warCry.Raise();
    EXPECT_FALSE(old);
    EXPECT_NE(old, next);
    ASSERT_TRUE(next);
    EXPECT_TRUE(next->IsActiveAndEnabled());
    EXPECT_EQ(next->Owner()->LocalScale(), (Vec3{1, 1, 1}));
    EXPECT_EQ(next->Heard, 0);
    PoolSystem::Despawn(object);  // references to the old object must be harmless
    EXPECT_TRUE(next->IsActiveAndEnabled());
}

TEST_F(PoolSystemTest, ACopyMayReturnLater) {
    const auto copy = PoolSystem::Spawn(Template);
    PoolSystem::Despawn(copy, 0.5);
    Engine::Step(0.3);
    EXPECT_TRUE(copy->IsActive());
    // Now 0.6 seconds have passed, more than the delay of 0.5.
    Engine::Step(0.3);
    EXPECT_FALSE(copy);
}

TEST_F(PoolSystemTest, DestroysOnlyCopiesThatWait) {
    const auto used = PoolSystem::Spawn(Template);
    const auto waiting = PoolSystem::Spawn(Template);
    PoolSystem::Despawn(waiting);
    // Clear removes the waiting copy but spares the used one and the pool's root object; ClearAll
    // below removes these too.
    PoolSystem::Clear(Template);
    Engine::Step(0.1);
    EXPECT_TRUE(used);
    EXPECT_FALSE(waiting);
    EXPECT_TRUE(Scenes::Active()->FindRoot("Arrow- Pool")) << "somebody will come back to it";

    PoolSystem::ClearAll();
    Engine::Step(0.1);
    EXPECT_FALSE(used);
    EXPECT_FALSE(Scenes::Active()->FindRoot("Arrow- Pool"));
}

TEST_F(PoolSystemTest, TakesNoObjectsFromElsewhere) {
    LogCapture log;
    const auto object = SceneObject::Create("stray");
    PoolSystem::Despawn(Ref<Component>(object->AddComponent<Arrow>()));
    EXPECT_TRUE(object->IsActive());
    PoolSystem::Despawn(object);
    Engine::Step(0.1);
    EXPECT_FALSE(object);

    // Even a size of 0 registers the pool, so the next call is refused with an error.
    PoolSystem::CreatePool(Template, 0);
    PoolSystem::CreatePool(Template, 5);
    // The list must match exactly: both despawns of the stray object together log one error.
    EXPECT_THAT(
        log.Messages(LogLevel::Error),
        ElementsAre("Attempting to despawn stray not spawned from a pool.", "Pool already exist for Arrow"));
}

TEST_F(PoolSystemTest, ADeletedPoolStillTakesItsCopiesBack) {
    const auto copy = PoolSystem::Spawn(Template);
    PoolSystem::DeletePool(Template);
    // Without its pool the copy is still deactivated at once, and a later spawn gives a different
    // object.
    PoolSystem::Despawn(copy);
    EXPECT_FALSE(copy->IsActive());
    EXPECT_NE(PoolSystem::Spawn(Template), copy);
}

}  // namespace
}  // namespace ombrik
