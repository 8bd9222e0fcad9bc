#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/core/Event.h"
#include "platform/data/DateTime.h"

namespace ombrik {

// A countdown of the game around the battles. It goes by the network's clock and runs on while the game is closed:
//
//     auto timer = Timer::TryGet("free_chest");
//     if (!timer) timer = Timer::New(TimeSpan::FromHours(4), "free_chest");
//     timer->OnComplete.Add(this, &FreeChest::Refill);
//
// One with a tag is saved under it and is there again after the next start, unless it has ended meanwhile: then nobody
// is told, and TryGet finds nothing.
class Timer : public std::enable_shared_from_this<Timer> {
public:
    enum class Display { Short, Long };  // the names of units; most languages have short ones for both

    // Uses the TimerManager of the current context. If there is an older timer with this tag, both exist.
    static std::shared_ptr<Timer> New(TimeSpan duration, const std::string& tag = {});
    static std::shared_ptr<Timer> New(int seconds, const std::string& tag = {});
    static std::shared_ptr<Timer> TryGet(const std::string& tag);  // null when there is none

    Timer(int id, std::string tag, DateTime endTime, TimeSpan timeLeft, TimeSpan duration)
        : _id(id), _tag(std::move(tag)), _endTime(endTime), _timeLeft(timeLeft), _duration(duration) {}

    int Id() const { return _id; }                   // only valid in this run of the program
    const std::string& Tag() const { return _tag; }  // empty for one that isn't saved
    DateTime EndTime() const { return _endTime; }
    TimeSpan TimeLeft() const { return _timeLeft; }  // changes once a second
    bool IsComplete() const { return _timeLeft <= TimeSpan(); }
    bool operator==(const Timer& other) const { return _id == other._id && _tag == other._tag; }

    Event<Timer&> OnUpdate;
    Event<Timer&> OnComplete;  // raised once; by then the timer is neither live nor saved

    void Complete();  // ends it at once
    void Update(DateTime now);
    // Cuts the remaining time to the whole duration, in case the clock was wrong at the start. True if it was.
    bool Shorten(DateTime now);

    // The form in which its end is saved: the ticks, below a mark for UTC.
    std::int64_t Serialize() const { return ToBinary(_endTime); }
    TimeSpan Duration() const { return _duration; }  // 0 if it isn't known
    static std::int64_t ToBinary(DateTime utc) { return UtcMark | utc.Ticks(); }
    static DateTime FromBinary(std::int64_t binary) { return DateTime::FromTicks(binary & (UtcMark - 1)); }

    void CheatMoveEndTime(TimeSpan span);  // for developers

private:
    static constexpr std::int64_t UtcMark = std::int64_t{1} << 62;

    int _id;
    std::string _tag;
    DateTime _endTime;
    TimeSpan _timeLeft;
    TimeSpan _duration;
    bool _hasEnded = false;
};

}  // namespace ombrik
