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
    // The way back takes the tray's place while the deck itself shows. An upgrade has its price there.
    virtual void ShowWayBack();
    virtual void HideWayBack();

private:
    void OnPageClosed();  // also when the player leaves for another one

    Ref<Button> _button;
};

}  // namespace ombrik
