#pragma once

#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/data/DateTime.h"
#include "platform/scene/Component.h"

namespace ombrik {

class AccessControlButton;
class Text;

// Opens the blessings. While one is active, it glows and shows the remaining time.
class BlessingsButton : public Component {
    DESCRIBED_CLASS(BlessingsButton, Component)

public:
    static std::string Format(TimeSpan left);  // "1h05", "4:07"

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void FollowTimers();
    void Refresh() const;

    Ref<AccessControlButton> _accessButton;
    Ref<SceneObject> _activeGlow;
    Ref<Text> _titleLabel, _timerLabel;
    std::vector<ScopedConnection> _blessings, _timers;
};

}  // namespace ombrik
