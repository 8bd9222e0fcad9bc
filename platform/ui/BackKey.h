#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Marks a button that leads out of something, such as a popup: the Escape key, which stands for a phone's way back, taps the
// front-most of them that a finger could reach. What has no such button names what the key does: `"BackKey": "Close"`. The
// way out of a page is its last one.
class BackKey : public Component {
    DESCRIBED_CLASS(BackKey, Component)

public:
    void GoBack();
    bool CanGoBack() const;
    bool IsLast() const { return _isLast; }  // only when there is no other way

private:
    AuthoredEvent<> _leave;
    bool _isLast = false;
};

}  // namespace ombrik
