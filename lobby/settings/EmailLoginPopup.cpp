#include "lobby/settings/EmailLoginPopup.h"

#include "platform/data/Describe.h"
#include "platform/ui/Button.h"
#include "platform/ui/TextInput.h"

namespace ombrik {

DESCRIBE(EmailLoginPopup, _email, _password, _confirmButton, Confirm)

void EmailLoginPopup::Update() {
    const bool looksRight = _email->GetText().find('@') != std::string::npos && !_password->GetText().empty();
    _confirmButton->SetInteractable(looksRight);
}

void EmailLoginPopup::Confirm() {
    if (Confirmed) Confirmed(_email->GetText(), _password->GetText());
    Close();
}

}  // namespace ombrik
