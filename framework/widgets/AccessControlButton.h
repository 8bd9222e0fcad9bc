#pragma once

#include <vector>

#include "platform/data/Enumeration.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;

DESCRIBED_ENUM(AccessState, Locked,
               Foreshadowed,  // still locked, but the player sees what it will be
               Unlocked)

// A button with a look for each of these states. It can always be clicked, and tells its listeners whether it
// is open. Only while the lobby presents news, clicks are ignored.
class AccessControlButton : public Component {
    DESCRIBED_CLASS(AccessControlButton, Component)

public:
    ombrik::AccessState AccessState() const { return _accessState; }
    // A button that has no foreshadowed look, or may not show it, is locked instead.
    void SetAccessState(ombrik::AccessState state);
    bool HasAccess() const { return _accessState == ombrik::AccessState::Unlocked; }
    void SetHasAccess(bool hasAccess) {
        SetAccessState(hasAccess ? ombrik::AccessState::Unlocked : ombrik::AccessState::Locked);
    }
    bool AllowForeshadowed() const { return _allowForeshadowed; }
    void SetAllowForeshadowed(bool isAllowed);

    const Ref<ombrik::Button>& Button() const { return _button; }
    static bool AreIgnored();     // while the lobby presents news
    AuthoredEvent<bool> Clicked;  // whether it is open

    void OnCreated() override;

private:
    void UpdateLook() const;

    Ref<ombrik::Button> _button;
    ombrik::AccessState _accessState = ombrik::AccessState::Locked;
    bool _allowForeshadowed = false;
    std::vector<Ref<SceneObject>> _open;
    std::vector<Ref<SceneObject>> _close;
    std::vector<Ref<SceneObject>> _foreshadowed;
};

}  // namespace ombrik
