#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// The badge of a tab whose page has something new. It calls with a "!" where something is free to claim, and is a small dot
// everywhere else.
class TabNotifier : public Component {
    DESCRIBED_CLASS(TabNotifier, Component)

public:
    void SetActive(bool isActive);

protected:
    virtual bool IsForGifts() const { return false; }

private:
    Ref<SceneObject> _notif, _shine;  // these may be null
    Ref<SceneObject> _call, _hint;    // the two looks of the badge
};

}  // namespace ombrik
