/*
 * Caches the answer of a condition while it is enabled and raises OnValueChanged when a recheck
 * turns it. Enable and Disable set the answer silently, without raising the event.
 */
#include "battlefield/actions/conditions/Condition.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(IConditionData)
DESCRIBE(AConditionData)

bool ConditionBase::CheckOnce() {
    if (_isEnabled) {
        Recheck();
        return _value;
    }
    const DisabledAfterwards afterwards{*this};
    Enable();
    return _value;
}

void ConditionBase::Enable() {
    // Hook runs before Check, since a condition may gather in Hook what its Check reads.
    if (!std::exchange(_isEnabled, true)) Hook();
    _value = Check();
}

void ConditionBase::Disable() {
    if (!std::exchange(_isEnabled, false)) return;
    _connections.clear();
    Unhook();
    _value = false;
}

void ConditionBase::UpdateValue(bool value) {
    if (std::exchange(_value, value) != value) OnValueChanged.Raise(value);
}

}  // namespace ombrik
