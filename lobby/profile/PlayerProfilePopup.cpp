/*
 * Runs the profile popup, the item buttons in its grid, the lobby's button that opens it and the
 * mark for unseen items. The opener hands the loaded profile to Initialize, which fills the name,
 * the selected ids and the grid. A choice or a new name is merged over the loaded profile by
 * GetPlayerDataFromInfos. UpdateProfileOnServer then sends the result and raises
 * OnProfileInfoChanged, so that the opener redraws without waiting for the answer. If the server
 * turns a new name down, Send puts the old one back.
 */
#include "lobby/profile/PlayerProfilePopup.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <limits>

#include "common/localization/Localization.h"
#include "framework/popups/WarningPopup.h"
#include "lobby/profile/PlayerProfileDisplayHelper.h"
#include "lobby/profile/PlayerProfileService.h"
#include "lobby/profile/ProfanityFilter.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "platform/input/Input.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/SetShown.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/TextInput.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

DESCRIBE(PlayerProfileItemButton, _button, _icon, _selectedIndicator, _lockedIndicator, _unseenIndicator)
DESCRIBE(PlayerProfilePopup, _usernameInputField, _usernameErrorText, _avatarImage, _frameImage, _countryFlag,
         _deckPowerText, _chapterText, _tabs, _content, _itemButtonPrefab, _sortToggleButton, _sortOrderText,
         _usernameMinLength, _usernameMaxLength, ToggleSortOrder)
DESCRIBE(PlayerProfilePopup::Tab, TabButton, ActiveIndicators)
DESCRIBE(PlayerProfilePopupOpener, _usernameText, _deckPowerText, _avatarIcon, (_frameIcon, Optional))
DESCRIBE(PlayerProfileTabNotifier)

namespace {

// Send searches for this inside the server's error to tell a refused name from other failures, so
// more text may stand around it.
constexpr const char* INVALID_USERNAME_ERROR = "INVALID_DISPLAY_NAME";

Ref<PlayerProfileManager> Profiles() { return NakamaManager::Instance()->PlayerProfileManager(); }
bool IsBlank(const std::string& text) { return Trim(text).empty(); }

}  // namespace

// The things in it

void PlayerProfileItemButton::OnCreated() {
    // Hands over the button itself, so that the popup needs just one handler for its whole grid.
    _button->Clicked.Add([this] { Clicked.Raise(*this); });
}

// Must run before SetSelected and SetUnseen, because UpdateVisuals reads the type from the item.
void PlayerProfileItemButton::Initialize(const Ref<PlayerProfileItemSO>& item, bool isUnlocked,
                                         bool isSelected, bool isUnseen) {
    _item = item;
    _isUnlocked = isUnlocked;
    _isSelected = isSelected;
    _isUnseen = isUnseen;
    if (item->Icon) _icon->SetSprite(item->Icon);
    UpdateVisuals();
}

void PlayerProfileItemButton::SetSelected(bool isSelected) {
    _isSelected = isSelected;
    UpdateVisuals();
}
void PlayerProfileItemButton::SetUnseen(bool isUnseen) {
    _isUnseen = isUnseen;
    UpdateVisuals();
}

void PlayerProfileItemButton::UpdateVisuals() const {
    for (const auto& indicator : _selectedIndicator) indicator->SetActive(_isSelected);
    _lockedIndicator->SetActive(!_isUnlocked);
    // A locked item shows no unseen mark, even if the flag is set.
    _unseenIndicator->SetActive(_isUnlocked && _isUnseen);
    // Badges can't be chosen, but say what they are for.
    const bool isBadge = _item->Type == PlayerProfileItemType::Badge;
    // The selected avatar or frame can't be tapped, so the same choice isn't sent twice. A locked
    // badge can be tapped, a locked frame can't.
    _button->SetInteractable(isBadge || (_isUnlocked && !_isSelected));
    _icon->SetColor(_isUnlocked ? Color() : Color(0.5f, 0.5f, 0.5f));
}

// The popup

