#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/popups/Popup.h"
#include "persistence/session/AccountTypes.h"

namespace ombrik {

class Image;
class Sprite;
class Text;

// One line of an account's summary.
class CloudItemVisual : public Component {
    DESCRIBED_CLASS(CloudItemVisual, Component)

public:
    void Init(Ref<Sprite> sprite, const std::string& text);  // null: only the text is shown

private:
    Ref<Image> Img;
    Ref<ombrik::Text> Text;
};

// What one account contains, and a button that chooses it.
class CloudSaveAccountDisplay : public Component {
    DESCRIBED_CLASS(CloudSaveAccountDisplay, Component)

public:
    struct ItemData {
        Ref<ombrik::Sprite> Sprite;
        std::string Value;
    };
    void Init(std::function<void()> onButtonClicked, const std::vector<ItemData>& rows);
    void Recommend(bool isBest);  // the better one comes first, and its button stands out
    void OnButtonClickedEvent();

private:
    std::vector<Ref<CloudItemVisual>> Visuals;  // the first one is copied for the others
    Ref<Image> _button;
    Ref<Sprite> _bestButton, _otherButton;
    std::function<void()> _onButtonClicked;
};

// The player has progress in two accounts, and decides which one to keep.
class CloudSaveAccountResolutionPopup : public Popup {
    DESCRIBED_CLASS(CloudSaveAccountResolutionPopup, Popup)

public:
    using Rows = std::vector<CloudSaveAccountDisplay::ItemData>;
    // `best` is the account that holds more. `onClose` isn't called if the popup is closed in another way.
    void Show(const Rows& current, const Rows& other, AccountMergeOption best,
              std::function<void(AccountMergeOption)> onClose);

    void OnKeepCurrentClicked() { OnKeepAccountButtonClicked(true); }
    void OnKeepNewClicked() { OnKeepAccountButtonClicked(false); }
    void OnKeepAccountButtonClicked(bool keepCurrent);

private:
    Ref<CloudSaveAccountDisplay> _currentAccountDisplay;
    Ref<CloudSaveAccountDisplay> _newAccountDisplay;
    std::function<void(AccountMergeOption)> _onCloseCallback;
};

}  // namespace ombrik
