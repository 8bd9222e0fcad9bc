#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// The badge of a tab whose page has something new.
class TabNotifier : public Component {
    DESCRIBED_CLASS(TabNotifier, Component)

public:
    void SetActive(bool isActive);

private:
    Ref<SceneObject> _notif, _shine;  // either may be null
};

}  // namespace ombrik
