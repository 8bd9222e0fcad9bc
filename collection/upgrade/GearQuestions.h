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

// Says that the gear can't be fed, because the deck needs it.
class CannotSacrificePopup : public Popup {
    DESCRIBED_CLASS(CannotSacrificePopup, Popup)

public:
    static void Show();
    static void TakeBack();  // closes it once the player has moved on

protected:
    void OnOpen() override;

private:
    Ref<Text> _message;
};

}  // namespace ombrik
