#pragma once

#include "platform/core/Event.h"

namespace ombrik {

// Says whether developers' tools may be used. They are for programs that a developer starts: nothing that is stored on the
// device opens them.
class AccessProcess {
public:
    // By whoever starts the program (--debug), or a test; holds until the next reset.
    static void Trust();
    static bool IsTrusted();
    // The local preference "DeveloperAccess"; a trusted program without one has it.
    static bool HasAccess();
    // Both: what every developers' tool asks first.
    static bool IsGranted() { return IsTrusted() && HasAccess(); }

    // Raised when access is granted and when it is withdrawn.
    static Event<>& InstantiateAccessButton();
    static Event<>& DisposeAccessButton();
    static void SetAccess(bool hasAccess);  // keeps the preference; also while the game runs
};

}  // namespace ombrik
