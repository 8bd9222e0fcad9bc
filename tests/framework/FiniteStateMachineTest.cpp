/*
 * Tests the state machine by having its states and its one decorated transition write each
 * callback into a shared list, whose order is then compared. The fixture builds a door that goes
 * from Closed to Open through a Swing, which lasts until the test ends it, and back from Open to
 * Closed at once. Further tests cover refused requests, pausing, starting anew and a transition
 * that lives longer than its machine.
 */
#include "framework/spare/FiniteStateMachine.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The values count from zero, and the error messages below print them as numbers: 1 is Open and 2
// is Broken.
DESCRIBED_ENUM(Door, Closed, Open, Broken)

class DoorState : public AState {
public:
    // The list is kept by reference and must outlive the state. A state without a next one can't
    // end by its own request, as the test of refusals shows for Open.
    DoorState(FiniteStateMachine& owner, Door id, std::vector<std::string>& calls,
              std::optional<Door> next = {})
        : AState(owner, id, next), _calls(calls) {}
    using AState::TryRequestStateEnd;

private:
    void OnEnterState() override { _calls.push_back("enter " + Name()); }
    void OnUpdateState(double) override { _calls.push_back("update " + Name()); }
    void OnExitState() override { _calls.push_back("exit " + Name()); }

    std::vector<std::string>& _calls;
};

// Nothing in here ends the transition, so a test decides when it is over by calling
// RequestEndTransition.
class Swing : public StateTransitionDecorator {
public:
    explicit Swing(std::vector<std::string>& calls) : StateTransitionDecorator("Swing"), _calls(calls) {}
    using StateTransitionDecorator::RequestEndTransition;

private:
    void OnStartTransition() override { _calls.push_back("start swing"); }
    void OnUpdateTransition(double) override { _calls.push_back("update swing"); }
    void OnFinishTransition() override { _calls.push_back("finish swing"); }

    std::vector<std::string>& _calls;
};

class FiniteStateMachineTest : public testing::Test {
protected:
    FiniteStateMachineTest() {
        Machine.AddState(std::make_unique<DoorState>(Machine, Door::Closed, Calls, Door::Open));
        Machine.AddState(std::make_unique<DoorState>(Machine, Door::Open, Calls));
        Machine.AddTransition(Door::Closed, Door::Open, Transition);
        Machine.AddTransition(Door::Open, Door::Closed);
        Machine.StartStateMachine();
    }
    std::vector<std::string> TakeCalls() { return std::exchange(Calls, {}); }

    LogCapture Log;
    std::vector<std::string> Calls;
    std::shared_ptr<Swing> Transition = std::make_shared<Swing>(Calls);
    // Declared last and so destroyed first, while the list that its states and the transition
    // refer to still exists.
    FiniteStateMachine Machine;
};

TEST_F(FiniteStateMachineTest, RunsATransitionBetweenLeavingAndEntering) {
    EXPECT_TRUE(Machine.TryRequestStateEnd(Door::Open));
    Machine.UpdateStateMachine(0.1);
    // The state that was left is still updated while the transition runs, before the transition
    // itself. The next state is entered only when the swing is finished.
    EXPECT_THAT(TakeCalls(),
                ElementsAre("enter Closed", "exit Closed", "start swing", "update Closed", "update swing"));
    EXPECT_EQ(Machine.LastStateId(), int(Door::Closed));

    EXPECT_FALSE(Machine.TryRequestStateEnd(Door::Open)) << "one transition at a time";
    Machine.Pause();
    Machine.UpdateStateMachine(0.1);
    Machine.Resume();
    EXPECT_THAT(TakeCalls(), IsEmpty());

    Transition->RequestEndTransition();
    // The second request finds no transition under way and does nothing, so "finish swing" is
    // expected once.
    Transition->RequestEndTransition();
    EXPECT_THAT(TakeCalls(), ElementsAre("finish swing", "enter Open"));
    // This direction has no decorator, so leaving and entering both happen within the call,
    // without an update.
    EXPECT_TRUE(Machine.TryRequestStateEnd(Door::Closed));
    EXPECT_THAT(TakeCalls(), ElementsAre("exit Open", "enter Closed"));
}

