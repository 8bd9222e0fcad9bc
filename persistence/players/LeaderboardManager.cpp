/*
 * Sends leaderboard requests for the current user and repeats one once if the server refuses it as
 * unauthenticated. Each public method packs its request into a function, and a shared coroutine
 * sends it, waits for a new session if needed, logs failures and passes them on.
 */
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

// A function and not a started task, because a second try needs a new request. It reads the user's
// id at each call, so the repeat uses that of the new session.
template <class T>
using Send = std::function<Task<std::optional<T>>()>;

// After a long sleep the session is over. There is a new one soon, and with that the server is asked again.
template <class T>
Task<T> Ask(Ref<NakamaServer> server, Send<T> send, std::string failure) {
    // The coroutine takes its parameters by value: the caller's `send` is gone as soon as its
    // method returns, while this may still be waiting.
    constexpr double longestLogin = 10;
    try {
        try {
            co_return (co_await send()).value_or(T());
        } catch (const ApiResponseException& refusal) {
            // Any other refusal goes straight to the outer handler and isn't repeated.
            if (refusal.GrpcStatusCode != GrpcStatusCode::UNAUTHENTICATED) throw;
        }
        // This stands behind the handler because C++ allows no co_await inside one. The wait ends
        // with a login or after 10 seconds, and in both cases the request is sent once more; if
        // that fails as well, the error leaves through the outer handler.
        const Task<> patience = tasks::DelayRealtime(longestLogin);
        co_await tasks::Until([=] { return server->IsUserAuthenticated() || patience.IsDone(); });
        co_return (co_await send()).value_or(T());
    } catch (const std::exception& error) {
        LogFailure(failure, error);
        throw;
    }
}

constexpr const char* ListFailure = "Failed to retrieve TOP leaderboard";

}  // namespace

LeaderboardManager::LeaderboardManager(Ref<NakamaServer> server) : _server(std::move(server)) {}

Task<LeaderboardPlayerDataRecordList> LeaderboardManager::GetLeaderboardTop(std::string leaderboardId,
                                                                            int count) {
    const Send<LeaderboardPlayerDataRecordList> send = [server = _server, leaderboardId, count] {
        return server->Client().ListLeaderboardPlayerDataRecordsAsync(
            ListLeaderboardRecordsRequest{{server->UserId()}, leaderboardId, "desc", count, 0});
    };
    return Ask(_server, send, ListFailure);
}

Task<LeaderboardPlayerDataRecordList> LeaderboardManager::GetLeaderboardAroundUser(std::string leaderboardId,
                                                                                   int count) {
    const Send<LeaderboardPlayerDataRecordList> send = [server = _server, leaderboardId, count] {
        return server->Client().ListLeaderboardPlayerDataRecordsAroundOwnerAsync(
            ListLeaderboardRecordsAroundOwnerRequest{leaderboardId, count, server->UserId()});
    };
    return Ask(_server, send, ListFailure);
}

Task<LeaderboardRecord> LeaderboardManager::SetPersonalLeaderboardRecord(int score,
                                                                         std::string leaderboardId) {
    // The raised score is also the one that the failure message names: 0 is sent and logged as 1.
    score = std::max(score, 1);
    const Send<LeaderboardRecord> send = [server = _server, leaderboardId, score] {
        return server->Client().WriteLeaderboardRecordAsync(
            WriteLeaderboardRecordRequest{leaderboardId, score});
    };
    return Ask(_server, send,
               Format("Failed to share score {0} to leaderboard {1}, error:", score, leaderboardId));
}

}  // namespace ombrik
