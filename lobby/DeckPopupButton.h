#pragma once

#include "framework/screens/Screen.h"

namespace ombrik {

class Button;

// Replaces the tray while a page of the lobby covers another one, and has the button that leads back.
class BottomScreenBar : public Screen {
    DESCRIBED_CLASS(BottomScreenBar, Screen)

public:
    Event<> ButtonClicked;

    void OnCreated() override;

private:
    Ref<Button> _button;
};

// Opens the deck over the screen that holds this button. Derived classes hide that screen, and show it again.
class DeckPopupButton : public Component {
    DESCRIBED_CLASS(DeckPopupButton, Component)

public:
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual void OpenDeckView();
    virtual void CloseCallback();  // leaves the tray hidden
    virtual void OnDeckClosed();   // also runs when the player leaves for another page

private:
    Ref<Button> _button;
};

}  // namespace ombrik