TEST_F(FiniteStateMachineTest, RefusesWhatWasNotDeclaredAndStaysInItsState) {
    // The state and the transition exist already. Each repetition is refused with an error, and
    // the first entry stays.
    Machine.AddState(std::make_unique<DoorState>(Machine, Door::Open, Calls));
    Machine.AddTransition(Door::Open, Door::Closed);
    EXPECT_FALSE(Machine.TryRequestStateEnd(Door::Broken));
    Machine.AddTransition(Door::Closed, Door::Broken);
    // The request only checks the declared transitions. The missing state is noticed on the
    // change, after Closed has been left, so the machine has no current state until it is started
    // again.
    EXPECT_TRUE(Machine.TryRequestStateEnd(Door::Broken)) << "declared, but nobody added the state";
    EXPECT_EQ(Machine.CurrentState(), nullptr);
    Machine.StartStateMachine();
    // No transition is running at this point, and the request passes without an error message.
    Transition->RequestEndTransition();
    Machine.TryRequestStateEnd(Door::Open);
    Transition->RequestEndTransition();
    // The machine would allow Open to Closed, but the state itself was given no next state, so its
    // own request fails and logs the last error.
    EXPECT_FALSE(static_cast<DoorState*>(Machine.CurrentState())->TryRequestStateEnd(int(Door::Closed)));

    EXPECT_THAT(
        Log.Messages(LogLevel::Error),
        ElementsAre("[FiniteStateMachine] _states already contains a state with the id : 1.",
                    "[FiniteStateMachine] _transitions already contains the destination Closed.",
                    "[FiniteStateMachine] Cannot find destination transition from Closed to state id : 2.",
                    "[FiniteStateMachine] Cannot find the state with id :2 in _states.",
                    "[FiniteStateMachine] _nextStateId is equal to int.MinValue, there is no NextState.."));
    EXPECT_EQ(Machine.CurrentState()->Id(), int(Door::Open));
}

TEST_F(FiniteStateMachineTest, AStateCanPauseAlone) {
    TakeCalls();
    // The machine itself is not paused, only its states. Resuming the current one is enough to get
    // its updates back.
    for (AState* state : Machine.States()) state->Pause();
    Machine.UpdateStateMachine(0.1);
    EXPECT_THAT(TakeCalls(), IsEmpty());
    Machine.CurrentState()->Resume();
    Machine.UpdateStateMachine(0.1);
    EXPECT_THAT(TakeCalls(), ElementsAre("update Closed"));
}

TEST_F(FiniteStateMachineTest, StartingAnewDropsTheTransition) {
    Machine.TryRequestStateEnd(Door::Open);
    TakeCalls();
    Machine.StartStateMachine();
    // The swing belongs to the run that was dropped, so its end must neither finish it nor enter
    // Open. The request below would be refused if that swing still counted as running.
    Transition->RequestEndTransition();
    EXPECT_THAT(TakeCalls(), ElementsAre("enter Closed"));
    EXPECT_TRUE(Machine.TryRequestStateEnd(Door::Open));
}

TEST_F(FiniteStateMachineTest, ATransitionMayOutliveItsMachine) {
    auto machine = std::make_unique<FiniteStateMachine>();
    machine->AddState(std::make_unique<DoorState>(*machine, Door::Closed, Calls));
    machine->AddTransition(Door::Closed, Door::Open, Transition);
    machine->StartStateMachine();
    machine->TryRequestStateEnd(Door::Open);
    // The fixture still holds the transition, so it survives the machine. Its later end request
    // must not reach back into the destroyed object.
    machine.reset();
    TakeCalls();
    Transition->RequestEndTransition();
    EXPECT_THAT(TakeCalls(), IsEmpty());
}

}  // namespace
}  // namespace ombrik
