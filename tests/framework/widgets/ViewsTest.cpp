/*
 * Checks the making of view copies ahead of time, the chained pop-up of views and an effect that
 * follows a target. ManyViews stands in for a real view in the first two: it writes each
 * prewarming call to a log and offers its own object as the root. The tests step the engine and
 * compare the log, scales or positions in between.
 */
#include <gmock/gmock.h>

#include "framework/spare/UIPrewarmer.h"
#include "framework/widgets/ResourceManagedEffects.h"
#include "framework/widgets/ViewRoot.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {

// The order of the calls can be read from Log: one plus for each copy, between "start" and "done".
class ManyViews : public Component, public IPrewarmable, public IViewRoot {
    DESCRIBED_CLASS(ManyViews, Component)
public:
    int TotalInstances() const override { return 7; }
    void OnStartPrewarm() override { Log += "start "; }
    void SpawnInstance() override { Log += "+"; }
    void OnCompletePrewarm() override { Log += " done"; }
    Ref<SceneObject> Root() const override { return Owner(); }
    std::string Log;
};
DESCRIBE(ManyViews)

namespace {

class ViewsTest : public testing::Test {
protected:
    ViewsTest() { Engine::Reset(); }
    ~ViewsTest() override { Engine::Reset(); }
};

TEST_F(ViewsTest, CopiesAreMadeOverSeveralFramesOrAtOnceWhenTheyAreNeeded) {
    const auto object = MakeObject(
        R"({"ManyViews": {}, "UIPrewarmer": {"prewarmable": "ManyViews", "instancesPerFrame": 2}})");
    const auto views = object->GetComponent<ManyViews>();
    Engine::Step(0.1);
    object->SetActive(false);  // as if it was closed
    Engine::Step(0.1);
    // Two steps with two copies each; the second ran although the object was inactive.
    EXPECT_EQ(views->Log, "start ++++");
    views->OnFinishPrewarmRequest.Raise();
    Engine::Step(0.1);
    // The three missing copies came together. At two per frame one step would have reached only
    // six.
    EXPECT_EQ(views->Log, "start +++++++ done");
    EXPECT_TRUE(object->GetComponent<UIPrewarmer>()->IsDonePrewarming());
}

TEST_F(ViewsTest, ViewsPopUpOneAfterTheOther) {
    const auto first = SceneObject::Create("1")->AddComponent<ManyViews>();
    const auto second = SceneObject::Create("2")->AddComponent<ManyViews>();
    // A size other than 1 shows that a view grows back to its own scale.
    second->Owner()->SetLocalScale({2, 2, 2});
    IViewRootExtension::DoChain({first, second}, 0.1f);
    // After being opened again at once, the sizes are the same.
    IViewRootExtension::DoChain({first, second}, 0.1f);
    // A quarter of its own size 2. Had the second call taken the shrunken 0.5 for the view's size,
    // this would be 0.125.
    EXPECT_EQ(second->Owner()->LocalScale().X, 0.5f);
    Engine::Step(0.3);
    EXPECT_EQ(first->Owner()->LocalScale().X, 1);
    // The second view starts 0.1 later, so it is still growing when the first is done.
    EXPECT_LT(second->Owner()->LocalScale().X, 2);
    Engine::Step(0.1);
    EXPECT_EQ(second->Owner()->LocalScale().X, 2);
}

TEST_F(ViewsTest, AnEffectStaysWithItsTargetUntilItGoesBack) {
    const auto target = SceneObject::Create("Target");
    const auto effect = SceneObject::Create("Effect")->AddComponent<ResourceManagedFollowTarget>();
    // Set before Follow: the distance of (0, 1, 0) from the target is what the effect keeps, so a
    // target at (5, 5, 0) puts it at (5, 6, 0).
    effect->Owner()->SetPosition({0, 1, 0});
    effect->Follow(target);
    target->SetPosition({5, 5, 0});
    Engine::Step(0.1);
    EXPECT_EQ(effect->Owner()->Position(), (Vec3{5, 6, 0}));
    // Without its target the effect stays where it was last.
    DestroyNow(target);
    Engine::Step(0.1);
    EXPECT_EQ(effect->Owner()->Position(), (Vec3{5, 6, 0}));
}

}  // namespace
}  // namespace ombrik
