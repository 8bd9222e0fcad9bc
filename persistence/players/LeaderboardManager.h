#pragma once

#include <string>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "server_client/messages/Leaderboards.h"

namespace ombrik {

class NakamaServer;

// Reads and sets the scores of players. An error is logged, and then raised by the task.
class LeaderboardManager : public Object {
    DESCRIBED_CLASS(LeaderboardManager, Object)

public:
    explicit LeaderboardManager(Ref<NakamaServer> server);

    Task<LeaderboardPlayerDataRecordList> GetLeaderboardTop(std::string leaderboardId, int count);
    // The rows around this player.
    Task<LeaderboardPlayerDataRecordList> GetLeaderboardAroundUser(std::string leaderboardId, int count);
    // A score below 1 is sent as 1.
    Task<LeaderboardRecord> SetPersonalLeaderboardRecord(int score, std::string leaderboardId);

private:
    const Ref<NakamaServer> _server;
};

}  // namespace ombrik
