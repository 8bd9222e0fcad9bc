#include "sdk_bridge/AccessProcess.h"

#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

namespace {

struct State {
    Event<> Granted;
    Event<> Withdrawn;
};

State state;
const ResetHook reset([] { state = State(); });

}  // namespace

bool AccessProcess::IsTrusted() { return Grindle::Backend().IsTrusted(); }
bool AccessProcess::HasAccess() { return Grindle::Backend().HasAccess(); }
Event<>& AccessProcess::InstantiateAccessButton() { return state.Granted; }
Event<>& AccessProcess::DisposeAccessButton() { return state.Withdrawn; }

void AccessProcess::SetAccess(bool hasAccess) {
    const bool before = IsGranted();
    Preferences::SetInt("DeveloperAccess", hasAccess ? 1 : 0);
    if (IsGranted() != before) (hasAccess ? state.Granted : state.Withdrawn).Raise();
}

}  // namespace ombrik
