#pragma once

#include "framework/screens/Screen.h"

namespace ombrik {

class Button;

// The way back from a page of the lobby that was opened over another one, in place of the tray.
class BottomScreenBar : public Screen {
    DESCRIBED_CLASS(BottomScreenBar, Screen)

public:
    Event<> ButtonClicked;

    void OnCreated() override;

private:
    Ref<Button> _button;
};

// Opens the deck over the screen on which it stands. Derived classes hide that screen, and bring it back.
class DeckPopupButton : public Component {
    DESCRIBED_CLASS(DeckPopupButton, Component)

public:
    void OnEnabled() override;
    void OnDisabled() override;

protected:
    virtual void OpenDeckView();
    virtual void CloseCallback();  // the tray stays away
    virtual void OnDeckClosed();   // also by a way to another page

private:
    void Open() { OpenDeckView(); }
    void Close() { CloseCallback(); }
    void PutAway() { OnDeckClosed(); }

    Ref<Button> _button;
};

}  // namespace ombrik
