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

    // Of the current context's TimerManager. A new one doesn't replace an older one with its tag.
    static std::shared_ptr<Timer> New(TimeSpan duration, const std::string& tag = {});
    static std::shared_ptr<Timer> New(int seconds, const std::string& tag = {});
    static std::shared_ptr<Timer> TryGet(const std::string& tag);  // null when there is none

    Timer(int id, std::string tag, DateTime endTime, TimeSpan timeLeft, TimeSpan duration)
        : _id(id), _tag(std::move(tag)), _endTime(endTime), _timeLeft(timeLeft), _duration(duration) {}

    int Id() const { return _id; }                   // of this run of the program
    const std::string& Tag() const { return _tag; }  // empty for one that isn't saved
    DateTime EndTime() const { return _endTime; }
    TimeSpan TimeLeft() const { return _timeLeft; }  // changes once a second
    bool IsComplete() const { return _timeLeft <= TimeSpan(); }
    bool operator==(const Timer& other) const { return _id == other._id && _tag == other._tag; }

    Event<Timer&> OnUpdate;
    Event<Timer&> OnComplete;  // once; the timer is neither live nor saved any more

    void Complete();  // ends it at once
    void Update(DateTime now);
    // Never more than the whole duration is left, whatever the clock said when it began. True when that was mended.
    bool Shorten(DateTime now);

    // How its end is saved: the ticks, below a mark that says UTC.
    std::int64_t Serialize() const { return ToBinary(_endTime); }
    TimeSpan Duration() const { return _duration; }  // 0 when it isn't known
    static std::int64_t ToBinary(DateTime utc) { return utcMark | utc.Ticks(); }
    static DateTime FromBinary(std::int64_t binary) { return DateTime::FromTicks(binary & (utcMark - 1)); }

    void CheatMoveEndTime(TimeSpan span);  // for developers

private:
    static constexpr std::int64_t utcMark = std::int64_t{1} << 62;

    int _id;
    std::string _tag;
    DateTime _endTime;
    TimeSpan _timeLeft;
    TimeSpan _duration;
    bool _hasEnded = false;
};

}  // namespace ombrik
