#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/sequences/SequenceItem.h"

namespace ombrik {

// A step of a sequence that blocks the player's input, or allows it again.
class ControlLockSequenceItem : public SequenceItem {
public:
    ControlLockSequenceItem(std::string name, bool lock) : SequenceItem(std::move(name)), _lock(lock) {}
    Task<> StartAsync() override;

private:
    bool _lock;
};

using SequenceItems = std::vector<std::shared_ptr<SequenceItem>>;
// Appends the items that `fill` adds, with a step before them that allows input, and one after them that blocks it again.
void WrapWithControlLock(SequenceItems& items, const std::function<void(SequenceItems&)>& fill);

}  // namespace ombrik
