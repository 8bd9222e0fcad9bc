/*
 * Keeps the state that a source and its tokens share, and runs the registered callbacks when the
 * source is cancelled. Tokens own that state, while registrations refer to it weakly and may
 * outlive it. A child is linked to its parent in two ways: queries walk up the chain of parents,
 * and callbacks are triggered downwards through a registration that the child makes with its
 * parent.
 */
#include "platform/core/Cancellation.h"

#include <map>
#include <utility>

#include "platform/core/Error.h"
#include "platform/core/Log.h"

namespace ombrik {

struct cancellation::State {
    bool IsCancelled = false;
    int LastId = 0;
    std::map<int, std::function<void()>> Callbacks;  // in the order of their registration
    CancellationToken Parent;
    CancellationToken::Registration AtParent;
    bool IsAtParent = false;  // from the first callback on: most sources have none

    void Cancel() {
        if (std::exchange(IsCancelled, true)) return;
        // One by one: a callback may end the registration of a later one.
        while (!Callbacks.empty()) {
            // Taken out of the map before it runs, so a callback that ends its own registration
            // doesn't destroy the function being executed.
            const auto callback = Callbacks.extract(Callbacks.begin());
            Guarded("CancellationSource.Cancel", callback.mapped());
        }
    }
};

bool CancellationToken::IsCancelled() const {
    return _state && (_state->IsCancelled || _state->Parent.IsCancelled());
}

void CancellationToken::ThrowIfCancelled() const {
    if (IsCancelled()) throw CancelledError();
}

CancellationToken::Registration CancellationToken::Register(std::function<void()> callback) const {
    Registration registration;
    // Also covers a callback registered from within Cancel: it runs before this returns, and the
    // registration handed back is empty.
    if (IsCancelled()) {
        callback();
    } else if (_state) {
        if (!std::exchange(_state->IsAtParent, true)) {
            // Weak, so that the parent's list doesn't keep an abandoned child alive.
            _state->AtParent = _state->Parent.Register([child = std::weak_ptr(_state)] {
                if (const auto state = child.lock()) state->Cancel();
            });
        }
        registration._state = _state;
        registration._id = ++_state->LastId;
        _state->Callbacks.emplace(registration._id, std::move(callback));
    }
    return registration;
}

CancellationToken::Registration::Registration(Registration&& other) noexcept
    : _state(std::move(other._state)), _id(std::exchange(other._id, 0)) {}

// The connection held so far passes to `other` and ends when that is destroyed.
CancellationToken::Registration& CancellationToken::Registration::operator=(Registration&& other) noexcept {
    std::swap(_state, other._state);
    std::swap(_id, other._id);
    return *this;
}

CancellationToken::Registration::~Registration() {
    if (const auto state = _state.lock()) state->Callbacks.erase(_id);
}

CancellationSource::CancellationSource() { _token._state = std::make_shared<cancellation::State>(); }

CancellationSource::CancellationSource(const CancellationToken& parent) : CancellationSource() {
    _token._state->Parent = parent;
}

void CancellationSource::Cancel() {
    const auto state = _token._state;  // a callback may destroy this source
    state->Cancel();
}

}  // namespace ombrik