void PlayerProfilePopup::OnCreated() {
    Popup::OnCreated();
    // The index of a tab is cast to the item type, so the tabs must stand in the order of that
    // enum.
    for (std::size_t i = 0; i < _tabs.size(); ++i)
        _tabs[i].TabButton->Clicked.Add([this, i] { SwitchToTab(static_cast<PlayerProfileItemType>(i)); });
    _usernameInputField->SetCharacterLimit(_usernameMaxLength);
    _usernameInputField->EndEdit.Add([this](const std::string& name) { NameEdited(name); });
}

void PlayerProfilePopup::Initialize(const PlayerData& playerData) {
    _selectedAvatarId = playerData.AvatarID.value_or("");
    _selectedFrameId = playerData.FrameID.value_or("");
    _initialUsername = playerData.DisplayName.value_or("");
    // The generated name isn't sent from here. But it stands in the input field, from which
    // GetPlayerDataFromInfos takes the name, so the next choice of an avatar or frame sends it
    // too.
    if (IsBlank(_initialUsername)) _initialUsername = PlayerProfileManager::GenerateDefaultPlayerName();
    _usernameInputField->SetTextWithoutNotify(_initialUsername);
    _usernameErrorText->Owner()->SetActive(false);
    _sortOrderText->SetText(Localization::GetTranslation(
        _currentSortOrder == UnlockSortOrder::OldestFirst ? "l_oldest" : "l_recent"));
    // Comes after the ids and the input field are set, since the summary is built from them.
    RefreshSummary();
    SwitchToTab(PlayerProfileItemType::Avatar);
}

PlayerData PlayerProfilePopup::GetPlayerDataFromInfos() const {
    // Starting from the loaded profile keeps what this popup doesn't edit, such as the country.
    PlayerData data = Profiles()->PlayerProfile().value_or(PlayerData());
    // Blank text or an empty id doesn't overwrite what the profile has. "  Bob " is taken as
    // "Bob".
    if (const std::string name = Trim(_usernameInputField->GetText()); !name.empty()) data.DisplayName = name;
    if (!_selectedAvatarId.empty()) data.AvatarID = _selectedAvatarId;
    if (!_selectedFrameId.empty()) data.FrameID = _selectedFrameId;
    return data;
}

void PlayerProfilePopup::RefreshSummary() const {
    const PlayerData data = GetPlayerDataFromInfos();
    const auto& config = *GetPlayerProfileService()->Config;
    PlayerProfileDisplayHelper::UpdateAvatar(*_avatarImage, config, &data);
    PlayerProfileDisplayHelper::UpdateFrame(*_frameImage, config, &data);
    PlayerProfileDisplayHelper::UpdateCountryFlag(*_countryFlag, config, &data);
    PlayerProfileDisplayHelper::UpdateDeckPower(*_deckPowerText);
    PlayerProfileDisplayHelper::UpdateChapter(*_chapterText);
}

// What can be chosen

void PlayerProfilePopup::SwitchToTab(PlayerProfileItemType type) {
    // Set before BuildGrid, which reads it to pick, sort and select the items.
    _currentTab = type;
    for (std::size_t i = 0; i < _tabs.size(); ++i) {
        for (const auto& indicator : _tabs[i].ActiveIndicators)
            indicator->SetActive(i == static_cast<std::size_t>(type));
    }
    // Only avatars are sorted by time, so the other tabs have no use for the button.
    _sortToggleButton->Owner()->SetActive(type == PlayerProfileItemType::Avatar);
    BuildGrid();
}

void PlayerProfilePopup::BuildGrid() {
    // ItemClicked goes through this list later, so it may hold only the buttons of the present
    // grid.
    Discard(_spawnedButtons);
    const auto save = GetData<PlayerProfileSave>();
    for (const auto& item : SortItems(GetPlayerProfileService()->Config->GetItemsByType(_currentTab))) {
        const auto button = _spawnedButtons.emplace_back(Instantiate(_itemButtonPrefab, _content));
        const std::string id = item->GetId();
        button->Initialize(item, IsUnlocked(*item), id == SelectedId(),
                           save && save->IsItemUnseen(id, item->Type));
        button->Clicked.Add(this, &PlayerProfilePopup::ItemClicked);
    }
}

