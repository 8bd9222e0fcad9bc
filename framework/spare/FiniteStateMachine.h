#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/data/Enumeration.h"

namespace ombrik {

class FiniteStateMachine;

// One state of a machine, known by a member of an enumeration.
class AState {
public:
    // `next` allows the state to ask for its own end; without it TryRequestStateEnd is refused.
    template <DescribedEnum E>
    AState(FiniteStateMachine& owner, E id, std::optional<E> next = std::nullopt)
        : _owner(owner), _id(static_cast<int>(id)), _name(NameOf(id)), _hasNext(next.has_value()) {}
    AState(const AState&) = delete;
    AState& operator=(const AState&) = delete;
    virtual ~AState() = default;

    int Id() const { return _id; }
    const std::string& Name() const { return _name; }
    // A paused state gets no updates, also while the machine runs.
    void Pause() { _isPaused = true; }
    void Resume() { _isPaused = false; }
    bool IsPaused() const { return _isPaused; }

protected:
    virtual void OnEnterState() = 0;
    virtual void OnUpdateState(double timeStep) {}
    virtual void OnFixedUpdateState(double timeStep) {}
    virtual void OnExitState() = 0;

    // Asks the machine to go on to that state; false, with an error in the log, when it may not.
    bool TryRequestStateEnd(int nextStateId);

private:
    friend class FiniteStateMachine;

    FiniteStateMachine& _owner;
    int _id;
    std::string _name;
    bool _hasNext;
    bool _isPaused = false;
};

// What happens over several frames between leaving one state and entering the next.
class StateTransitionDecorator {
public:
    explicit StateTransitionDecorator(std::string name) : _name(std::move(name)) {}
    virtual ~StateTransitionDecorator() = default;

protected:
    virtual void OnStartTransition() = 0;
    virtual void OnUpdateTransition(double timeStep) = 0;
    virtual void OnFinishTransition() = 0;

    // Enters the next state, inside the call. Without effect unless the transition is under way.
    void RequestEndTransition();

private:
    friend class FiniteStateMachine;

    std::string _name;
    bool _isPaused = false;
    std::function<void()> _onComplete;
};

// States and the declared ways between them. Its owner drives it: starts it, updates it each frame, pauses
// it. What is refused leaves the machine as it was, with an error in the log.
class FiniteStateMachine {
public:
    // `name` is the one that log lines show.
    explicit FiniteStateMachine(std::string name = "FiniteStateMachine") : _name(std::move(name)) {}
    FiniteStateMachine(const FiniteStateMachine&) = delete;
    FiniteStateMachine& operator=(const FiniteStateMachine&) = delete;
    ~FiniteStateMachine();

    void AddState(std::unique_ptr<AState> state);
    // Of several ways to the same state the first one is taken.
    template <DescribedEnum E>
    void AddTransition(E source, E destination,
                       std::shared_ptr<StateTransitionDecorator> transition = nullptr) {
        AddTransition(static_cast<int>(source), static_cast<int>(destination), NameOf(destination),
                      std::move(transition));
    }

    // Enters the state with the number 0.
    void StartStateMachine();
    // Leaves the current state.
    void StopStateMachine();
    // While a transition runs, the state that was left is still updated.
    void UpdateStateMachine(double timeStep);
    void FixedUpdateStateMachine(double timeStep);
    void Pause() { SetPaused(true); }
    void Resume() { SetPaused(false); }

    // Leaves the current state if a way to that one was declared and no transition is under way.
    bool TryRequestStateEnd(int destinationId);
    template <DescribedEnum E>
    bool TryRequestStateEnd(E destination) {
        return TryRequestStateEnd(static_cast<int>(destination));
    }

    AState* GetState(int id) const;  // null, with an error in the log, when there is none
    std::vector<AState*> States() const;
    AState* CurrentState() const { return _currentState; }
    int LastStateId() const { return _lastStateId; }  // of the one before the last change; -1 at first

private:
    struct TransitionHandler {
        int DestinationStateId;
        std::shared_ptr<StateTransitionDecorator> Transition;
        bool operator==(const TransitionHandler&) const = default;
    };

    void AddTransition(int source, int destination, const std::string& destinationName,
                       std::shared_ptr<StateTransitionDecorator> transition);
    void ChangeState(int id, std::shared_ptr<StateTransitionDecorator> transition);
    void FinishTransition();
    void DropTransition();
    void Enter(int id);
    void Exit(AState& state);
    void SetPaused(bool isPaused);

    std::string _name;
    std::unordered_map<int, std::unique_ptr<AState>> _states;
    std::unordered_map<int, std::vector<TransitionHandler>> _transitions;  // by source
    int _lastStateId = -1;
    int _currentStateId = -1;  // of the state to come while a transition runs
    AState* _currentState = nullptr;
    std::shared_ptr<StateTransitionDecorator> _currentTransition;
    bool _isPaused = false;
};

}  // namespace ombrik
