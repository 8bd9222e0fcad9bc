#pragma once

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Base of the game's screens: an authored object below a ScreenSystem, which shows one of them at a time. It
// is active exactly while it is open.
class Screen : public Component {
    DESCRIBED_CLASS(Screen, Component)

public:
    void Open();
    void Close();
    Event<> Opened;
    Event<> Closed;

protected:
    virtual void OnOpen() {}
    virtual void OnClose() {}
};

// For a screen that does something more when the player is sent to it, rather than taps its tab.
class IRedirectableScreen {
public:
    virtual ~IRedirectableScreen() = default;
    virtual void OnRedirect() = 0;
};

}  // namespace ombrik
