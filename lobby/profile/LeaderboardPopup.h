#pragma once

#include <memory>
#include <vector>

#include "framework/popups/APopupOpener.h"
#include "persistence/players/LeaderboardFetcher.h"
#include "platform/core/Cancellation.h"

namespace ombrik {

class Image;
class ScrollVerticalLayout;
class Text;

// A player in a leaderboard. A tap opens his profile card.
class LeaderboardLineEntry : public Component {
    DESCRIBED_CLASS(LeaderboardLineEntry, Component)

public:
    struct MedalAndColor {
        DESCRIBED_RECORD(MedalAndColor)
        Ref<Image> MedalImage;
        Color HalfToneColor;
    };
    void Initialize(const PlayerData& player, const LeaderboardSettings& settings, int index);
    void SetPosition(int position);  // from 0; ignored if negative
    void SetInWaitingState(const PlayerData* player);

    void OpenProfilePopup();

private:
    void ShowPlayer(const PlayerData& player) const;
    void ShowNumbers(const std::string& score, const std::string& rank) const;

    Ref<Image> _avatarImage, _countryFlagImage;
    Ref<Text> _playerNameText, _playerScoreText;
    Ref<Text> _rankText;  // this and the members below may be null
    Ref<Image> _statIconImage, _halftoneImage;
    std::vector<MedalAndColor> _medalsAndColors;
    std::optional<PlayerData> _playerData;
};

// The best players, and the rank of this one. While the network fails it keeps trying.
class LeaderboardPopup : public Popup {
    DESCRIBED_CLASS(LeaderboardPopup, Popup)

public:
    struct PodiumSlot {
        DESCRIBED_RECORD(PodiumSlot)
        Ref<Image> Icon, StatIcon;
        Ref<Text> NameText, ValueText;
    };
    // Ends when the list is shown, or when the popup has closed before.
    static Task<> InitializeAsync(Ref<LeaderboardPopup> self,
                                  std::shared_ptr<ILeaderboardItemsProvider> provider,
                                  LeaderboardSettings settings);

protected:
    void OnClose() override { _fetchCancellationToken.Cancel(); }

private:
    static constexpr float InitialRetryDelaySeconds = 2, MaxRetryDelaySeconds = 60;

    static Task<PlayerData> FindLocalPlayer(std::shared_ptr<ILeaderboardItemsProvider> provider);
    void ShowWaiting(const std::string& status) const;
    void ShowContent(const std::vector<PlayerData>& players);

    std::vector<PodiumSlot> _podiumSlots;  // the first place first
    Ref<LeaderboardLineEntry> _lineEntryPrefab, _bottomLine;
    Ref<ScrollVerticalLayout> _scrollLayout;
    Ref<SceneObject> _networkLoadingDisplay;
    Ref<Text> _networkStatusText;

    LeaderboardSettings _leaderboardSettings;
    PlayerData _localPlayer;
    std::vector<PlayerData> _playerDataList;
    bool _isListed = false;
    CancellationSource _fetchCancellationToken;
};

class LeaderboardPopupOpener : public APopupOpener<LeaderboardPopup> {
    DESCRIBED_CLASS(LeaderboardPopupOpener, PopupOpener)

protected:
    PopupBuilder<LeaderboardPopup> CreatePopupBuilder() override;

private:
    LeaderboardSettings _settings;
};

// The card of another player: avatar, power and progress.
class PlayerProfilePeekPopup : public Popup {
    DESCRIBED_CLASS(PlayerProfilePeekPopup, Popup)

public:
    void Initialize(const PlayerData* player);  // null: this player's own card

protected:
    void OnClose() override { _cts.Cancel(); }

private:
    static Task<> LoadShared(Ref<PlayerProfilePeekPopup> self, std::string userId, CancellationToken token);

    Ref<Image> _icon, _frameImage, _countryFlag;
    Ref<Text> _nameText, _powerText, _chapterText;
    CancellationSource _cts;
};

}  // namespace ombrik
