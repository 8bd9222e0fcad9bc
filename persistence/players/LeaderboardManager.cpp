#include "persistence/players/LeaderboardManager.h"

#include <algorithm>

#include "persistence/session/NakamaServer.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/system/Http.h"

namespace ombrik {

DESCRIBE(LeaderboardManager)

namespace {

Task<LeaderboardPlayerDataRecordList> ListOf(Task<std::optional<LeaderboardPlayerDataRecordList>> request) {
    try {
        co_return (co_await request).value_or(LeaderboardPlayerDataRecordList());
    } catch (const std::exception& error) {
        LogFailure("Failed to retrieve TOP leaderboard", error);
        throw;
    }
}

}  // namespace

LeaderboardManager::LeaderboardManager(Ref<NakamaServer> server) : _server(std::move(server)) {}

Task<LeaderboardPlayerDataRecordList> LeaderboardManager::GetLeaderboardTop(std::string leaderboardId,
                                                                            int count) {
    return ListOf(_server->Client().ListLeaderboardPlayerDataRecordsAsync(
        ListLeaderboardRecordsRequest{{_server->UserId()}, leaderboardId, "desc", count, 0}));
}

Task<LeaderboardPlayerDataRecordList> LeaderboardManager::GetLeaderboardAroundUser(std::string leaderboardId,
                                                                                   int count) {
    return ListOf(_server->Client().ListLeaderboardPlayerDataRecordsAroundOwnerAsync(
        ListLeaderboardRecordsAroundOwnerRequest{leaderboardId, count, _server->UserId()}));
}

Task<LeaderboardRecord> LeaderboardManager::SetPersonalLeaderboardRecord(int score,
                                                                         std::string leaderboardId) {
    score = std::max(score, 1);
    try {
        const auto record = co_await _server->Client().WriteLeaderboardRecordAsync(
            WriteLeaderboardRecordRequest{leaderboardId, score});
        co_return record.value_or(LeaderboardRecord());
    } catch (const std::exception& error) {
        LogFailure(Format("Failed to share score {0} to leaderboard {1}, error:", score, leaderboardId),
                   error);
        throw;
    }
}

}  // namespace ombrik
