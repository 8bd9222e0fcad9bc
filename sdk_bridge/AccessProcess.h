#pragma once

#include "platform/core/Event.h"

namespace ombrik {

// Whether developers' tools may be used. Only the developer who starts the program can allow them: nothing
// that is stored on the device does.
class AccessProcess {
public:
    // Called by the program for --debug, or by a test. Valid until the next reset.
    static void Trust();
    static bool IsTrusted();
    // The local preference "DeveloperAccess". In a trusted program a missing one counts as true.
    static bool HasAccess();
    // Every developers' tool has to check this first.
    static bool IsGranted() { return IsTrusted() && HasAccess(); }

    // Raised when access is granted and when it is withdrawn.
    static Event<>& InstantiateAccessButton();
    static Event<>& DisposeAccessButton();
    static void SetAccess(bool hasAccess);  // also sets the preference
};

}  // namespace ombrik
