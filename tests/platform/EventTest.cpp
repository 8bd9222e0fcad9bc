/*
 * Checks the order and lifetime rules of events: who is called when listeners are added, removed
 * or destroyed during a raise, and where errors go. Listeners write their names into the shared
 * list of calls, and a listener's Next runs once from inside its handler to change the event in
 * mid-raise. The expected lists then show which handlers ran and in what order.
 */
#include "platform/core/Event.h"

#include <gmock/gmock.h>

#include <memory>
#include <string>

namespace ombrik {
namespace {

using testing::ElementsAre;

std::vector<std::string> calls;

class Listener : public Object {
public:
    explicit Listener(std::string name) : _name(std::move(name)) {}
    // Has to be overridden, but the tests don't expect an event to ask a listener for its type.
    const Type& GetType() const override { throw Error("not described"); }
    std::string Name() const override { return _name; }
    void OnRaised() {
        calls.push_back(_name);
        // Next is emptied before it is called, so a raise from inside it can't start it again, and
        // the function stays alive until it returns.
        if (Next) std::exchange(Next, nullptr)();
    }
    std::function<void()> Next;

private:
    std::string _name;
};

class EventTest : public testing::Test {
protected:
    EventTest() { calls.clear(); }
    Listener a{"a"}, b{"b"}, c{"c"};
    // Held by pointer so that a handler can destroy the event while it is being raised.
    std::unique_ptr<Event<>> event = std::make_unique<Event<>>();
};

TEST_F(EventTest, ChangesDuringARaiseFollowTheSnapshot) {
    event->Add(&a, &Listener::OnRaised);
    event->Add(&b, &Listener::OnRaised);
    // The outer raise set out with a and b. The inner one finds only c; back in the outer one, b
    // is skipped because it was removed, and c isn't called again because it came later.
    a.Next = [&] {
        event->Remove(&a, &Listener::OnRaised);
        event->Remove(&b, &Listener::OnRaised);
        event->Add(&c, &Listener::OnRaised);
        event->Raise();  // raises the event again inside a listener
    };
    event->Raise();
    EXPECT_THAT(calls, ElementsAre("a", "c"));
}

TEST_F(EventTest, AHandlerMayDestroyTheRaiserAndOtherListeners) {
    auto victim = std::make_unique<Listener>("victim");
    event->Add(&a, &Listener::OnRaised);
    event->Add(victim.get(), &Listener::OnRaised);
    event->Add(&b, &Listener::OnRaised);
    // The victim is gone before its turn and is skipped, while b is still called although the
    // event itself no longer exists.
    a.Next = [&] {
        victim.reset();
        event.reset();
    };
    event->Raise();
    EXPECT_THAT(calls, ElementsAre("a", "b"));
}

TEST_F(EventTest, HandlersHaveAnIdentityAndAreCountedSingly) {
    event->Add(&a, &Listener::OnRaised);
    event->Add(&a, &Listener::OnRaised);
    event->Remove(&b, &Listener::OnRaised);
    event->Raise();
    EXPECT_THAT(calls, ElementsAre("a", "a"));
    // Takes away one of the two registrations of a, so the next raise adds a single call. Removing
    // b above, which was never added, changed nothing.
    event->Remove(&a, &Listener::OnRaised);
    event->Raise();
    EXPECT_THAT(calls, ElementsAre("a", "a", "a"));
    event->Remove(&a, &Listener::OnRaised);
    EXPECT_TRUE(event->IsEmpty());
}

TEST_F(EventTest, AnErrorGoesToTheRaiserAndSkipsTheRestUnlessNobodyMayHoldItUp) {
    event->Add([] { throw Error("no"); });
    event->Add(&a, &Listener::OnRaised);
    EXPECT_THROW(event->Raise(), Error);
    EXPECT_TRUE(calls.empty());
    // The first handler throws again, but here the error doesn't keep a from being called.
    event->RaiseGuarded("Test");
    EXPECT_THAT(calls, ElementsAre("a"));
}

TEST_F(EventTest, AScopedConnectionEndsWithItsOwnerAndTheLastAnswerCounts) {
    Question<int, int> question;
    EXPECT_EQ(question.Ask(1), std::nullopt);
    question.Add([](int x) { return x + 1; });
    {
        // While the connection lives, this handler answers last: 5 * 10 = 50. When the block ends
        // it is removed and the first handler's 5 + 1 = 6 counts again.
        const ScopedConnection connection = question.Add([](int x) { return x * 10; });
        EXPECT_EQ(question.Ask(5), 50);
    }
    EXPECT_EQ(question.Ask(5), 6);
}

}  // namespace
}  // namespace ombrik
