/*
 * Spawns objects through ResourceManager, both by template and by tag, and checks when it reuses,
 * replaces or adds them. The fixture sets up one manager with a pool tagged "Tap" that keeps two
 * copies under the taps object. Burst counts its OnObjectSpawn calls, which shows whether an
 * object is in its first life.
 */
#include "common/pooling/ResourceManager.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {

class Burst : public Component, public IPooledObject {
    DESCRIBED_CLASS(Burst, Component)
public:
    void OnObjectSpawn() override { ++Spawns; }
    int Spawns = 0;
};
DESCRIBE(Burst)

namespace {

using testing::ElementsAre;

class ResourceManagerTest : public testing::Test {
protected:
    ResourceManagerTest() {
        Template = SceneObject::Create("Burst");
        Template->AddComponent<Burst>();
        const auto object = SceneObject::Create("effects");
        // The object stays inactive until Pools is assigned, so that the manager starts with its
        // pools already known.
        object->SetActive(false);
        object->AddComponent<ResourceManager>()->Pools = {{"Tap", Template, 2, Taps}};
        object->SetActive(true);
    }
    ~ResourceManagerTest() override { Engine::Reset(); }

    Ref<SceneObject> Template;
    // Member initializers run before the constructor body, so this parent exists when the pool
    // refers to it.
    Ref<SceneObject> Taps = SceneObject::Create("taps");
};

TEST_F(ResourceManagerTest, ReusesTheOldestObjectIfItIsFree) {
    const auto spawn = [&] { return ResourceManager::SpawnFromPool(Template, {1, 0, 0}); };
    const auto a = spawn(), b = spawn();
    b->SetActive(false);
    // The oldest object, a, is still active, so c is created although b is free. Once a is
    // inactive, the next spawn replaces it with a fresh object whose spawn count is 1.
    const auto c = spawn();
    EXPECT_NE(c, b) << "only the oldest one is looked at";
    EXPECT_TRUE(b);
    a->SetActive(false);
    const auto next = spawn();
    Engine::Step(0.1);
    EXPECT_FALSE(a) << "its life is over";
    EXPECT_TRUE(next->IsActive());
    EXPECT_EQ(next->GetComponent<Burst>()->Spawns, 1);

    Template->SetPosition({7, 0, 0});
    // Now b is the oldest and has been inactive for a while, so it is the one replaced. The
    // position counts in the world: taken relative to the parent at 7, it would come out as 8.
    const auto below = ResourceManager::SpawnFromPool(Template, {1, 0, 0}, Template);
    Engine::Step(0.1);
    EXPECT_FALSE(b);
    EXPECT_EQ(below->Parent(), Template);
    EXPECT_EQ(below->Position(), (Vec3{1, 0, 0}));
}

TEST_F(ResourceManagerTest, FillsPoolsWithATagAtTheStartAndGrowsThem) {
    ASSERT_EQ(Taps->ChildCount(), 2);
    const auto first = Taps->Child(0);
    EXPECT_FALSE(first->IsActive());
    EXPECT_EQ(ResourceManager::SpawnFromPool("Tap", {}), first);
    EXPECT_TRUE(first->IsActive());
    ResourceManager::SpawnFromPool("Tap", {});
    // Both prepared objects are in use, so the third spawn adds a child.
    ResourceManager::SpawnFromPool("Tap", {});
    EXPECT_EQ(Taps->ChildCount(), 3);

    // The three old objects leave the parent, and three made from the new template take over the
    // tag.
    ResourceManager::Instance()->UpdatePool("Tap", SceneObject::Create("Splash"));
    Engine::Step(0.1);
    EXPECT_EQ(Taps->ChildCount(), 0);
    const auto objects = ResourceManager::Instance()->GetObjectReferenceList("Tap");
    ASSERT_EQ(objects.size(), 3u);
    EXPECT_EQ(ResourceManager::SpawnFromPool("Tap", {}), objects[0]);
    EXPECT_EQ(objects[0]->Name(), "Splash");
    EXPECT_THROW(ResourceManager::Instance()->UpdatePool("Unknown", Template), NotFoundError);
}

TEST_F(ResourceManagerTest, SaysWhyItGivesNothing) {
    LogCapture log;
    EXPECT_FALSE(ResourceManager::SpawnFromPool("Unknown", {}));
    // A null template gives null without a message, as the list below shows.
    EXPECT_FALSE(ResourceManager::SpawnFromPool(Ref<SceneObject>(), {}));
    SceneObject::Create("more effects")->AddComponent<ResourceManager>();
    Engine::Step(0.1);
    ASSERT_EQ(ResourceManager::Instance()->Name(), "effects");
    DestroyNow(ResourceManager::Instance()->Owner());
    EXPECT_FALSE(ResourceManager::SpawnFromPool("Tap", {}));

    std::vector<std::string> messages;
    // Entries of every level are gathered, so any additional message fails the test.
    for (const auto& entry : log.Entries()) messages.push_back(entry.Message);
    EXPECT_THAT(
        messages,
        ElementsAre("Pool does not exist Unknown",
                    "Instance of this singleton already exists! New: more effects | Existing: effects",
                    "ResourceManager has been destroyed, cannot spawn from pool: Tap"));
}

}  // namespace
}  // namespace ombrik
