#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Text;

// Asks before precious gears are fed to another one.
class SacrificePopup : public Popup {
    DESCRIBED_CLASS(SacrificePopup, Popup)

public:
    void SetMessage(const std::string& message, std::function<void()> onCancel,
                    std::function<void()> onConfirm);

private:
    Ref<Text> _message;
    Ref<Button> _cancel, _confirm;
};

// Says that the player needs all gears for the deck.
class CannotSacrificePopup : public Popup {
    DESCRIBED_CLASS(CannotSacrificePopup, Popup)

public:
    static void Show();
    static void TakeBack();  // the player has moved on

protected:
    void OnOpen() override;

private:
    Ref<Text> _message;
};

}  // namespace ombrik
