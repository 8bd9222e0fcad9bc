/*
 * Fills a popup with a question and two buttons, and can turn the player's choice into a task with
 * a yes or no. Init adds the button handlers and OnClose removes them, so that a popup that is
 * used again doesn't run old actions.
 */
#include "framework/popups/ConfirmationPopup.h"

#include "common/localization/Localization.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ConfirmationPopup, _message, _confirmButton, _cancelButton, _dangerousChoiceSprite)

void ConfirmationPopup::SetButtonData(const Ref<Button>& button, const Choice& choice) {
    button->Owner()->GetComponentInChildren<Text>()->SetText(choice.Label);
    if (choice.Action) button->Clicked.Add(choice.Action);
}

void ConfirmationPopup::Init(const std::string& message, const Choice& confirm, const Choice& cancel) {
    _message->SetText(message);
    SetButtonData(_confirmButton, confirm);
    SetButtonData(_cancelButton, cancel);
    _cancelButton->Clicked.Add<Popup>(this, &Popup::Close);
}

void ConfirmationPopup::SetDangerousChoice() {
    _confirmButton->Owner()->GetComponent<Image>()->SetSprite(_dangerousChoiceSprite);
}

Task<bool> ConfirmationPopup::AskForLeave(const std::string& message, const std::string& confirm) {
    const TaskSource<bool> answer;
    Popup::New<ConfirmationPopup>()
        .OnOpen([=](ConfirmationPopup& popup) {
            const auto agree = [answer, opened = Ref(&popup)] {
                // The answer comes before the closing, because Close leads to OnEnd, whose false
                // would otherwise be set first and win.
                answer.TrySetResult(true);
                opened->Close();
            };
            // Cancel needs no action: Init makes the button close the popup, and OnEnd then
            // answers false.
            popup.Init(message, {confirm, agree}, {Localization::GetTranslation("l_cancel"), {}});
            popup.SetDangerousChoice();
        })
        .OnEnd([answer] { answer.TrySetResult(false); });
    return answer.Task();
}

void ConfirmationPopup::OnClose() {
    _confirmButton->Clicked.RemoveAll();
    _cancelButton->Clicked.RemoveAll();
}

}  // namespace ombrik
