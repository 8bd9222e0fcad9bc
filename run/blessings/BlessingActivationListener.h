#pragma once

#include <vector>

#include "common/names/BlessingType.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Tells content when a blessing starts or ends.
class BlessingActivationListener : public Component {
    DESCRIBED_CLASS(BlessingActivationListener, Component)

public:
    void OnEnabled() override;
    void OnDisabled() override { _blessings.clear(); }

private:
    bool IsRunning() const;
    void Tell() const { (_isActive ? _onActivated : _onDeactivated).Raise(); }

    BlessingType _blessingType{};
    AuthoredEvent<> _onActivated, _onDeactivated;
    bool _isActive = false;
    std::vector<ScopedConnection> _blessings;  // while it is enabled
};

}  // namespace ombrik
