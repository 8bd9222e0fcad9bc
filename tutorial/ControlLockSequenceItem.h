#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/sequences/SequenceItem.h"

namespace ombrik {

// The step of a sequence that keeps the player from touching anything, or lets them again.
class ControlLockSequenceItem : public SequenceItem {
public:
    ControlLockSequenceItem(std::string name, bool lock) : SequenceItem(std::move(name)), _lock(lock) {}
    Task<> StartAsync() override;

private:
    bool _lock;
};

using SequenceItems = std::vector<std::shared_ptr<SequenceItem>>;
// Appends what `fill` appends, between a step that lets the player act and one that stops them again.
void WrapWithControlLock(SequenceItems& items, const std::function<void(SequenceItems&)>& fill);

}  // namespace ombrik
