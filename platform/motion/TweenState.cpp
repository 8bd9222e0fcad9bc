/*
 * Moves values over time, with delays, passes, easing and callbacks. Once per frame StepAll walks
 * the list of started tweens; a step adds the frame time and calls GoTo, which begins the tween
 * once, works out the pass and the eased part and hands both to Apply. A single value is then
 * written, while a sequence turns the part into its own time and calls GoTo on its parts.
 * Callbacks may end a tween in the middle of this, so HasEnded is looked at again after them.
 */
#include "platform/motion/TweenState.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

// Sums of frame times miss round numbers by a little, and a movement should not need a whole frame for that.
constexpr double Tolerance = 1e-5;

std::vector<std::shared_ptr<TweenState>> running;

float LengthOf(const TweenValue& a, int components) {
    const float squares[] = {a.X * a.X, a.Y * a.Y, a.Z * a.Z, a.W * a.W};
    return std::sqrt(std::accumulate(squares, squares + components, 0.0f));
}

}  // namespace

TweenValue operator+(const TweenValue& a, const TweenValue& b) {
    TweenValue sum = a;
    sum.X += b.X, sum.Y += b.Y, sum.Z += b.Z, sum.W += b.W;
    return sum;
}
TweenValue operator-(const TweenValue& a, const TweenValue& b) { return a + b * -1; }
TweenValue operator*(const TweenValue& a, float b) {
    TweenValue product = a;
    product.X *= b, product.Y *= b, product.Z *= b, product.W *= b;
    return product;
}

// The list.

const std::vector<std::shared_ptr<TweenState>>& TweenState::Running() { return running; }
void TweenState::Start(const std::shared_ptr<TweenState>& tween) { running.push_back(tween); }

void TweenState::StepAll() {
    // New ones join at the end. None goes during the walk, so their states stay in place.
    const std::size_t count = running.size();
    // A part leaves this list because its sequence moves it from now on. It keeps its callbacks;
    // below, only what has ended loses them.
    const auto isOver = [](const auto& tween) { return tween->HasEnded || tween->IsPart; };
    bool areSomeOver = false;
    for (std::size_t i = 0; i < count; ++i) {
        if (!isOver(running[i])) running[i]->Step();
        areSomeOver |= isOver(running[i]);
    }
    if (!areSomeOver) return;
    const auto firstOver = std::stable_partition(running.begin(), running.end(), std::not_fn(isOver));
    // Taken out of the list before callbacks are dropped, since destroying what a callback holds
    // may run code that starts tweens and so changes the list.
    const std::vector over(std::make_move_iterator(firstOver), std::make_move_iterator(running.end()));
    running.erase(firstOver, running.end());
    for (const auto& tween : over) {
        if (tween->HasEnded) tween->DropCallbacks();
    }
}

void TweenState::Reset() {
    for (const auto& tween : std::exchange(running, {})) tween->DropCallbacks();
}

static const FrameHook frame(FramePhase::Animation, 0, TweenState::StepAll);
static const ResetHook reset(TweenState::Reset);

// All kinds.

bool TweenState::Has(const TweenId& id) const {
    const auto is = [&](const auto& object) { return object.TargetId() != 0 && TweenId(object) == id; };
    return Id == id || is(Moved) || is(Placed);
}

