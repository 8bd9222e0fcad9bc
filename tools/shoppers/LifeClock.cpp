/*
 * Sets the program's UTC clock for as long as a LifeClock exists. The start is drawn from the
 * life's number alone, so a life can be repeated; it sums the gaps since the player's first life,
 * and from there unscaled game time is added.
 */
#include "tools/shoppers/LifeClock.h"

#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "trials/Lives.h"

namespace ombrik {

namespace {

TimeSpan Between(int life) {
    Random random(static_cast<std::uint64_t>(life));
    switch (random.Below(6)) {
        case 0:
            return {};
        case 1:
        case 2:
            return TimeSpan::FromMinutes(1 + random.Below(90));
        case 3:
        case 4:
            return TimeSpan::FromHours(1 + random.Below(30));
        default:
            return TimeSpan::FromDays(1 + random.Below(9));
    }
}

TimeSpan Error(int life) {
    Random random(static_cast<std::uint64_t>(life) + 1'000'000);
    const TimeSpan errors[] = {TimeSpan::FromDays(365), TimeSpan::FromDays(-365), TimeSpan::FromDays(1),
                               TimeSpan::FromHours(-1)};
    // Four of sixteen draws give an error, so about one life in four has a wrong clock.
    const auto kind = static_cast<std::size_t>(random.Below(16));
    return kind < std::size(errors) ? errors[kind] : TimeSpan();
}

}  // namespace

LifeClock::LifeClock(DateTime start) : _start(start) {
    Clock::ReplaceUtc([this] { return Now(); });
}

LifeClock::LifeClock(int life) : LifeClock(DateTime()) {
    const int player = life / LivesOfAPlayer;
    _start = DateTime(2027, 1, 4, 8, 0, 0) + TimeSpan::FromHours(player % 700);
    for (int past = player * LivesOfAPlayer; past <= life; ++past) _start += Between(past);
    const TimeSpan error = Error(life);
    _isRight = error == TimeSpan();
    // Added after the sum, so the error doesn't carry over: the next life draws its own.
    _start += error;
}

LifeClock::~LifeClock() { Clock::ReplaceUtc(nullptr); }

DateTime LifeClock::Now() const { return _start + TimeSpan::FromSeconds(Clock::UnscaledTime()); }

}  // namespace ombrik
