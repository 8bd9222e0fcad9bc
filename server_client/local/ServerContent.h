#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"

namespace ombrik {

// A live feature that is repeated.
struct ServerFeature {
    DESCRIBED_RECORD(ServerFeature)
    std::string FeatureId;
    std::string Name;  // the first part of its instances' ids
    DateTime FirstStart;
    int PeriodDays = 28;  // from one start to the next
    int RunningDays = 28;
    int AnnouncedDays = 0;  // before each start
    Json Configuration;

    void OnRead();
    // Raises an error, which begins with the place, for a feature that the game couldn't read. The game sets it, since it
    // knows their configurations.
    static std::function<void(const ServerFeature&)>& Check();
};

// An invented player, so that leaderboards aren't empty.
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

// The authored data of the local server.
class ServerContent : public Asset {
    DESCRIBED_CLASS(ServerContent, Asset)
public:
    std::string ServerKey;  // every login has to send this
    int SessionHours = 24;
    std::vector<ServerFeature> Features;
    std::vector<OtherPlayer> OtherPlayers;

    void OnLoaded() override;
};

}  // namespace ombrik