// Avatars are sorted by the time at which the player got their gears. Locked ones come last.
PlayerProfileConfigSO::Items PlayerProfilePopup::SortItems(PlayerProfileConfigSO::Items items) const {
    const auto summons = GetData<SummonSave>();
    // Frames and badges keep the order of the config, and so do avatars while there is no
    // SummonSave.
    if (_currentTab != PlayerProfileItemType::Avatar || !summons) return items;
    // The keys are compared as pairs, and false comes before true, so unlocked avatars lead. With
    // gears at places 0, 1 and 4, OldestFirst sorts by 0, 1, 4 and RecentFirst by -4, -1, 0, which
    // turns them round. Locked avatars share one key, and the stable sort leaves them in the order
    // of the config.
    std::ranges::stable_sort(items, {}, [&](const Ref<PlayerProfileItemSO>& item) {
        if (!IsUnlocked(*item)) return std::pair(true, 0);
        const int order = GetUnlockOrder(*item, *summons);
        return std::pair(false, _currentSortOrder == UnlockSortOrder::OldestFirst ? order : -order);
    });
    return items;
}

// The place in the list of claimed items serves as the time. An unlocked avatar whose gear isn't
// in the list, for example one unlocked by default, gets the largest int. That puts it behind the
// other unlocked ones with OldestFirst and before them with RecentFirst. Its negative still fits
// an int.
int PlayerProfilePopup::GetUnlockOrder(const PlayerProfileItemSO& item, const SummonSave& summons) const {
    const auto& claimed = summons.AlreadyClaimedItems;
    const auto found = std::ranges::find(claimed, static_cast<int>(item.LinkedGear));
    return found == claimed.end() ? std::numeric_limits<int>::max()
                                  : static_cast<int>(found - claimed.begin());
}

bool PlayerProfilePopup::IsUnlocked(const PlayerProfileItemSO& item) const {
    const auto save = GetData<PlayerProfileSave>();
    // Items unlocked by default need no entry in the save, nor a save at all.
    return item.UnlockedByDefault || (save && save->IsItemUnlocked(item.GetId(), item.Type));
}

// The server's name for the frame of new players is none of ours: they see the default one.
std::string PlayerProfilePopup::SelectedId() const {
    if (_currentTab == PlayerProfileItemType::Avatar) return _selectedAvatarId;
    // No badge is marked as selected, as the popup keeps no choice for them.
    if (_currentTab == PlayerProfileItemType::Badge) return "";
    // The default frame is only marked in the grid. _selectedFrameId stays as it is, so the
    // server's own name goes back to it unchanged until the player picks a frame.
    return GetPlayerProfileService()->Config->GetFrameById(_selectedFrameId) ? _selectedFrameId
                                                                             : "frame_default";
}

void PlayerProfilePopup::ToggleSortOrder() {
    // This is the order before the switch, so the label below names the new one.
    const bool isRecent = _currentSortOrder == UnlockSortOrder::RecentFirst;
    _currentSortOrder = isRecent ? UnlockSortOrder::OldestFirst : UnlockSortOrder::RecentFirst;
    _sortOrderText->SetText(Localization::GetTranslation(isRecent ? "l_oldest" : "l_recent"));
    BuildGrid();
}

void PlayerProfilePopup::ItemClicked(PlayerProfileItemButton& button) {
    const PlayerProfileItemSO& item = *button.Item();
    // The save is told so that the mark stays away when the grid is built again, the button so
    // that it goes now.
    if (button.IsUnseen()) {
        if (const auto save = GetData<PlayerProfileSave>()) save->MarkAsSeen(item.GetId(), item.Type);
        button.SetUnseen(false);
    }
    // Badges end here: nothing is selected or sent.
    if (item.Type == PlayerProfileItemType::Badge) {
        // One win takes the singular text, 10 wins the plural one with 10 filled in.
        const std::string text =
            Localization::GetTranslation(item.Wins == 1 ? "Q_win_level" : "Q_win_levels");
        return InfoPopupController::Say(Format(text, item.Wins), button.Owner()->Position());
    }
    if (item.Type == PlayerProfileItemType::Avatar) _selectedAvatarId = item.GetId();
    if (item.Type == PlayerProfileItemType::Frame) _selectedFrameId = item.GetId();
    // The ids must be set by now, because the data to send is gathered from them.
    UpdateProfileOnServer();
    RefreshSummary();
    // All buttons are updated, not just the tapped one: the item chosen before must lose its mark
    // and become tappable again.
    for (const auto& each : _spawnedButtons) each->SetSelected(each->Item()->GetId() == SelectedId());
}

