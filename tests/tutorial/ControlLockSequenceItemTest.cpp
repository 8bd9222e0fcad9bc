/*
 * Checks that a control lock in a sequence keeps the player out, except during the steps wrapped
 * by WrapWithControlLock. Small steps note which element lies in front at the middle of the screen
 * while the chain runs, and the test looks once more after its end.
 */
#include "tutorial/ControlLockSequenceItem.h"

#include "framework/sequences/SequenceService.h"
#include "platform/draw/Display.h"
#include "platform/ui/EventSystem.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class Step : public SequenceItem {
public:
    explicit Step(std::function<void()> action) : SequenceItem("step"), _action(std::move(action)) {}
    Task<> StartAsync() override {
        _action();
        // Completes at once, so the chain goes on without waiting for a frame.
        return Task<>::Completed();
    }

private:
    std::function<void()> _action;
};

class ControlLockTest : public GameTest {
protected:
    ControlLockTest() {
        StepUntil([] { return FrontMost() != "Background"; });  // waits for the end of the loading screen
    }
    static std::string FrontMost() {
        const auto hits = EventSystem::RaycastAll({Display::Width() / 2.0f, Display::Height() / 2.0f});
        return hits.empty() ? "" : hits[0]->Name();
    }
};

TEST_F(ControlLockTest, ThePlayerMayActDuringTheWrappedSteps) {
    SequenceItems items = {std::make_shared<ControlLockSequenceItem>("Disable Controls", true)};
    std::string before, meanwhile;
    items.push_back(std::make_shared<Step>([&] { before = FrontMost(); }));
    WrapWithControlLock(items, [&](SequenceItems& wrapped) {
        wrapped.push_back(std::make_shared<Step>([&] { meanwhile = FrontMost(); }));
    });
    SequenceService service;
    service.StartNewSequence(std::make_shared<SequenceRunner>(items, "chain"));
    // No frame is played between the start and these checks, so the chain has to finish within the
    // call. The blocker is in front before the wrapped step, gone during it and back afterwards.
    EXPECT_EQ(before, "InteractionBlocker");
    EXPECT_NE(meanwhile, "InteractionBlocker");
    EXPECT_EQ(FrontMost(), "InteractionBlocker");
}

}  // namespace
}  // namespace ombrik
