#pragma once

#include <functional>
#include <string>

#include "framework/popups/Popup.h"

namespace ombrik {

class Button;
class Sprite;
class Text;

// Asks whether the player means it.
class ConfirmationPopup : public Popup {
    DESCRIBED_CLASS(ConfirmationPopup, Popup)

public:
    struct Choice {
        std::string Label;
        std::function<void()> Action;  // may be left out
    };
    // The choice to cancel also closes the popup; the other one leaves that to its action.
    void Init(const std::string& message, const Choice& confirm, const Choice& cancel);
    // What is confirmed can't be undone.
    void SetDangerousChoice();

    // Asks for leave to do what can't be undone. Whatever else ends the popup means no.
    static Task<bool> AskForLeave(const std::string& message, const std::string& confirm);

protected:
    void OnClose() override;

private:
    static void SetButtonData(const Ref<Button>& button, const Choice& choice);

    Ref<Text> _message;
    Ref<Button> _confirmButton;
    Ref<Button> _cancelButton;
    Ref<Sprite> _dangerousChoiceSprite;
};

}  // namespace ombrik
