/*
 * Shows a leaderboard with a podium, a scrolling list and a bottom line for the local player, and
 * opens a small profile card when a line is tapped. The opener starts InitializeAsync, which first
 * fetches the local player and then the list, retrying with growing pauses until it succeeds or
 * the popup goes away. ShowContent then stores the players, and the scroll layout fills its lines
 * from that stored list. The coroutines hold the popup through a Ref and check it after each wait,
 * since it can close at such a point.
 */
#include "lobby/profile/LeaderboardPopup.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "framework/widgets/ScrollVerticalLayout.h"
#include "items/NumberExtension.h"
#include "lobby/profile/PlayerProfileDisplayHelper.h"
#include "lobby/profile/PlayerProfileService.h"
#include "persistence/players/LeaderboardManager.h"
#include "persistence/players/PlayerProfileManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(LeaderboardLineEntry, _avatarImage, _countryFlagImage, _playerNameText, _playerScoreText,
         (_rankText, Optional), (_statIconImage, Optional), (_halftoneImage, Optional), _medalsAndColors,
         OpenProfilePopup)
DESCRIBE(LeaderboardLineEntry::MedalAndColor, MedalImage, HalfToneColor)
DESCRIBE(LeaderboardPopup, _podiumSlots, _lineEntryPrefab, _bottomLine, _scrollLayout, _networkLoadingDisplay,
         _networkStatusText)
DESCRIBE(LeaderboardPopup::PodiumSlot, Icon, NameText, ValueText, StatIcon)
DESCRIBE(LeaderboardPopupOpener, _settings)
DESCRIBE(PlayerProfilePeekPopup, _icon, _frameImage, _countryFlag, _nameText, _powerText, _chapterText)

namespace {

// The configuration must be loaded already, since it is dereferenced without a test.
const PlayerProfileConfigSO& Config() { return *GetPlayerProfileService()->Config; }
// Returns a reference to the manager's own optional, which is empty while there is no profile.
const std::optional<PlayerData>& LocalProfile() {
    return NakamaManager::Instance()->PlayerProfileManager()->PlayerProfile();
}

}  // namespace

// A line

void LeaderboardLineEntry::ShowPlayer(const PlayerData& player) const {
    _playerNameText->SetText(player.DisplayName.value_or(""));
    PlayerProfileDisplayHelper::UpdateAvatar(*_avatarImage, Config(), &player);
    PlayerProfileDisplayHelper::UpdateCountryFlag(*_countryFlagImage, Config(), &player);
}

void LeaderboardLineEntry::ShowNumbers(const std::string& score, const std::string& rank) const {
    _playerScoreText->SetText(score);
    if (_rankText) _rankText->SetText(rank);
}

void LeaderboardLineEntry::Initialize(const PlayerData& player, const LeaderboardSettings& settings,
                                      int index) {
    // The line keeps its own copy, which a later tap uses to open the card.
    _playerData = player;
    ShowPlayer(player);
    const bool hasRank = player.PositionInRanking > 0;  // false before the player's first score
    ShowNumbers(std::to_string(player.Points), hasRank ? std::to_string(player.PositionInRanking) : "-");
    if (_statIconImage && settings.StatIcon) _statIconImage->SetSprite(settings.StatIcon);
    SetPosition(index);
}

// Ranks without a medal all have the same look.
void LeaderboardLineEntry::SetPosition(int position) {
    // The negative case must leave before the conversion to an unsigned size below, where -1 would
    // become a huge number and pick the last look.
    if (position < 0 || _medalsAndColors.empty()) return;
    // The last entry is the shared look. With 4 entries, positions 0 to 2 have their own, while 3
    // and 57 both use entry 3.
    const auto medal = std::min<std::size_t>(position, _medalsAndColors.size() - 1);
    if (_halftoneImage) _halftoneImage->SetColor(_medalsAndColors[medal].HalfToneColor);
    for (std::size_t i = 0; i < _medalsAndColors.size(); ++i)
        _medalsAndColors[i].MedalImage->Owner()->SetActive(i == medal);
}

// Placeholders come first, so a given player's name replaces the dots while score and rank stay
// open. With null, the avatar and flag are left as they are.
void LeaderboardLineEntry::SetInWaitingState(const PlayerData* player) {
    _playerNameText->SetText("...");
    ShowNumbers("...", "...");
    if (player) ShowPlayer(*player);
}

