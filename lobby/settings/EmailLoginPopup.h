#pragma once

#include <functional>
#include <string>

#include "framework/popups/Popup.h"

namespace ombrik {

class Button;
class TextInput;

// Here the player types his email address and password.
class EmailLoginPopup : public Popup {
    DESCRIBED_CLASS(EmailLoginPopup, Popup)

public:
    std::function<void(const std::string& email, const std::string& password)> Confirmed;
    void SetEmail(const std::string& email);

    void Confirm();

    void Update() override;

private:
    Ref<TextInput> _email;
    Ref<SceneObject> _blanks;  // says that the address contains blanks
    Ref<TextInput> _password;
    Ref<Button> _confirmButton;
};

}  // namespace ombrik
