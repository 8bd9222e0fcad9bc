/*
 * Lays out two accounts side by side in the popup, each as a list of rows with a button. Show
 * fills both displays, marks the recommended one and keeps the caller's callback. A click passes
 * from the display through the function it was given to OnKeepAccountButtonClicked, which reports
 * the choice and closes the popup.
 */
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"

#include <utility>

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(CloudItemVisual, Img, Text)
DESCRIBE(CloudSaveAccountDisplay, Visuals, _button, _bestButton, _otherButton, OnButtonClickedEvent)
DESCRIBE(CloudSaveAccountResolutionPopup, _currentAccountDisplay, _newAccountDisplay)

void CloudItemVisual::Init(Ref<Sprite> sprite, const std::string& text) {
    Owner()->SetActive(true);
    // Without a sprite the image's object is hidden, so that no empty picture stands beside the
    // text.
    Img->Owner()->SetActive(sprite != nullptr);
    Img->SetSprite(sprite);
    Text->SetText(text);
}

void CloudSaveAccountDisplay::Init(std::function<void()> onButtonClicked, const std::vector<ItemData>& rows) {
    _onButtonClicked = std::move(onButtonClicked);
    // Empty entries go first, since the front one is the template for copies and all that remain
    // are used below. At least one has to remain if there are more rows than visuals.
    std::erase(Visuals, nullptr);
    while (Visuals.size() < rows.size()) {
        const auto first = Visuals.front();
        Visuals.push_back(Instantiate(first, first->Owner()->Parent()));
    }
    // With 2 visuals, 4 rows add two copies. If 3 rows come later, the fourth visual is hidden,
    // not removed, and Init makes it active again when it is needed.
    for (std::size_t i = 0; i < Visuals.size(); ++i) {
        if (i < rows.size())
            Visuals[i]->Init(rows[i].Sprite, rows[i].Value);
        else
            Visuals[i]->Owner()->SetActive(false);
    }
}

void CloudSaveAccountDisplay::Recommend(bool isBest) {
    _button->SetSprite(isBest ? _bestButton : _otherButton);
    // The other display isn't moved, so the two calls in Show can come in either order.
    if (isBest) Owner()->SetAsFirstSibling();
}

void CloudSaveAccountDisplay::OnButtonClickedEvent() {
    if (_onButtonClicked) _onButtonClicked();
}

void CloudSaveAccountResolutionPopup::Show(const Rows& current, const Rows& other, AccountMergeOption best,
                                           std::function<void(AccountMergeOption)> onClose) {
    _currentAccountDisplay->Init([this] { OnKeepCurrentClicked(); }, current);
    _newAccountDisplay->Init([this] { OnKeepNewClicked(); }, other);
    _currentAccountDisplay->Recommend(best == AccountMergeOption::KeepCurrent);
    _newAccountDisplay->Recommend(best == AccountMergeOption::KeepOther);
    _onCloseCallback = std::move(onClose);
}

void CloudSaveAccountResolutionPopup::OnKeepAccountButtonClicked(bool keepCurrent) {
    // The choice is reported before the popup closes, so the callback still runs with the popup
    // open.
    if (_onCloseCallback)
        _onCloseCallback(keepCurrent ? AccountMergeOption::KeepCurrent : AccountMergeOption::KeepOther);
    Close();
}

}  // namespace ombrik