void LeaderboardLineEntry::OpenProfilePopup() {
    // A line that has only been in the waiting state has no player, so a tap on it does nothing.
    if (!_playerData) return;
    if (AccessProcess::IsGranted())
        Log::Warning(Format("[LeaderboardLineEntry] - Opening profile for user ID: {0}, DisplayName: {1}",
                            _playerData->UserId.value_or(""), _playerData->DisplayName.value_or("")));
    // The player is captured by value, since the line may show someone else or be gone when the
    // popup opens. The pointer passed to Initialize is only good for as long as this callback
    // exists, so it must not be kept.
    Popup::New<PlayerProfilePeekPopup>()
        .OnOpen([player = *_playerData](PlayerProfilePeekPopup& popup) { popup.Initialize(&player); })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

// The list

Task<PlayerData> LeaderboardPopup::FindLocalPlayer(std::shared_ptr<ILeaderboardItemsProvider> provider) {
    // A failure here isn't retried: the stored profile, or an empty record, stands in for the
    // answer, so the list can still load.
    try {
        co_return co_await provider->GetLocalPlayerDataAsync();
    } catch (const std::exception& error) {
        Log::Warning(std::string("Failed to fetch local player leaderboard data: ") + error.what());
    }
    co_return LocalProfile().value_or(PlayerData());
}

Task<> LeaderboardPopup::InitializeAsync(Ref<LeaderboardPopup> self,
                                         std::shared_ptr<ILeaderboardItemsProvider> provider,
                                         LeaderboardSettings settings) {
    self->_leaderboardSettings = settings;
    self->_fetchCancellationToken = CancellationSource();
    const CancellationToken token = self->_fetchCancellationToken.Token();
    // Must be asked after each co_await before self is used. The token is a local copy, so closing
    // is noticed even while the popup object still exists.
    const auto hasGone = [&] { return !self || token.IsCancelled(); };  // reloads don't close the popup
    self->_bottomLine->SetInWaitingState(nullptr);
    self->ShowWaiting(Localization::GetTranslation("l_connecting"));
    // Awaited into a local variable, because writing straight into the popup would touch it before
    // the check that it still exists.
    PlayerData local = co_await FindLocalPlayer(provider);
    if (hasGone()) co_return;
    self->_localPlayer = std::move(local);
    self->_bottomLine->SetInWaitingState(&self->_localPlayer);

    // The pauses are 2, 4, 8, 16 and 32 seconds, then 60 for each further attempt, as 64 is cut to
    // the maximum.
    for (float delay = InitialRetryDelaySeconds;; delay = std::min(2 * delay, MaxRetryDelaySeconds)) {
        self->ShowWaiting(Localization::GetTranslation("l_connecting"));
        try {
            const auto players = co_await provider->GetPlayerDataAsync();
            if (!hasGone()) self->ShowContent(players);
            co_return;
        } catch (const std::exception& error) {
            if (hasGone()) co_return;
            Log::Warning(std::string("Failed to fetch leaderboard, will retry: ") + error.what());
        }
        // The pause stands after the handler because C++ allows no co_await inside a catch block.
        // Steps of one second let the text count down and let a closed popup end the loop soon.
        for (int left = static_cast<int>(delay); left > 0; --left) {
            self->ShowWaiting(Format(Localization::GetTranslation("l_network_retry"), left));
            co_await tasks::DelayRealtime(1);
            if (hasGone()) co_return;
        }
    }
}

void LeaderboardPopup::ShowWaiting(const std::string& status) const {
    _scrollLayout->Owner()->SetActive(false);
    _networkLoadingDisplay->SetActive(true);
    _networkStatusText->SetText(status);
}

void LeaderboardPopup::ShowContent(const std::vector<PlayerData>& players) {
    // The list is copied because the layout's callback reads it later, when the caller's vector is
    // gone.
    _playerDataList = players;
    _scrollLayout->Owner()->SetActive(true);
    _networkLoadingDisplay->SetActive(false);
    for (std::size_t i = 0; i < _podiumSlots.size(); ++i) {
        const PodiumSlot& slot = _podiumSlots[i];
        // With 2 players and 3 slots, the third slot shows dashes and no stat icon.
        const PlayerData* player = i < players.size() ? &players[i] : nullptr;
        slot.NameText->SetText(player ? player->DisplayName.value_or("") : "-");
        slot.ValueText->SetText(player ? std::to_string(player->Points) : "-");
        slot.StatIcon->Owner()->SetActive(player != nullptr);
        slot.StatIcon->SetSprite(_leaderboardSettings.StatIcon);
        if (player) PlayerProfileDisplayHelper::UpdateAvatar(*slot.Icon, Config(), player);
    }
    const int count = static_cast<int>(players.size());
    // The exchange returns the old value and sets the flag in one step. Only the first call sets
    // up the layout with its callbacks; later ones change the size and rebuild, since the
    // callbacks read the stored list anew.
    if (std::exchange(_isListed, true)) {
        _scrollLayout->SetSize(count);
        _scrollLayout->Rebuild();
    } else {
        _scrollLayout->Initialize<LeaderboardLineEntry>(
            count, [this](Ref<SceneObject> parent) { return Instantiate(_lineEntryPrefab, parent); },
            [this](LeaderboardLineEntry& line, int index) {
                line.Initialize(_playerDataList.at(index), _leaderboardSettings, index);
            });
    }
    // Ranks count from 1 and positions from 0, so rank 1 gives position 0. A player without a rank
    // has 0, which gives -1, and SetPosition ignores that.
    _bottomLine->Initialize(_localPlayer, _leaderboardSettings, _localPlayer.PositionInRanking - 1);
}

PopupBuilder<LeaderboardPopup> LeaderboardPopupOpener::CreatePopupBuilder() {
    // The task isn't awaited and outlives this callback, so it takes the provider as a shared
    // pointer and the settings by value.
    return APopupOpener::CreatePopupBuilder()
        .SetBackdrop(BackdropUsage::TriggerEvent)
        .OnOpen([settings = _settings](LeaderboardPopup& popup) {
            const auto leaderboards = NakamaManager::Instance()->LeaderboardManager();
            LeaderboardPopup::InitializeAsync(
                &popup, std::make_shared<LeaderboardFetcher>(leaderboards, settings), settings)
                .Forget();
        });
}

// Another player

void PlayerProfilePeekPopup::Initialize(const PlayerData* player) {
    const auto& local = LocalProfile();
    // While no local profile is loaded, any given player counts as remote. Otherwise equal user
    // ids mean the player's own card, and two missing ids are equal as well.
    const bool isRemote = player && !(local && local->UserId == player->UserId);
    // For the own card the local profile replaces the given record. If there is neither, the popup
    // closes.
    if (!isRemote) player = local ? &*local : player;
    if (!player) return Close();
    _nameText->SetText(player->DisplayName.value_or(""));
    PlayerProfileDisplayHelper::UpdateAvatar(*_icon, Config(), player);
    PlayerProfileDisplayHelper::UpdateFrame(*_frameImage, Config(), player);
    PlayerProfileDisplayHelper::UpdateCountryFlag(*_countryFlag, Config(), player);
    if (!isRemote) {
        PlayerProfileDisplayHelper::UpdateDeckPower(*_powerText);
        PlayerProfileDisplayHelper::UpdateChapter(*_chapterText);
        return;
    }
    // Power and chapter of another player aren't part of PlayerData here, so placeholders stand
    // until LoadShared has fetched them.
    _powerText->SetText("...");
    _chapterText->SetText(PlayerProfileDisplayHelper::ChapterText("..."));
    _cts = CancellationSource();
    LoadShared(this, player->UserId.value_or(""), _cts.Token()).Forget();
}

// The id and the token are taken by value, because the coroutine runs on after the caller's
// temporaries are destroyed.
Task<> PlayerProfilePeekPopup::LoadShared(Ref<PlayerProfilePeekPopup> self, std::string userId,
                                          CancellationToken token) {
    std::shared_ptr<SharedData> shared;
    try {
        // An exception is logged and leaves shared null, so the card ends with N/A instead of
        // waiting dots.
        shared = co_await NakamaManager::Instance()->LoadSharedData(userId);
    } catch (...) {
        Log::Exception(std::current_exception(), "the card of another player");
    }
    if (!self || token.IsCancelled()) co_return;
    self->_powerText->SetText(shared ? NumberExtension::Format(shared->MaxDeckPower, 1) : "N/A");
    self->_chapterText->SetText(
        shared ? PlayerProfileDisplayHelper::ChapterText(std::to_string(shared->Chapter)) : "N/A");
}

}  // namespace ombrik