// The name

std::string PlayerProfilePopup::ValidateUsername(const std::string& name) const {
    // The length is counted in UTF-16 units, not bytes: "é" counts as one, though it may take two
    // bytes in UTF-8, and most emoji count as two. Both limits are themselves allowed.
    const auto letters = icu::UnicodeString::fromUTF8(name);
    if (letters.length() < _usernameMinLength)
        return Format(Localization::GetTranslation("l_error_min_length"), _usernameMinLength);
    if (letters.length() > _usernameMaxLength)
        return Format(Localization::GetTranslation("l_error_max_length"), _usernameMaxLength);
    // Steps by whole code points, so a letter made of two units is read once and not as two
    // halves.
    for (int at = 0; at < letters.length(); at = letters.moveIndex32(at, 1)) {
        const UChar32 letter = letters.char32At(at);
        // The mask takes in every kind of Unicode number, so "½" passes as well as "7". Spaces and
        // hyphens are refused below.
        const bool isNumber = (U_GET_GC_MASK(letter) & U_GC_N_MASK) != 0;
        if (!u_isalpha(letter) && !isNumber && letter != '_')
            return Localization::GetTranslation("l_error_invalid_characters");
    }
    return ProfanityFilter::IsBad(name) ? Localization::GetTranslation("l_error_invalid_username") : "";
}

void PlayerProfilePopup::NameEdited(const std::string& name) {
    const auto& shown = Profiles()->PlayerProfile();  // also while the server hasn't taken it yet
    // Leaving the field without a change sends nothing. A generated name differs from the missing
    // one in the profile, so it counts as a change.
    if (name == (shown ? shown->DisplayName.value_or("") : _initialUsername)) return;
    // Trimmed here because GetPlayerDataFromInfos trims the name before it is sent, so the check
    // sees the same text.
    const std::string error = ValidateUsername(Trim(name));
    if (error.empty()) return UpdateProfileOnServer();
    Log::Warning("Invalid username: " + error);
    ShowError(error);
    _usernameInputField->SetTextWithoutNotify(_initialUsername);
    StartRoutine(IgnoreThisTap());
}

// The tap that has ended the typing does nothing else: it would close the popup, and nobody could read what is wrong.
Routine PlayerProfilePopup::IgnoreThisTap() {
    SetInteractable(false);
    co_await wait::Until([] { return !Input::IsPointerHeld(); });
    // The popup may have closed while the routine waited, and then it must stay without input.
    SetInteractable(IsOpen());
}

void PlayerProfilePopup::OnBackdropClick() {
    // A tap on the backdrop is checked here too, so that it does nothing while IgnoreThisTap has
    // switched input off.
    if (CanvasGroup::IsInteractable(*Owner())) Popup::OnBackdropClick();
}

// Whoever has seen his new things is told of them no longer, also if he keeps the old ones.
void PlayerProfilePopup::OnClose() {
    const auto save = GetData<PlayerProfileSave>();
    // Without a profile the opener closes the popup before anything is shown, so the items still
    // count as unseen.
    if (save && Profiles()->PlayerProfile()) save->MarkAllAsSeen();
}

void PlayerProfilePopup::ShowError(const std::string& text) const {
    const Ref<Text> label = _usernameErrorText;
    // The fade of an earlier error would go on and hide the new one too soon.
    Tween::KillAll(label);
    label->SetText(text);
    // An earlier fade may have left the label partly or fully transparent.
    label->SetAlpha(1);
    label->Owner()->SetActive(true);
    // The delay of 1 and the fade of 2 add up to 3 before the label is switched off. The callback
    // holds the label itself and doesn't need the popup.
    Tween::Fade(label, 0, 2).SetDelay(1).SetRealTime().OnComplete([label] {
        label->Owner()->SetActive(false);
    });
}

void PlayerProfilePopup::UpdateProfileOnServer() {
    const PlayerData data = GetPlayerDataFromInfos();
    // Nobody waits for the task, so Send has to report failures itself.
    Send(this, data).Forget();
    OnProfileInfoChanged.Raise(data);
}

