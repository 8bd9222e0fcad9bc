/*
 * Switches the player's input from within a sequence, by steps that are finished as soon as they
 * have started.
 */
#include "tutorial/ControlLockSequenceItem.h"

#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

Task<> ControlLockSequenceItem::StartAsync() {
    TutorialUISystem::Instance()->ToggleInteractionBlocker(_lock);
    IsSequenceFinished = true;
    return Task<>::Completed();
}

void WrapWithControlLock(SequenceItems& items, const std::function<void(SequenceItems&)>& fill) {
    // Must come before the filled items, which may wait for the player's input.
    items.push_back(std::make_shared<ControlLockSequenceItem>("Enable Controls", false));
    fill(items);
    items.push_back(std::make_shared<ControlLockSequenceItem>("Disable Controls", true));
}

}  // namespace ombrik
