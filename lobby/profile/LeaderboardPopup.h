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

// A player in a leaderboard. A tap opens their card.
class LeaderboardLineEntry : public Component {
    DESCRIBED_CLASS(LeaderboardLineEntry, Component)

public:
    struct MedalAndColor {
        DESCRIBED_RECORD(MedalAndColor)
        Ref<Image> MedalImage;
        Color HalfToneColor;
    };
    void Initialize(const PlayerData& player, const LeaderboardSettings& settings, int index);
    void SetPosition(int position);  // from 0; nothing changes below
    void SetInWaitingState(const PlayerData* player);

    void OpenProfilePopup();

private:
    void ShowPlayer(const PlayerData& player) const;
    void ShowNumbers(const std::string& score, const std::string& rank) const;

    Ref<Image> _avatarImage, _countryFlagImage;
    Ref<Text> _playerNameText, _playerScoreText;
    Ref<Text> _rankText;  // from here on all may be null
    Ref<Image> _statIconImage, _halftoneImage;
    std::vector<MedalAndColor> _medalsAndColors;
    std::optional<PlayerData> _playerData;
};

// The best players, and where this one stands. It goes on trying while the net fails.
class LeaderboardPopup : public Popup {
    DESCRIBED_CLASS(LeaderboardPopup, Popup)

public:
    struct PodiumSlot {
        DESCRIBED_RECORD(PodiumSlot)
        Ref<Image> Icon, StatIcon;
        Ref<Text> NameText, ValueText;
    };
    // Done when the list is shown, or given up because the popup has closed.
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

// Another player's card: what they show, how strong they are and how far they have come.
class PlayerProfilePeekPopup : public Popup {
    DESCRIBED_CLASS(PlayerProfilePeekPopup, Popup)

public:
    void Initialize(const PlayerData* player);  // none: this player's own

protected:
    void OnClose() override { _cts.Cancel(); }

private:
    static Task<> LoadShared(Ref<PlayerProfilePeekPopup> self, std::string userId, CancellationToken token);

    Ref<Image> _icon, _frameImage, _countryFlag;
    Ref<Text> _nameText, _powerText, _chapterText;
    CancellationSource _cts;
};

}  // namespace ombrik
