#pragma once

#include <vector>

#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

class IUnlockable;

// A group of buttons at the side of the lobby. Its background is shown while at least one of them is visible.
class LateralTab : public Component {
    DESCRIBED_CLASS(LateralTab, Component)

public:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnUnlockedCallback(bool);

    std::vector<Ref<IUnlockable>> _unlockablesInTab;
    AuthoredEvent<> _onUnlockEvent;
};

}  // namespace ombrik
