#pragma once

#include <string>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "platform/draw/Sprite.h"
#include "server_client/messages/Profiles.h"

namespace ombrik {

class LeaderboardManager;

// The rows of a leaderboard's popup.
class ILeaderboardItemsProvider {
public:
    virtual ~ILeaderboardItemsProvider() = default;
    virtual Task<std::vector<PlayerData>> GetPlayerDataAsync() = 0;
    virtual Task<PlayerData> GetLocalPlayerDataAsync() = 0;
};

struct LeaderboardSettings {
    DESCRIBED_RECORD(LeaderboardSettings)
    std::string LeaderboardId;
    int MaxItemsToFetch = 0;
    Ref<Sprite> StatIcon;  // beside the scores
};

// Asks the server for the best players once, and for this player each time. Calls that come during a request share it.
class LeaderboardFetcher : public Object, public ILeaderboardItemsProvider {
    DESCRIBED_CLASS(LeaderboardFetcher, Object)

public:
    LeaderboardFetcher(Ref<LeaderboardManager> leaderboards, LeaderboardSettings settings);

    Task<> FetchTopAsync();  // asks for them again
    Task<std::vector<PlayerData>> GetPlayerDataAsync() override;
    Task<PlayerData> GetLocalPlayerDataAsync() override;  // fails when the player has no score there

    const std::string& LeaderboardId() const { return _settings.LeaderboardId; }
    int MaxRecords() const { return _settings.MaxItemsToFetch; }
    const std::vector<PlayerData>& Entries() const { return _entries; }  // the best first

private:
    Task<> FetchTop();
    Task<PlayerData> FetchLocalPlayer();

    const Ref<LeaderboardManager> _leaderboards;
    const LeaderboardSettings _settings;
    std::vector<PlayerData> _entries;
    bool _isFetched = false;
    std::optional<Task<>> _topFetch;
    std::optional<Task<PlayerData>> _localPlayerFetch;
};

}  // namespace ombrik
