/*
 * Checks how animation events reach operations that content binds to them by object and operation
 * name. Objects are built from JSON with their bindings inside, the tests fire the events, and the
 * active state of the root and its child "dust" tells which binding ran.
 */
#include "framework/spare/AnimationEvents.h"

#include <gtest/gtest.h>

#include "common/components/SceneHelpers.h"
#include "framework/popups/Popup.h"
#include "platform/content/Assets.h"
#include "platform/core/Error.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class AnimationEventsTest : public testing::Test {
protected:
    ~AnimationEventsTest() override { Engine::Reset(); }
};

TEST_F(AnimationEventsTest, CallWhatContentHasBoundToTheirId) {
    // Both entries share the id "land" but have different targets, so it can be seen which one was
    // called: the first hides the child, the second would hide the root.
    const auto object = MakeObject(R"({
        "AnimatorEventComponent": {"animatorEvents": [
            {"id": "land", "event": "dust.DeactivateThis"},
            {"id": "land", "event": "object.DeactivateThis"}]},
        "SimpleAnimationCallbackHandler": {"onActivated": {"call": "dust.ToggleAnimationBool", "argument": "Open"}},
        "children": [{"name": "dust", "SimpleAnimationCallbackHandler": {}}]
    })");
    const auto events = object->GetComponent<AnimatorEventComponent>();
    events->TriggerEvent("land");
    EXPECT_FALSE(object->Child(0)->IsActive());
    EXPECT_TRUE(object->IsActive()) << "the first one of an id counts";
    EXPECT_THROW(events->TriggerEvent("jump"), NotFoundError);
}

TEST_F(AnimationEventsTest, TriggerTheirNumberedEvents) {
    const auto object = MakeObject(R"({
        "SimpleAnimationCallbackHandler": {"triggerEvent3": "dust.DeactivateThis"},
        "children": [{"name": "dust", "SimpleAnimationCallbackHandler": {}}]
    })");
    const auto handler = object->GetComponent<SimpleAnimationCallbackHandler>();
    // Only the third event is bound, so the second one runs without effect.
    handler->Trigger2();
    EXPECT_TRUE(object->Child(0)->IsActive());
    // Calls the operation by its described name, without arguments, instead of through C++.
    handler->GetType().FindOperation("Trigger3")->Call(*handler, {});
    EXPECT_FALSE(object->Child(0)->IsActive());
    EXPECT_TRUE(handler->TriggerEvent(3).HasBindings());
    EXPECT_THROW(handler->TriggerEvent(7), OutOfRangeError);
}

TEST_F(AnimationEventsTest, CloseTheirPopupProperly) {
    Instantiate(Assets::Load<SceneObject>("ui/GameUI"));
    const auto popup = Popup::New<EmptyPopup>("tip").Build();
    // On an object that carries a popup, deactivating has to close the popup, not just hide the
    // object.
    popup->Owner()->AddComponent<SimpleAnimationCallbackHandler>()->DeactivateThis();
    EXPECT_FALSE(popup->IsOpen());
}

}  // namespace
}  // namespace ombrik