Task<> PlayerProfilePopup::Send(Ref<PlayerProfilePopup> self, PlayerData data) {
    // Read before the wait, since the answer to another request may change the field meanwhile.
    const std::string before = self->_initialUsername;
    const std::string name = data.DisplayName.value_or(before);
    const std::string error = co_await Profiles()->UpdatePlayerProfile(data);
    // The popup may have been closed or destroyed during the wait, so what follows touches it only
    // if this is true.
    const bool isOpen = self && self->IsOpen();
    if (isOpen && error.empty()) self->_initialUsername = name;
    // A failure is told only when the name was to change. If just an avatar or frame was sent, the
    // task ends here without a message.
    if (error.empty() || name == before) co_return;
    const bool isRefused = error.find(INVALID_USERNAME_ERROR) != std::string::npos;
    const std::string reason =
        Localization::GetTranslation(isRefused ? "l_error_invalid_username" : "l_login_failed_description");
    if (isOpen) self->_usernameInputField->SetTextWithoutNotify(before);
    // The label under the name is of use only while the popup is open. Other failures, and answers
    // that come after closing, get a popup of their own.
    if (isOpen && isRefused)
        self->ShowError(reason);
    else
        WarningPopup::Tell(name, reason);
}

// The way in

void PlayerProfilePopupOpener::OnEnabled() {
    PopupOpener::OnEnabled();
    _usernameText->SetText("...");  // shown until the server has answered for the first time
    PlayerProfileDisplayHelper::UpdateDeckPower(*_deckPowerText);
    _loaded = Profiles()->OnProfileLoaded.Add(this, &PlayerProfilePopupOpener::Loaded);
    // The event tells only of later loads, so a profile that is already there is shown by this
    // call. An empty one leaves the dots.
    Loaded(Profiles()->PlayerProfile());
}

void PlayerProfilePopupOpener::OnDisabled() {
    PopupOpener::OnDisabled();
    // Dropping the connection ends the subscription, and OnEnabled makes a new one.
    _loaded = {};
}

void PlayerProfilePopupOpener::Loaded(const std::optional<PlayerData>& profile) {
    if (profile) UpdateDisplay(*profile);
}

void PlayerProfilePopupOpener::UpdateDisplay(const PlayerData& data) {
    _usernameText->SetText(data.DisplayName.value_or(""));
    PlayerProfileDisplayHelper::UpdateDeckPower(*_deckPowerText);
    const auto& config = *GetPlayerProfileService()->Config;
    PlayerProfileDisplayHelper::UpdateAvatar(*_avatarIcon, config, &data);
    // The frame icon is the one optional field of the opener.
    if (_frameIcon) PlayerProfileDisplayHelper::UpdateFrame(*_frameIcon, config, &data);
}

PopupBuilder<PlayerProfilePopup> PlayerProfilePopupOpener::CreatePopupBuilder() {
    return APopupOpener::CreatePopupBuilder()
        .SetBackdrop(BackdropUsage::TriggerEvent)
        .OnOpen([self = Ref(this)](PlayerProfilePopup& popup) {
            if (const auto& profile = Profiles()->PlayerProfile()) {
                popup.Initialize(*profile);
                // Removed before it is added, so that a popup object opened again doesn't call
                // UpdateDisplay twice for one change.
                popup.OnProfileInfoChanged.Remove(&*self, &PlayerProfilePopupOpener::UpdateDisplay);
                popup.OnProfileInfoChanged.Add(&*self, &PlayerProfilePopupOpener::UpdateDisplay);
            } else {
                Log::Warning("PlayerProfilePopupOpener: PlayerProfile not loaded yet, closing popup.");
                popup.Close();
            }
        });
}

void PlayerProfileTabNotifier::OnEnabled() {
    _profileSave = GetData<PlayerProfileSave>();
    if (_profileSave) {
        _unlocked = _profileSave->OnItemUnlocked.Add(this, &PlayerProfileTabNotifier::UpdateNotification);
        _seen = _profileSave->OnItemSeen.Add(this, &PlayerProfileTabNotifier::UpdateNotification);
    }
    // The events tell only of changes, so the present state is read once here.
    UpdateNotification();
}

void PlayerProfileTabNotifier::UpdateNotification() {
    SetActive(_profileSave && _profileSave->HasUnseenItems());
}

}  // namespace ombrik
