/*
 * Keeps the top rows of one leaderboard and fetches the local player's row on request. A running
 * task is stored and handed to further callers; once it is done, the next call that needs the
 * server starts a new one.
 */
#include "persistence/players/LeaderboardFetcher.h"

#include "persistence/players/LeaderboardManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LeaderboardSettings, LeaderboardId, MaxItemsToFetch, (StatIcon, Optional))
DESCRIBE(LeaderboardFetcher)

LeaderboardFetcher::LeaderboardFetcher(Ref<LeaderboardManager> leaderboards, LeaderboardSettings settings)
    : _leaderboards(std::move(leaderboards)), _settings(std::move(settings)) {}

Task<> LeaderboardFetcher::FetchTopAsync() {
    if (!_topFetch || _topFetch->IsDone()) _topFetch = FetchTop();
    return *_topFetch;
}

Task<> LeaderboardFetcher::FetchTop() {
    LeaderboardPlayerDataRecordList top;
    try {
        top = co_await _leaderboards->GetLeaderboardTop(LeaderboardId(), MaxRecords());
    } catch (const std::exception&) {
        throw Error("Failed to fetch top leaderboard");
    }
    // The old rows are cleared only after the answer has come, so a failed request leaves them in
    // place.
    _entries.clear();
    // A record without player data still gives a row, so that the rows behind it keep their
    // places.
    for (const LeaderboardPlayerDataRecord& record : top.Records)
        _entries.push_back(record.PlayerData.value_or(PlayerData()));
    _isFetched = true;
}

Task<std::vector<PlayerData>> LeaderboardFetcher::GetPlayerDataAsync() {
    // After a failure the flag stays as it was, so a first fetch that failed is tried again by the
    // next call.
    if (!_isFetched) co_await FetchTopAsync();
    co_return _entries;
}

Task<PlayerData> LeaderboardFetcher::GetLocalPlayerDataAsync() {
    if (!_localPlayerFetch || _localPlayerFetch->IsDone()) _localPlayerFetch = FetchLocalPlayer();
    return *_localPlayerFetch;
}

Task<PlayerData> LeaderboardFetcher::FetchLocalPlayer() {
    LeaderboardPlayerDataRecordList found;
    try {
        found = co_await _leaderboards->GetLeaderboardAroundUser(LeaderboardId(), 1);
    } catch (const std::exception&) {
        throw Error("Failed to fetch local player data");
    }
    // An empty list means that the player has no row, which is raised as an error instead of
    // returning empty data.
    if (found.Records.empty()) throw Error("No local player data found");
    co_return found.Records.front().PlayerData.value_or(PlayerData());
}

}  // namespace ombrik
