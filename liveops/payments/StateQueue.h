#pragma once

#include <deque>
#include <utility>

namespace ombrik::Tesker {

// Tells listeners of one state after the other: a state that a listener sets is told once all have been told
// of the present one.
template <class State>
class StateQueue {
public:
    explicit StateQueue(State first) : _current(std::move(first)) {}

    const State& Current() const { return _current; }  // the state that was told last

    // Does nothing if the state is the present one. Calls `tell` for each state that waits.
    template <class Tell>
    void Set(State state, const Tell& tell) {
        if (state == _current) return;
        _waiting.push_back(std::move(state));
        if (_isTelling) return;
        const Telling telling(_isTelling);
        while (!_waiting.empty()) {
            _current = std::move(_waiting.front());
            _waiting.pop_front();
            tell(_current);
        }
    }

private:
    struct Telling {
        explicit Telling(bool& flag) : Flag(flag) { Flag = true; }
        ~Telling() { Flag = false; }
        bool& Flag;
    };

    State _current;
    std::deque<State> _waiting;
    bool _isTelling = false;
};

}  // namespace ombrik::Tesker
