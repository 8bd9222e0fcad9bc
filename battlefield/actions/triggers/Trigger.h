#pragma once

#include <memory>
#include <vector>

#include "battlefield/actions/runtime/Live.h"

namespace ombrik {

// Fires when something happens on the battlefield, while it is hooked.
class ITrigger : public std::enable_shared_from_this<ITrigger> {
public:
    virtual ~ITrigger() = default;
    virtual void Hook() = 0;
    virtual void Unhook() = 0;

    Event<ITrigger&> OnTriggered;
};

class TriggerBase : public ITrigger, public LiveObject {
public:
    void Unhook() override { _connections.clear(); }

protected:
    explicit TriggerBase(const LiveContext& context) : LiveObject(context) {}
    // Hook connects to events with this; Unhook drops the connections, even if the targets have changed meanwhile.
    template <class... Args, class Handler>
    void On(Event<Args...>& event, Handler handler) {
        _connections.emplace_back(event.Add(std::function<void(Args...)>(std::move(handler))));
    }
    void InvokeOnTriggered() { OnTriggered.Raise(*this); }

private:
    std::vector<ScopedConnection> _connections;
};
template <class TData>
using ATrigger = Live<TriggerBase, TData>;

class ITriggerData : public AuthoredData<ITrigger> {
    DESCRIBED_CLASS(ITriggerData, Described)
};
class ATriggerData : public ITriggerData {
    DESCRIBED_CLASS(ATriggerData, ITriggerData)
};

}  // namespace ombrik
