#pragma once

#include <string>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "server_client/messages/Leaderboards.h"

namespace ombrik {

class NakamaServer;

// Ranks players by their scores. A failure is logged, and is that of the task.
class LeaderboardManager : public Object {
    DESCRIBED_CLASS(LeaderboardManager, Object)

public:
    explicit LeaderboardManager(Ref<NakamaServer> server);

    Task<LeaderboardPlayerDataRecordList> GetLeaderboardTop(std::string leaderboardId, int count);
    // Around this player.
    Task<LeaderboardPlayerDataRecordList> GetLeaderboardAroundUser(std::string leaderboardId, int count);
    // At least 1.
    Task<LeaderboardRecord> SetPersonalLeaderboardRecord(int score, std::string leaderboardId);

private:
    const Ref<NakamaServer> _server;
};

}  // namespace ombrik
