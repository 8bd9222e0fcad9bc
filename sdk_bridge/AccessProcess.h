#pragma once

#include "platform/core/Event.h"

namespace ombrik {

// Says whether developers' tools may be used on this device. They are off unless the local preference
// "DeveloperAccess" is set to 1.
class AccessProcess {
public:
    static bool IsTrusted();
    static bool HasAccess();
    // Both: what every developers' tool asks first.
    static bool IsGranted() { return IsTrusted() && HasAccess(); }

    // Raised when access is granted and when it is withdrawn.
    static Event<>& InstantiateAccessButton();
    static Event<>& DisposeAccessButton();
    static void SetAccess(bool hasAccess);  // keeps the preference
};

}  // namespace ombrik
