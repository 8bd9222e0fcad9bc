#pragma once

#include <functional>

#include "platform/data/Described.h"

namespace ombrik {

// Decides when a lesson begins. It may call any of the three callbacks at once, or later during events of
// other services. After `dispose` the lesson and the handler are destroyed at the end of the frame.
class ITutorialHandler {
public:
    using Callback = std::function<void()>;
    virtual ~ITutorialHandler() = default;
    virtual void Initialize(Callback launch, Callback cancel, Callback dispose) = 0;
    virtual void Dispose() {}  // stops listening to events
};

// Base of handlers that store the callbacks.
class ATutorialHandler : public Described, public ITutorialHandler {
    DESCRIBED_CLASS(ATutorialHandler, Described)

public:
    void Initialize(Callback launch, Callback cancel, Callback dispose) override {
        _launch = std::move(launch);
        _cancel = std::move(cancel);
        _dispose = std::move(dispose);
    }

protected:
    Callback _launch, _cancel, _dispose;
};

}  // namespace ombrik
