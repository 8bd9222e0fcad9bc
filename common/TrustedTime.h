#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/data/DateTime.h"
#include "platform/scene/Component.h"

namespace ombrik {

// A clock of whole UNIX seconds for the save system and the game-server session, corrected by the game server at
// each login, or every four hours by an endpoint of its own. It advances with real time, whatever the game's time scale.
class TrustedTime : public Component {
    DESCRIBED_CLASS(TrustedTime, Component)

public:
    static std::int64_t Timestamp();
    static std::int64_t TimestampFromNow(std::int64_t seconds) { return Timestamp() + seconds; }
    static std::int64_t TimestampFromNow(TimeSpan span);
    static bool IsExpired(std::int64_t unixTime) { return unixTime < Timestamp(); }
    // Whether a server has answered since the last reset.
    static bool Trusted();
    static void ResetTime();
    // `epochSeconds` is the answer of a server that was asked at `askedAt`, in real time since the start of the program.
    static void Synchronise(std::int64_t epochSeconds, double askedAt);

    // Formats are those of DateTime.
    static std::string ToText(std::int64_t unixTime, std::string_view format);
    // The time left until then, written as a time of day: right for less than a day, and 0 for the past.
    static std::string GetRemainingTimeFormatted(std::int64_t futureUnixTime, std::string_view format);

    // For developers. `DebugUsed` tells whether the clock was ever shifted or reset this way.
    static void DEBUG_addTime(TimeSpan span);
    static void DEBUG_resetTime();
    static bool DebugUsed();

    void OnCreated() override;
    void Update() override;

private:
    void Request() const;

    std::string _serverEndpoint;  // empty: only the game server tells the time
};

}  // namespace ombrik