void TweenState::Step() {
    if (IsPaused || Clock::FrameCount() < _firstFrame) return;
    const double time = Time + (IsRealTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
    // Before the end of the first pass, counting the time is enough: with a delay of 1 and a
    // duration of 2, full steps return at 3.
    if (OnlyWaits && HasBegun && time < Delay + Duration - Tolerance && !IsOrphan()) {
        Time = time;
        return;
    }
    GoTo(time, false);
    // GoTo leaves a tween at its end without ending it, because a sequence may still move a part
    // back from there.
    if (!HasEnded && (IsAtEnd || IsOrphan())) End();
}

void TweenState::GoTo(double time, bool isSilent) {
    if (HasEnded || IsOrphan()) return;
    Time = time;
    const double played = std::max(time - Delay, 0.0);
    if (!HasBegun) {
        if (time < Delay - Tolerance) return;
        HasBegun = true;
        if (!Guarded("a tween's start", [&] { Begin(); })) return End();
        if (!isSilent) Raise(Moment::Start);
        if (HasEnded || IsOrphan()) return;
    }

    // With a delay of 0.5, a duration of 2 and three loops, time 4.7 means 4.2 played: two
    // finished passes and a part of 0.1 in pass 2. At 4.5 two passes are finished as well, but the
    // value belongs to the end of pass 1, with a part of 1. Begin may change Duration, so it has
    // to come before this.
    int finished = 0;
    if (Duration > 0)
        finished = ToInt((played + Tolerance) / Duration);
    else if (time >= Delay - Tolerance)
        finished = std::max(Loops, 0);
    const bool wasAtEnd = std::exchange(IsAtEnd, Loops > 0 && finished >= Loops);
    if (IsAtEnd) {
        finished = Loops;
        Time = Delay + Duration * Loops;
    }
    // The end of a pass belongs to it, not to the next one.
    const bool isAtEndOfPass = finished > 0 && played - finished * Duration < Tolerance;
    const int pass = IsAtEnd || isAtEndOfPass ? finished - 1 : finished;
    float part = IsAtEnd || isAtEndOfPass ? 1
                 : Duration > 0           ? static_cast<float>(played / Duration - pass)
                                          : 0;
    // Mirrored before easing, so the way back retraces the way there: 0.25 of pass 1 becomes 0.75.
    if (LoopType == ombrik::LoopType::Yoyo && pass % 2 != 0) part = 1 - part;

    // What fails once would fail in every frame.
    if (!Guarded("a tween's step", [&] { Apply(pass, Ease.Evaluate(part), isSilent); })) return End();
    const int finishedBefore = std::exchange(_finishedPasses, finished);
    if (isSilent || HasEnded) return;
    Raise(Moment::Update);
    if (finished > finishedBefore && !HasEnded) Raise(Moment::Loop);
    if (IsAtEnd && !wasAtEnd && !HasEnded) {
        Raise(Moment::Complete);
        if (IsPart && _done) tasks::StateBase::Finish(_done);
    }
}

void TweenState::Complete(bool isSilent) {
    if (HasEnded || IsAtEnd) return;  // a callback of its last step may ask for it too
    if (!IsOrphan()) {
        if (!HasBegun) GoTo(Delay, isSilent);  // only then its duration is known
        // An endless one has no end: it takes the next one that a pass leads to, and after a back and forth
        // it rests where it began.
        if (Loops < 0) {
            // After two finished passes this gives 3, or 4 for a back and forth, whose last pass
            // has an odd index and is mirrored.
            Loops = _finishedPasses + 1;
            if (LoopType == ombrik::LoopType::Yoyo) Loops += Loops % 2;
        }
        if (!IsAtEnd) GoTo(Delay + Duration * Loops, isSilent);
    }
    EndLater();
}

void TweenState::Kill() {
    if (HasEnded) return;
    const bool isCutShort = !IsAtEnd && !IsOrphan();
    EndLater();
    if (isCutShort) RaiseKilled();
}

void TweenState::RaiseKilled() {
    if (!std::exchange(_isKilled, true)) Raise(Moment::Kill);
}

void TweenState::End() {
    HasEnded = true;
    if (_done) tasks::StateBase::Finish(std::exchange(_done, nullptr));
}

void TweenState::EndLater() {
    // With the waiting state taken away first, End can't continue it inside this call.
    const auto done = std::exchange(_done, nullptr);
    End();
    if (done) tasks::StateBase::FinishLater(done);
}

Task<> TweenState::Done() {
    if (HasEnded || (IsPart && IsAtEnd)) return Task<>::Completed();
    if (!_done) _done = std::make_shared<tasks::State<void>>();
    return Task<>(_done);
}

void TweenState::Raise(Moment moment) {
    // Ending a tween doesn't clear this list, so the walk survives a callback that kills its own
    // tween.
    for (const Callback& callback : Callbacks) {
        if (callback.Moment == moment) Guarded("a tween's callback", callback.Function);
    }
}

// Single values.

void ValueTweenState::SetStart(const TweenValue& start) {
    _from = start;
    _hasFrom = true;
    if (Write) Write(start);
}

void ValueTweenState::FixDuration() {
    // Until here Duration holds a speed: a distance of 10 at 5 per second becomes 2 seconds. The
    // flag is cleared at once, so Begin doesn't convert again what joining a sequence has fixed.
    if (!std::exchange(_isSpeedBased, false) || !Read) return;
    FindEnds();
    Duration = Duration > 0 ? LengthOf(_to - _from, Read().Components) / Duration : 0;
}

void ValueTweenState::Begin() {
    FixDuration();
    FindEnds();
}

void ValueTweenState::FindEnds() {
    if (!_hasFrom && Read) _from = Read();
    _to = _isRelative ? _from + To : To;
    if (TurnsShortestWay && !_isRelative) {
        // From 350 to 10, the difference of -340 becomes 20 and the end 370. Relative turns are
        // left out and may go round more than once.
        const auto shorten = [](float from, float& to) { to = from + std::remainder(to - from, 360.0f); };
        shorten(_from.X, _to.X), shorten(_from.Y, _to.Y), shorten(_from.Z, _to.Z);
    }
}

void ValueTweenState::Apply(int pass, float part, bool) {
    if (!Write) return;
    TweenValue value = _to;  // which is met exactly
    if (Way)
        value = Way(_from, _to, part);
    else if (part != 1)
        value = _from + (_to - _from) * part;
    // From 0 to 10, halfway through pass 2, this gives 5 + 20 = 25.
    if (LoopType == ombrik::LoopType::Incremental) value = value + (_to - _from) * static_cast<float>(pass);
    Write(value);
}

// Sequences.

void SequenceTweenState::CheckThatItCanChange() const {
    if (HasBegun) throw InvalidOperationError("The sequence has started and can take no more parts.");
}

void SequenceTweenState::Add(double start, const std::shared_ptr<TweenState>& tween) {
    CheckThatItCanChange();
    if (!tween || tween->HasEnded) return;
    if (tween->IsPart) throw InvalidOperationError("The tween is part of a sequence already.");
    if (tween->Loops < 0) throw InvalidArgumentError("An endless tween cannot be part of a sequence.");
    tween->IsPart = true;
    // The end needs the final duration: a start at 1, a delay of 0.5 and three passes of 2 seconds
    // end at 7.5.
    tween->FixDuration();
    Add({start, start + tween->Delay + tween->Duration * tween->Loops, tween, nullptr});
}

void SequenceTweenState::Add(double start, std::function<void()> callback) {
    CheckThatItCanChange();
    Add({start, start, nullptr, std::move(callback)});
}

void SequenceTweenState::Add(Part part) {
    _lastStart = part.Start;
    Duration = std::max(Duration, part.End);
    _parts.push_back(std::move(part));
}

void SequenceTweenState::AddInterval(double seconds) {
    CheckThatItCanChange();
    _lastStart = Duration;
    Duration += std::max(seconds, 0.0);
}

bool SequenceTweenState::Has(const TweenId& id) const {
    return TweenState::Has(id) ||
           std::ranges::any_of(_parts, [&](const Part& part) { return part.Tween && part.Tween->Has(id); });
}

void SequenceTweenState::RaiseKilled() {
    for (const Part& part : _parts) {
        if (part.Tween && !part.Tween->IsAtEnd && !part.Tween->IsOrphan()) part.Tween->RaiseKilled();
    }
    TweenState::RaiseKilled();
}

void SequenceTweenState::End() {
    TweenState::End();
    for (const Part& part : _parts) {
        if (part.Tween) part.Tween->EndLater();
    }
}

void SequenceTweenState::DropCallbacks() {
    TweenState::DropCallbacks();
    for (const Part& part : std::exchange(_parts, {})) {
        if (part.Tween) part.Tween->DropCallbacks();
    }
}

// Run stops at the first part that starts too late, so it relies on this order. Parts with equal
// starts stay as they were added.
void SequenceTweenState::Begin() { std::ranges::stable_sort(_parts, {}, &Part::Start); }

void SequenceTweenState::Apply(int pass, float part, bool isSilent) {
    if (pass < _pass) {
        Rewind();
        _pass = 0;
    }
    const bool isYoyo = LoopType == ombrik::LoopType::Yoyo;
    // Passes that a long step jumped over are played to their ends, so their parts and callbacks
    // aren't skipped. In a back and forth, pass 0 ends at Duration and pass 1 at 0, where the next
    // one goes on without a rewind.
    for (; _pass < pass && !HasEnded; ++_pass) {
        Run(isYoyo && _pass % 2 != 0 ? 0 : Duration, isSilent);
        if (!isYoyo) Rewind();
    }
    Run(part * Duration, isSilent);
}

void SequenceTweenState::Run(double to, bool isSilent) {
    const double from = std::exchange(_position, to);
    if (to < from) return RunBack(to, isSilent);
    for (Part& part : _parts) {
        if (HasEnded || part.Start > to + Tolerance) break;
        if (part.IsDone) continue;
        // Marked before it runs, so a callback that completes the sequence isn't called again by
        // the nested run. An overtaken part stops at its own end: from 1 to 3, with the sequence
        // at 5, it goes to 2.
        part.IsDone = part.End <= to + Tolerance;
        if (part.Tween) {
            part.Tween->GoTo((part.IsDone ? part.End : to) - part.Start, isSilent);
        } else if (!isSilent) {
            Guarded("a sequence's callback", part.Callback);
        }
    }
}

void SequenceTweenState::RunBack(double to, bool isSilent) {
    // In reverse, so that where two parts change the same value, the earlier one writes last and
    // its start remains.
    for (auto part = _parts.rbegin(); part != _parts.rend() && !HasEnded; ++part) {
        // Parts that ended by `to` stay finished, except at 0: a callback placed there must be
        // reset to run on the next way forward.
        if (to > 0 && part->End <= to) continue;
        part->IsDone = false;
        if (part->Tween && part->Tween->HasBegun) part->Tween->GoTo(to - part->Start, isSilent);
    }
}

void SequenceTweenState::Rewind() {
    // -1 lies before a part that starts at 0, so even one without a duration is no longer at its
    // end.
    RunBack(-1, true);
    _position = 0;
}

}  // namespace ombrik
