/*
 * Declares the profile popup, its item buttons, the lobby button that opens it and the notifier
 * for unseen items. The popup creates the buttons for the current tab and listens to their Clicked
 * event. The opener listens to the popup's OnProfileInfoChanged and to the profile manager. The
 * notifier depends on neither and follows the save alone. Item buttons and the popup both need
 * Initialize after their creation, before they are of use.
 */
#pragma once

#include <vector>

#include "framework/popups/APopupOpener.h"
#include "framework/tabs/TabNotifier.h"
#include "lobby/profile/PlayerProfileConfigSO.h"
#include "server_client/messages/Profiles.h"

namespace ombrik {

class Image;
class SummonSave;
class Text;
class TextInput;

// An avatar, frame or badge in the profile.
class PlayerProfileItemButton : public Component {
    DESCRIBED_CLASS(PlayerProfileItemButton, Component)

public:
    void Initialize(const Ref<PlayerProfileItemSO>& item, bool isUnlocked, bool isSelected, bool isUnseen);
    void SetSelected(bool isSelected);
    void SetUnseen(bool isUnseen);
    const Ref<PlayerProfileItemSO>& Item() const { return _item; }
    bool IsUnseen() const { return _isUnseen; }

    Event<PlayerProfileItemButton&> Clicked;

    void OnCreated() override;

private:
    void UpdateVisuals() const;

    Ref<Button> _button;
    Ref<Image> _icon;
    // Several objects can mark the selection; they are switched together.
    std::vector<Ref<SceneObject>> _selectedIndicator;
    Ref<SceneObject> _lockedIndicator, _unseenIndicator;
    Ref<PlayerProfileItemSO> _item;
    bool _isUnlocked = false, _isSelected = false, _isUnseen = false;
};

DESCRIBED_ENUM(UnlockSortOrder, RecentFirst, OldestFirst)

// Here players edit their profile. Each choice is sent to the server at once.
class PlayerProfilePopup : public Popup {
    DESCRIBED_CLASS(PlayerProfilePopup, Popup)

public:
    struct Tab {
        DESCRIBED_RECORD(Tab)
        Ref<Button> TabButton;
        std::vector<Ref<SceneObject>> ActiveIndicators;
    };

    void Initialize(const PlayerData& playerData);
    void SwitchToTab(PlayerProfileItemType type);
    // The reason why this name is refused; empty if it is allowed.
    std::string ValidateUsername(const std::string& name) const;

    // Raised when a change is sent, not when the server has accepted it.
    Event<const PlayerData&> OnProfileInfoChanged;

    void ToggleSortOrder();
    void OnCreated() override;

private:
    PlayerData GetPlayerDataFromInfos() const;
    void RefreshSummary() const;
    void BuildGrid();
    PlayerProfileConfigSO::Items SortItems(PlayerProfileConfigSO::Items items) const;
    // Smaller means earlier.
    int GetUnlockOrder(const PlayerProfileItemSO& item, const SummonSave& summons) const;
    bool IsUnlocked(const PlayerProfileItemSO& item) const;
    std::string SelectedId() const;
    void ItemClicked(PlayerProfileItemButton& button);
    void NameEdited(const std::string& name);
    Routine IgnoreThisTap();
    void OnBackdropClick() override;
    void OnClose() override;
    void UpdateProfileOnServer();
    // Static, with its own Ref and a copy of the data, because it runs on after the call that
    // started it has returned.
    static Task<> Send(Ref<PlayerProfilePopup> self, PlayerData data);
    void ShowError(const std::string& text) const;

    Ref<TextInput> _usernameInputField;
    Ref<Text> _usernameErrorText;
    Ref<Image> _avatarImage, _frameImage, _countryFlag;
    Ref<Text> _deckPowerText, _chapterText;
    std::vector<Tab> _tabs;  // avatars, frames, badges
    Ref<SceneObject> _content;
    Ref<PlayerProfileItemButton> _itemButtonPrefab;
    Ref<Button> _sortToggleButton;
    Ref<Text> _sortOrderText;
    // Used by ValidateUsername, and the maximum also as the limit of the input field. These are
    // defaults for described fields.
    int _usernameMinLength = 3;
    int _usernameMaxLength = 16;

    PlayerProfileItemType _currentTab{};
    // Initialize leaves this alone, so the same popup object keeps the player's last order.
    UnlockSortOrder _currentSortOrder = UnlockSortOrder::RecentFirst;
    // The buttons of the current tab only.
    std::vector<Ref<PlayerProfileItemButton>> _spawnedButtons;
    // The name to go back to when an edit fails. It changes only in Initialize and when the server
    // has accepted a new name.
    std::string _initialUsername;
    // Empty if the profile named none, and then the id in the profile is left as it is.
    std::string _selectedAvatarId, _selectedFrameId;
};

// The lobby's button that opens the profile. It shows the player's name, power and picture.
class PlayerProfilePopupOpener : public APopupOpener<PlayerProfilePopup> {
    DESCRIBED_CLASS(PlayerProfilePopupOpener, PopupOpener)

public:
    void UpdateDisplay(const PlayerData& data);

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    PopupBuilder<PlayerProfilePopup> CreatePopupBuilder() override;

private:
    void Loaded(const std::optional<PlayerData>& profile);

    Ref<Text> _usernameText, _deckPowerText;
    Ref<Image> _avatarIcon, _frameIcon;
    // Held only while the opener is enabled.
    ScopedConnection _loaded;
};

// Shows its badge while the profile has items that the player hasn't looked at.
class PlayerProfileTabNotifier : public TabNotifier {
    DESCRIBED_CLASS(PlayerProfileTabNotifier, TabNotifier)

public:
    void UpdateNotification();

    void OnEnabled() override;
    // Unseen items may change while this is disabled; OnEnabled connects again and reads the state
    // anew.
    void OnDisabled() override { _unlocked = {}, _seen = {}; }

private:
    // Null if there is no save, and then the badge stays off.
    Ref<PlayerProfileSave> _profileSave;
    ScopedConnection _unlocked, _seen;
};

}  // namespace ombrik
