#pragma once

#include <cstdint>
#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

// A clock of whole UNIX seconds for the save system and the game-server session, corrected every four hours
// by the publisher's time endpoint. It advances with real time, whatever the game's time scale.
class TrustedTime : public Component {
    DESCRIBED_CLASS(TrustedTime, Component)

public:
    static std::int64_t Timestamp();
    static std::int64_t TimestampFromNow(std::int64_t seconds) { return Timestamp() + seconds; }
    static bool IsExpired(std::int64_t unixTime) { return unixTime < Timestamp(); }
    // Whether a server has answered since the last reset.
    static bool IsTrusted();
    static void ResetTime();
    static void AddDebugTime(std::int64_t seconds);

    void OnCreated() override;
    void Update() override;

private:
    void Request() const;

    std::string _serverEndpoint;  // an empty one asks nobody
};

}  // namespace ombrik
