#pragma once

#include <functional>
#include <vector>

#include "platform/core/Event.h"
#include "platform/data/Described.h"

namespace ombrik {

// Decides whether some slots of a deck are open. Derived classes have the rules.
class GearSlotUnlocker : public Described {
    DESCRIBED_CLASS(GearSlotUnlocker, Described)

public:
    using Listener = std::function<void(bool isUnlocked, const std::vector<int>& slots)>;

    virtual void Initialize() {}

    bool IsUnlocked() const { return _isUnlocked; }
    void SetUnlocked(bool isUnlocked) {
        if (std::exchange(_isUnlocked, isUnlocked) != isUnlocked)
            _onSlotsUnlocked.Raise(_isUnlocked, SlotIndexes);
    }
    // Also calls the listener at once.
    Connection Register(const Listener& listener) {
        const auto connection = _onSlotsUnlocked.Add(listener);
        listener(_isUnlocked, SlotIndexes);
        return connection;
    }

    std::vector<int> SlotIndexes;

private:
    bool _isUnlocked = false;
    Event<bool, const std::vector<int>&> _onSlotsUnlocked;
};

}  // namespace ombrik
