#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"

namespace ombrik {

// A live feature that comes back again and again.
struct ServerFeature {
    DESCRIBED_RECORD(ServerFeature)
    std::string FeatureId;
    std::string Name;  // begins the ids of its instances
    DateTime FirstStart;
    int PeriodDays = 28;  // from one start to the next
    int RunningDays = 28;
    int AnnouncedDays = 0;  // before each start
    Json Configuration;

    void OnRead();
};

// Somebody made up, so that nobody is alone in a leaderboard.
struct OtherPlayer {
    DESCRIBED_RECORD(OtherPlayer)
    std::string Name;
    std::string Avatar;
    std::string Frame;
    std::string Country;
    int Chapter = 1;
    double DeckPower = 0;
    int Score = 0;  // in the leaderboard of killed bosses
};

// What is authored for the local server.
class ServerContent : public Asset {
    DESCRIBED_CLASS(ServerContent, Asset)
public:
    std::string ServerKey;  // that every login has to show
    int SessionHours = 24;
    std::vector<ServerFeature> Features;
    std::vector<OtherPlayer> OtherPlayers;
};

}  // namespace ombrik
