/*
 * Leads from state to state along declared ways. TryRequestStateEnd checks a request and
 * ChangeState carries it out: without a transition it leaves and enters within one call, with one
 * the next state is entered when the transition calls RequestEndTransition, whose callback leads
 * to FinishTransition. States and ways have to be added before they are asked for. The machine
 * owns its states but shares its transitions.
 */
#include "framework/spare/FiniteStateMachine.h"

#include <algorithm>
#include <utility>

#include "framework/BaseGameContext.h"
#include "platform/data/Format.h"

namespace ombrik {
namespace {

constexpr std::string_view LogTag = "FiniteStateMachine";

// The result lets a caller log and refuse in one return statement.
template <class... Args>
bool Refuse(std::string_view message, const Args&... args) {
    GetLogger().LogError(Format(message, args...), LogTag);
    return false;
}

}  // namespace

bool AState::TryRequestStateEnd(int nextStateId) {
    // Only whether a next state was given is kept, not which; the argument decides where to go.
    if (!_hasNext) return Refuse("_nextStateId is equal to int.MinValue, there is no NextState..");
    return _owner.TryRequestStateEnd(nextStateId);
}

void StateTransitionDecorator::RequestEndTransition() {
    // Taken out before the call, so that a second request for the same end does nothing.
    if (const auto complete = std::exchange(_onComplete, nullptr)) complete();
}

// Others may hold the running transition, and end it later.
FiniteStateMachine::~FiniteStateMachine() { DropTransition(); }

void FiniteStateMachine::DropTransition() {
    const auto dropped = std::exchange(_currentTransition, nullptr);
    if (!dropped) return;
    // The callback holds a bare pointer to this machine, so a transition that lives on must lose
    // it.
    dropped->_onComplete = nullptr;
    _currentState = nullptr;  // it was left when the transition began
}

void FiniteStateMachine::AddState(std::unique_ptr<AState> state) {
    const int id = state->Id();
    // The state added first stays; the refused one is destroyed on return.
    if (!_states.try_emplace(id, std::move(state)).second) {
        Refuse("_states already contains a state with the id : {0}.", id);
    }
}

void FiniteStateMachine::AddTransition(int source, int destination, const std::string& destinationName,
                                       std::shared_ptr<StateTransitionDecorator> transition) {
    auto& handlers = _transitions[source];
    TransitionHandler handler{destination, std::move(transition)};
    // Equal means the same destination and the same transition object, so a second way to a state
    // with another transition is accepted.
    if (std::ranges::find(handlers, handler) != handlers.end()) {
        Refuse("_transitions already contains the destination {0}.", destinationName);
        return;
    }
    handlers.push_back(std::move(handler));
}

void FiniteStateMachine::StartStateMachine() {
    // A transition still under way could otherwise enter its own destination after the restart.
    DropTransition();
    ChangeState(0, nullptr);
}

void FiniteStateMachine::StopStateMachine() {
    if (_currentState) Exit(*_currentState);
}

void FiniteStateMachine::UpdateStateMachine(double timeStep) {
    if (_isPaused) return;
    // The state comes first: a transition that it begins here gets its first update in the same
    // call.
    if (_currentState && !_currentState->_isPaused) _currentState->OnUpdateState(timeStep);
    // Held during the call, since it may end itself.
    if (const auto transition = _currentTransition; transition && !transition->_isPaused) {
        transition->OnUpdateTransition(timeStep);
    }
}

void FiniteStateMachine::FixedUpdateStateMachine(double timeStep) {
    // Transitions have no fixed updates, but the state that was left still gets them while one
    // runs.
    if (!_isPaused && _currentState && !_currentState->_isPaused) _currentState->OnFixedUpdateState(timeStep);
}

bool FiniteStateMachine::TryRequestStateEnd(int destinationId) {
    if (!_currentState)
        return Refuse("No state is current that could go on to state id : {0}.", destinationId);
    const std::string& current = _currentState->Name();
    // _currentState still points to the state that was left, so a further request would exit it
    // twice.
    if (_currentTransition) {
        return Refuse("{0} cannot go on to state id : {1} while a transition is under way.", current,
                      destinationId);
    }
    const auto handlers = _transitions.find(_currentState->Id());
    if (handlers == _transitions.end()) {
        // Looked up just for the message, which falls back to the number if that state was never
        // added.
        const auto destination = _states.find(destinationId);
        return Refuse(
            "Cannot find initial transition from {0} to {1}.", current,
            destination == _states.end() ? std::to_string(destinationId) : destination->second->Name());
    }
    const auto handler =
        std::ranges::find(handlers->second, destinationId, &TransitionHandler::DestinationStateId);
    if (handler == handlers->second.end()) {
        return Refuse("Cannot find destination transition from {0} to state id : {1}.", current,
                      destinationId);
    }
    ChangeState(destinationId, handler->Transition);
    return true;
}

AState* FiniteStateMachine::GetState(int id) const {
    const auto state = _states.find(id);
    if (state != _states.end()) return state->second.get();
    Refuse("Cannot find the state with id :{0} in {1}.", id, "_states");
    return nullptr;
}

std::vector<AState*> FiniteStateMachine::States() const {
    std::vector<AState*> states;
    // The map has no defined order, so neither has the result. The pointers stay owned by the
    // machine.
    for (const auto& [id, state] : _states) states.push_back(state.get());
    return states;
}

void FiniteStateMachine::ChangeState(int id, std::shared_ptr<StateTransitionDecorator> transition) {
    // Both ids change at once, even if a transition delays the entry: on the way from 0 to 2 they
    // already read 0 and 2.
    _lastStateId = std::exchange(_currentStateId, id);
    if (!transition) {
        // No state is current meanwhile, so that one cannot ask for its end twice.
        if (AState* left = std::exchange(_currentState, nullptr)) Exit(*left);
        Enter(id);
        return;
    }
    // Set before anything is called: a request from OnExitState is refused, and OnStartTransition
    // may already end the transition.
    _currentTransition = transition;
    transition->_onComplete = [this] { FinishTransition(); };
    if (_currentState) Exit(*_currentState);
    GetLogger().Log(Format("[Transition ({0})] - Start Transition.", transition->_name), "");
    transition->OnStartTransition();
}

void FiniteStateMachine::FinishTransition() {
    GetLogger().Log(Format("[Transition ({0})] - Finish Transition.", _currentTransition->_name), "");
    // The transition still counts as running here, so requests are refused. It is cleared before
    // Enter, so that the new state may ask to go on from within OnEnterState.
    _currentTransition->OnFinishTransition();
    _currentTransition = nullptr;
    Enter(_currentStateId);
}

void FiniteStateMachine::Enter(int id) {
    // An unknown id leaves no current state, and requests are refused until the machine is started
    // again.
    _currentState = GetState(id);
    if (!_currentState) return;
    GetLogger().Log(Format("[STATE ({0})] - Enter in state {1}.", _name, _currentState->Name()), LogTag);
    _currentState->OnEnterState();
}

void FiniteStateMachine::Exit(AState& state) {
    GetLogger().Log(Format("[STATE ({0})] - Exit state {1}.", _name, state.Name()), LogTag);
    state.OnExitState();
}

void FiniteStateMachine::SetPaused(bool isPaused) {
    // Overwrites the states' own flags: resuming the machine also resumes a state that was paused
    // by itself.
    for (const auto& [id, state] : _states) state->_isPaused = isPaused;
    if (_currentTransition) _currentTransition->_isPaused = isPaused;
    _isPaused = isPaused;
}

}  // namespace ombrik
