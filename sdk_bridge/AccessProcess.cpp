/*
 * Combines a mark kept in memory with a stored preference, and raises an event when the combined
 * answer changes. Both setters go through Apply, which compares the answer before and after.
 */
#include "sdk_bridge/AccessProcess.h"

#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"

namespace ombrik {

namespace {

constexpr const char* AccessKey = "DeveloperAccess";

struct State {
    bool IsTrusted = false;
    Event<> Granted;
    Event<> Withdrawn;
};

State state;
const ResetHook reset([] { state = State(); });

// Applies a change, and raises the events if it grants or withdraws the access.
void Apply(auto change) {
    const bool before = AccessProcess::IsGranted();
    change();
    // Setting the preference to true before Trust was called leaves the answer false, so nothing
    // is raised.
    if (AccessProcess::IsGranted() != before) (before ? state.Withdrawn : state.Granted).Raise();
}

}  // namespace

void AccessProcess::Trust() {
    Apply([] { state.IsTrusted = true; });
}
bool AccessProcess::IsTrusted() { return state.IsTrusted; }
// With nothing stored, the default follows Trust; a stored 0 still refuses.
bool AccessProcess::HasAccess() { return Preferences::GetInt(AccessKey, IsTrusted() ? 1 : 0) == 1; }
Event<>& AccessProcess::InstantiateAccessButton() { return state.Granted; }
Event<>& AccessProcess::DisposeAccessButton() { return state.Withdrawn; }

void AccessProcess::SetAccess(bool hasAccess) {
    Apply([=] { Preferences::SetInt(AccessKey, hasAccess ? 1 : 0); });
}

}  // namespace ombrik
