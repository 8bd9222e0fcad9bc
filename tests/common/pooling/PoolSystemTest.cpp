#include "common/pooling/PoolSystem.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

class Arrow : public Component {
    DESCRIBED_CLASS(Arrow, Component)
public:
    void OnCreated() override { ++created; }
    static inline int created = 0;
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
        Template->SetActive(false);
        Template->AddComponent<Arrow>();
        Template->SetPosition({1, 2, 0});
        // Templates are active as a rule, but belong to no scene that would start them.
        Holder = SceneObject::Create("templates");
        Holder->SetActive(false);
        Template->SetParent(Holder);
        Template->SetActive(true);
    }
    ~PoolSystemTest() override { Engine::Reset(); }

    Ref<SceneObject> Holder, Template;
};

TEST_F(PoolSystemTest, HandsOutTheCopyThatCameBackLastAndGrows) {
    PoolSystem::CreatePool(Template, 2);
    EXPECT_EQ(Arrow::created, 0) << "nothing runs before the first use";
    const auto first = PoolSystem::Spawn(Template, Vec3{5, 0, 0}, {});
    const auto second = PoolSystem::Spawn(Template);
    const auto third = PoolSystem::Spawn(Template->GetComponent<Arrow>(), first);
    EXPECT_EQ(Arrow::created, 3);
    EXPECT_EQ(first->Position(), (Vec3{5, 0, 0}));
    EXPECT_EQ(second->Position(), (Vec3{1, 2, 0}));
    EXPECT_EQ(third->Owner()->Parent(), first);

    const auto parent = Scenes::Active()->FindRoot("Arrow- Pool");
    ASSERT_TRUE(parent);
    first->SetLocalScale({3, 3, 3});
    third->Owner()->SetParent(nullptr);
    PoolSystem::Despawn(Ref<Component>(third));
    PoolSystem::Despawn(first);
    PoolSystem::Despawn(first);
    EXPECT_EQ(first->Parent(), parent);
    EXPECT_FALSE(first->IsActive());
    DestroyNow(third->Owner());
    EXPECT_EQ(PoolSystem::Spawn(Template), first);
    EXPECT_EQ(first->LocalScale(), (Vec3{1, 1, 1}));
    EXPECT_NE(PoolSystem::Spawn(Template), first);
}

TEST_F(PoolSystemTest, AReturnInTheFutureEndsWithTheUseThatPlannedIt) {
    const auto copy = PoolSystem::Spawn(Template);
    PoolSystem::Despawn(copy, 0.5);
    Engine::Step(0.3);
    EXPECT_TRUE(copy->IsActive());
    PoolSystem::Despawn(copy);
    EXPECT_EQ(PoolSystem::Spawn(Template), copy);
    Engine::Step(0.3);
    EXPECT_TRUE(copy->IsActive());

    PoolSystem::Despawn(copy, 0.5);
    Engine::Step(0.3);
    Engine::Step(0.3);
    EXPECT_FALSE(copy->IsActive());
}

TEST_F(PoolSystemTest, DestroysOnlyCopiesThatWait) {
    const auto used = PoolSystem::Spawn(Template);
    const auto waiting = PoolSystem::Spawn(Template);
    PoolSystem::Despawn(waiting);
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

    PoolSystem::CreatePool(Template, 0);
    PoolSystem::CreatePool(Template, 5);
    EXPECT_THAT(
        log.Messages(LogLevel::Error),
        ElementsAre("Attempting to despawn stray not spawned from a pool.", "Pool already exist for Arrow"));
}

TEST_F(PoolSystemTest, ADeletedPoolStillTakesItsCopiesBack) {
    const auto copy = PoolSystem::Spawn(Template);
    PoolSystem::DeletePool(Template);
    PoolSystem::Despawn(copy);
    EXPECT_FALSE(copy->IsActive());
    EXPECT_NE(PoolSystem::Spawn(Template), copy);
}

}  // namespace
}  // namespace ombrik
