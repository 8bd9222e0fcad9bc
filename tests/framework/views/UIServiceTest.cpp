/*
 * Tests the service that shows pop-ups, the blocking of input on single views and the transition
 * between scenes. The fixture builds one object with the service, a context that registers it and
 * the roots for the views. Pop-ups arrive asynchronously, so the tests step the engine until a
 * result is done, with a limit of 100 steps so that a failure can't hang them.
 */
#include "framework/views/UIService.h"

#include <gmock/gmock.h>

#include "framework/BaseGameContext.h"
#include "framework/views/DefaultSceneTransition.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/ui/CanvasGroup.h"
#include "tests/Content.h"

namespace ombrik {

// Puts the UIService of its own object into the locator once the base class has done its part, so
// both must sit on the same object.
class ViewContext : public BaseGameContext {
    DESCRIBED_CLASS(ViewContext, BaseGameContext)
public:
    void OnCreated() override {
        BaseGameContext::OnCreated();
        _serviceLocator.Add(Owner()->GetComponent<UIService>());
    }
};
// Has no asset, so showing it must fail.
class MissingPopUp : public BasePopUp {
    DESCRIBED_CLASS(MissingPopUp, BasePopUp)
};
DESCRIBE(ViewContext)
DESCRIBE(MissingPopUp)

namespace {

using testing::ElementsAre;

class UIServiceTest : public testing::Test {
protected:
    UIServiceTest() {
        Engine::Reset();
        // Child 0 is PopUps, the object that the service is told to put its pop-ups under.
        _root =
            MakeObject(R"({"UIService": {"popUpsRoot": "PopUps"}, "ViewContext": "framework/ContextSettings",
                               "children": [{"name": "PopUps"}, {"name": "ScreensRoot"}, {"name": "OverlaysRoot"}]})")
                ->Child(0);
    }
    ~UIServiceTest() override { Engine::Reset(); }

    Ref<SceneObject> _root;  // of the pop-ups
};

// Blocks are kept by name: the same name counts once, and input returns only when the last name is
// removed.
TEST_F(UIServiceTest, AViewTakesInputAgainWhenNobodyBlocksIt) {
    const auto object = MakeObject(R"({"BaseOverlay": {}, "CanvasGroup": {}})");
    const auto view = object->GetComponent<BaseOverlay>();
    const auto group = object->GetComponent<CanvasGroup>();
    EXPECT_TRUE(view->Block("ad"));
    EXPECT_FALSE(view->Block("ad"));
    group->SetBlocksRaycasts(true);  // set by other code
    // An unknown name must change nothing, not even a value that other code has set.
    view->Unblock("nobody");
    EXPECT_TRUE(group->BlocksRaycasts());
    view->Block("purchase");
    view->Unblock("ad");
    EXPECT_FALSE(group->BlocksRaycasts());
    view->Unblock("purchase");
    EXPECT_TRUE(group->BlocksRaycasts());
    // A hidden view takes no input, so removing its last block must not turn input on again.
    view->Hide();
    view->Block("ad");
    view->Unblock("ad");
    EXPECT_FALSE(group->BlocksRaycasts());
}

// EnterAsync is done only when the screen is covered. ExitAsync is done at once, and the pop-up
// then fades and removes itself, so nobody has to wait for it.
TEST_F(UIServiceTest, TheTransitionCoversTheScreenAndGoesByItself) {
    DefaultSceneTransition transition;
    const auto covered = transition.EnterAsync();
    Engine::Step(0.1);
    EXPECT_FALSE(covered.IsDone()) << "the screen is still seen";
    for (int i = 0; i < 100 && !covered.IsDone(); ++i) Engine::Step(0.02);
    ASSERT_TRUE(covered.IsDone());
    EXPECT_TRUE(_root->GetComponentInChildren<TransitionPopUp>()->IsVisible());
    EXPECT_TRUE(transition.ExitAsync().IsDone());
    for (int i = 0; i < 100 && _root->ChildCount() > 0; ++i) Engine::Step(0.02);
    EXPECT_EQ(_root->ChildCount(), 0);
}

// The first pop-up isn't hidden before the second is shown, so in the second round the service has
// to choose the newer of two.
TEST_F(UIServiceTest, TheLatestPopUpLiesOnTop) {
    for (int time = 0; time < 2; ++time) {
        const auto popup = GetUIService()->ShowPopUp<TransitionPopUp>();
        for (int i = 0; i < 100 && !popup.IsDone(); ++i) Engine::Step(0.02);
        EXPECT_EQ(GetUIService()->LastShown(), popup.Result()) << time;
    }
}

// Each failure gives null or does nothing instead of throwing, and logs one error. No pop-up has
// been shown here, so the id 17 belongs to none.
TEST_F(UIServiceTest, WhatGoesWrongIsLoggedAndGivesNull) {
    LogCapture log;
    const auto missing = GetUIService()->ShowPopUp<MissingPopUp>();
    Engine::Step(0.02);
    EXPECT_FALSE(missing.Result());
    GetUIService()->HidePopUp(17);
    EXPECT_FALSE(GetUIService()->GetScreen<BaseScreen>());
    EXPECT_THAT(log.Messages(LogLevel::Error),
                ElementsAre("Resource asset is null: Views/PopUps/MissingPopUp",
                            "Could not find instance with id 17", "Requested screen not found: BaseScreen"));
}

}  // namespace
}  // namespace ombrik
