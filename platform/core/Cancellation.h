#pragma once

#include <functional>
#include <memory>

namespace ombrik {

namespace cancellation {
struct State;
}

// Tells a waiting function whether to give up. Copies are cheap; a default token is never cancelled.
class CancellationToken {
public:
    CancellationToken() = default;

    bool IsCancelled() const;
    void ThrowIfCancelled() const;  // raises a CancelledError

    // The callback is connected as long as this object exists.
    class Registration {
    public:
        Registration() = default;
        Registration(Registration&& other) noexcept;
        Registration& operator=(Registration&& other) noexcept;
        ~Registration();

    private:
        friend class CancellationToken;
        std::weak_ptr<cancellation::State> _state;
        int _id = 0;
    };

    // Called once, inside Cancel; at once when the token is cancelled already.
    [[nodiscard]] Registration Register(std::function<void()> callback) const;

private:
    friend class CancellationSource;
    std::shared_ptr<cancellation::State> _state;
};

// Gives up the waits that hold its token. Only for the main thread. Dropping a source cancels nothing, and
// copies are the same source.
class CancellationSource {
public:
    CancellationSource();
    // Is cancelled together with `parent`, also when only its tokens are left.
    explicit CancellationSource(const CancellationToken& parent);

    // The first call counts. All callbacks run inside it, in the order of their registration.
    void Cancel();
    bool IsCancelled() const { return _token.IsCancelled(); }
    const CancellationToken& Token() const { return _token; }

private:
    CancellationToken _token;
};

}  // namespace ombrik
