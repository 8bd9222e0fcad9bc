/*
 * Checks the typed address and password in each frame and enables the button when both are usable.
 * Confirming hands them to the `Confirmed` callback, then closes the popup.
 */
#include "lobby/settings/EmailLoginPopup.h"

#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"

namespace ombrik {

DESCRIBE(EmailLoginPopup, _email, _blanks, _password, _confirmButton, Confirm)

void EmailLoginPopup::SetEmail(const std::string& email) { _email->SetText(email); }

namespace {

bool IsAddress(const std::string& email) {
    const std::size_t at = email.find('@');
    // Exactly one @, neither first nor last: "a@b" passes, "a@" and "a@b@c" don't. Without an @,
    // `at` is the largest value, so the second test fails, even for empty text, where size() - 1
    // wraps to that same value.
    return at > 0 && at < email.size() - 1 && at == email.rfind('@');
}

}  // namespace

void EmailLoginPopup::Update() {
    if (Input::IsKeyPressed(KeyCode::Tab)) EventSystem::SetFocus(_email->IsFocused() ? _password : _email);
    const std::string& email = _email->GetText();
    const bool hasBlanks = email.find(' ') != std::string::npos;
    _blanks->SetActive(hasBlanks);
    _confirmButton->SetInteractable(!hasBlanks && IsAddress(email) && !_password->GetText().empty());
}

void EmailLoginPopup::Confirm() {
    if (Confirmed) Confirmed(_email->GetText(), _password->GetText());
    Close();
}

}  // namespace ombrik
