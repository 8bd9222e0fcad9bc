#pragma once

#include <memory>
#include <vector>

#include "battlefield/actions/runtime/Live.h"

namespace ombrik {

// Something that is true or false. While enabled it raises OnValueChanged whenever that turns.
class ICondition {
public:
    virtual ~ICondition() = default;
    virtual bool Value() const = 0;
    virtual bool CheckOnce() = 0;  // a fresh answer; an enabled one stays enabled
    virtual void Enable() = 0;
    virtual void Disable() = 0;
    // Its answer changes only when a key of the blackboard is set or removed, so nobody has to ask in every frame.
    virtual bool AsksOnlyForKeys() const { return false; }

    Event<bool> OnValueChanged;
};

// Disables a condition at the end of a scope, also when that ends by an exception.
struct DisabledAfterwards {
    ICondition& Condition;
    ~DisabledAfterwards() { Condition.Disable(); }
};

// Derived classes answer in Check. In Hook they connect to whatever may change the answer, and call Recheck then.
class ConditionBase : public ICondition, public LiveObject {
public:
    bool Value() const override { return _value; }
    bool CheckOnce() override;
    void Enable() override;
    void Disable() override;

protected:
    bool IsEnabled() const { return _isEnabled; }
    explicit ConditionBase(const LiveContext& context) : LiveObject(context) {}
    virtual bool Check() = 0;
    virtual void Hook() {}  // connects to events, by On
    virtual void Unhook() {}
    template <class... Args, class Handler>
    void On(Event<Args...>& event, Handler handler) {
        _connections.emplace_back(event.Add(std::function<void(Args...)>(std::move(handler))));
    }
    void UpdateValue(bool value);
    void Recheck() { UpdateValue(Check()); }

private:
    std::vector<ScopedConnection> _connections;
    bool _value = false;
    bool _isEnabled = false;
};
template <class TData>
using ACondition = Live<ConditionBase, TData>;

class IConditionData : public AuthoredData<ICondition> {
    DESCRIBED_CLASS(IConditionData, Described)
};
class AConditionData : public IConditionData {
    DESCRIBED_CLASS(AConditionData, IConditionData)
};

}  // namespace ombrik
