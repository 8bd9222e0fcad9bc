#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <list>
#include <numeric>
#include <utility>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Sums of frame times miss round numbers by a little, and a movement should not need a whole frame for that.
constexpr double Tolerance = 1e-5;
constexpr float Pi = 3.14159265358979f;

enum Moment { Start, Update, Loop, Completed, Killed };

struct Callback {
    int Moment;
    std::function<void()> Function;
};

TweenValue operator+(const TweenValue& a, const TweenValue& b) {
    TweenValue sum = a;
    sum.X = a.X + b.X, sum.Y = a.Y + b.Y, sum.Z = a.Z + b.Z, sum.W = a.W + b.W;
    return sum;
}

TweenValue operator*(const TweenValue& a, float b) {
    TweenValue product = a;
    product.X = a.X * b, product.Y = a.Y * b, product.Z = a.Z * b, product.W = a.W * b;
    return product;
}

float LengthOf(const TweenValue& a, int components) {
    const float squares[] = {a.X * a.X, a.Y * a.Y, a.Z * a.Z, a.W * a.W};
    return std::sqrt(std::accumulate(squares, squares + components, 0.0f));
}

}  // namespace

// What value tweens and sequences share: the time, its passes, the callbacks and the ways to end. A part of a
// sequence is moved by the sequence, all others by the frame loop.
class TweenState {
public:
    virtual ~TweenState() = default;

    // Settings.
    double Duration = 0;
    double Delay = 0;
    int Loops = 1;
    ombrik::LoopType LoopType = ombrik::LoopType::Restart;
    Easing Ease;
    bool IsRealTime = false;
    bool IsPaused = false;
    bool IsPart = false;
    TweenId Id;
    Ref<Object> Moved;
    Ref<Object> Owner;
    std::list<Callback> Callbacks;  // a list, since a callback may add others while it runs
    std::int64_t FirstFrame = Clock::FrameCount() + 1;

    double Time = 0;  // the delay included
    bool HasBegun = false;
    bool IsAtEnd = false;
    bool HasEnded = false;

    // Where the value of a new tween is wanted at once.
    virtual void SetStart(const TweenValue&) {}
    virtual void SetRelative(bool) {}
    virtual void SetSpeedBased(bool) {}
    // From now on the duration holds.
    virtual void FixDuration() {}
    virtual bool Has(const TweenId& id) const {
        return Id == id || (Moved.TargetId() != 0 && TweenId(Moved) == id);
    }

    void Step(double seconds) {
        if (IsPaused) return;
        GoTo(Time + seconds, false);
        if (!HasEnded && (IsAtEnd || IsOrphan())) End();
    }

    // Takes the place of a moment, counted from the start of the delay. Parts are also moved backwards.
    void GoTo(double time, bool isSilent) {
        if (HasEnded || IsOrphan()) return;
        Time = time;
        const double played = time - Delay;
        if (!HasBegun) {
            if (played < -Tolerance) return;
            HasBegun = true;
            if (!Guarded("a tween's start", [&] { Begin(); })) return End();
            if (!isSilent) Raise(Moment::Start);
            if (HasEnded || IsOrphan()) return;
        }

        // The end of a pass belongs to it, not to the next one.
        int finished = Duration > 0 ? static_cast<int>((std::max(played, 0.0) + Tolerance) / Duration)
                                    : (played >= -Tolerance ? Loops : 0);
        const bool isAtEnd = Loops > 0 && finished >= Loops;
        if (isAtEnd) finished = Loops;
        const bool isBetween = isAtEnd || (finished > 0 && played - finished * Duration < Tolerance);
        const int pass = isBetween ? finished - 1 : std::max(finished, 0);
        float part = isBetween      ? 1
                     : Duration > 0 ? static_cast<float>(std::max(played, 0.0) / Duration - pass)
                                    : 0;
        if (LoopType == ombrik::LoopType::Yoyo && pass % 2 != 0) part = 1 - part;

        const bool wasAtEnd = std::exchange(IsAtEnd, isAtEnd);
        if (isAtEnd) Time = Delay + Duration * Loops;
        // What fails once would fail in every frame.
        if (!Guarded("a tween's step", [&] { Apply(pass, Ease.Evaluate(part), isSilent); })) return End();
        const int finishedBefore = std::exchange(_finishedPasses, finished);
        if (isSilent || HasEnded) return;
        Raise(Moment::Update);
        if (finished > finishedBefore && !HasEnded) Raise(Moment::Loop);
        if (isAtEnd && !wasAtEnd && !HasEnded) {
            Raise(Moment::Completed);
            if (IsPart && _done) tasks::StateBase::Finish(_done);
        }
    }

    void Complete(bool isSilent) {
        if (HasEnded) return;
        if (!IsOrphan() && !IsAtEnd) {
            if (!HasBegun) GoTo(Delay, isSilent);  // only then its duration is known
            // An endless one has no end: it takes the next one that a pass leads to, and after a back and
            // forth it rests where it began.
            if (Loops < 0) {
                Loops = _finishedPasses + 1;
                if (LoopType == ombrik::LoopType::Yoyo) Loops += Loops % 2;
            }
            if (!IsAtEnd) GoTo(Delay + Duration * Loops, isSilent);
        }
        EndLater();
    }

    void Kill() {
        if (HasEnded) return;
        const bool isCutShort = !IsAtEnd && !IsOrphan();
        EndLater();
        if (isCutShort) RaiseKilled();
    }
    virtual void RaiseKilled() { Raise(Moment::Killed); }

    // Stops it for good. Those who wait for it go on now, or, when somebody's call ends it, not inside that
    // call.
    virtual void End() {
        HasEnded = true;
        if (_done) tasks::StateBase::Finish(std::exchange(_done, nullptr));
    }
    void EndLater() {
        const auto done = std::exchange(_done, nullptr);
        End();
        if (done) tasks::StateBase::FinishLater(done);
    }

    // Callbacks hold whatever the game gave them, perhaps this tween itself.
    virtual void DropCallbacks() { Callbacks.clear(); }

    Task<> Done() {
        if (HasEnded || (IsPart && IsAtEnd)) return Task<>::Completed();
        if (!_done) _done = std::make_shared<tasks::State<void>>();
        return Task<>(_done);
    }

    bool IsOrphan() const { return (Moved.TargetId() != 0 && !Moved) || (Owner.TargetId() != 0 && !Owner); }

protected:
    virtual void Begin() = 0;
    // `part` is the eased way within a pass.
    virtual void Apply(int pass, float part, bool isSilent) = 0;

    void Raise(int moment) {
        for (const Callback& callback : Callbacks) {
            if (callback.Moment == moment) Guarded("a tween's callback", callback.Function);
        }
    }

private:
    int _finishedPasses = 0;
    std::shared_ptr<tasks::State<void>> _done;  // only when somebody waits
};

namespace {

// In the order of their creation. What has ended stays until the next walk is over.
std::vector<std::shared_ptr<TweenState>> running;

void StepAll() {
    // New ones join at the end. No element goes during the walk, so their states stay in place.
    const std::size_t count = running.size();
    bool hasEnded = false;
    for (std::size_t i = 0; i < count; ++i) {
        TweenState& tween = *running[i];
        if (!tween.HasEnded && !tween.IsPart && tween.FirstFrame <= Clock::FrameCount()) {
            tween.Step(tween.IsRealTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
        }
        hasEnded |= tween.HasEnded || tween.IsPart;
    }
    if (!hasEnded) return;
    const auto isOver = [](const auto& tween) { return tween->HasEnded || tween->IsPart; };
    const auto firstOver = std::stable_partition(running.begin(), running.end(), std::not_fn(isOver));
    const std::vector over(std::make_move_iterator(firstOver), std::make_move_iterator(running.end()));
    running.erase(firstOver, running.end());
    for (const auto& tween : over) {
        if (tween->HasEnded) tween->DropCallbacks();
    }
}

const FrameHook frame(FramePhase::Animation, 0, StepAll);
const ResetHook reset([] {
    for (const auto& tween : std::exchange(running, {})) tween->DropCallbacks();
});

class ValueTween : public TweenState {
public:
    std::function<TweenValue()> Read;
    std::function<void(const TweenValue&)> Write;
    TweenValue To;  // as it was given
    // Where the value is after a part of the way; a straight line without one.
    std::function<TweenValue(const TweenValue& from, const TweenValue& to, float part)> Way;
    bool TurnsShortestWay = false;

    void SetStart(const TweenValue& start) override {
        _from = start;
        _hasFrom = true;
        if (Write) Write(start);
    }
    void SetRelative(bool on) override { _isRelative = on; }
    void SetSpeedBased(bool on) override { _isSpeedBased = on; }
    void FixDuration() override {
        if (!std::exchange(_isSpeedBased, false) || !Read) return;
        FindEnds();
        Duration = Duration > 0 ? LengthOf(_to + _from * -1, Read().Components) / Duration : 0;
    }

protected:
    void Begin() override {
        FixDuration();
        FindEnds();
    }

    void Apply(int pass, float part, bool) override {
        if (!Write) return;
        if (LoopType == ombrik::LoopType::Incremental) {
            const TweenValue shift = (_to + _from * -1) * static_cast<float>(pass);
            Write(At(part) + shift);
        } else {
            Write(At(part));
        }
    }

private:
    void FindEnds() {
        if (!_hasFrom && Read) _from = Read();
        _to = _isRelative ? _from + To : To;
        if (TurnsShortestWay && !_isRelative) {
            const auto shorten = [](float from, float& to) { to = from + std::remainder(to - from, 360.0f); };
            shorten(_from.X, _to.X), shorten(_from.Y, _to.Y), shorten(_from.Z, _to.Z);
        }
    }

    TweenValue At(float part) const {
        if (Way) return Way(_from, _to, part);
        return part == 1 ? _to : _from + (_to + _from * -1) * part;  // the end is met exactly
    }

    TweenValue _from;
    TweenValue _to;
    bool _hasFrom = false;
    bool _isRelative = false;
    bool _isSpeedBased = false;
};

// A number from -1 to 1 that depends on nothing but `seed`: trembling must not disturb the game's own draws.
float Noise(std::uint32_t seed) {
    seed = (seed ^ 61) ^ (seed >> 16);
    seed *= 9;
    seed = (seed ^ (seed >> 4)) * 0x27d4eb2d;
    return static_cast<float>(seed ^ (seed >> 15)) / 2147483648.0f - 1;
}

}  // namespace

class SequenceTween : public TweenState {
public:
    SequenceTween() { Ease = ombrik::Ease::Linear; }

    struct Part {
        double Start;
        double End;
        std::shared_ptr<TweenState> Tween;  // or
        std::function<void()> Callback;
        bool IsDone = false;
    };

    void Add(double start, const std::shared_ptr<TweenState>& tween) {
        CheckThatItCanChange();
        if (!tween || tween->HasEnded) return;
        if (tween->IsPart) throw InvalidOperationError("The tween is part of a sequence already.");
        if (tween->Loops < 0) throw InvalidArgumentError("An endless tween cannot be part of a sequence.");
        tween->IsPart = true;
        tween->FixDuration();
        Add({start, start + tween->Delay + tween->Duration * tween->Loops, tween, nullptr});
    }
    void Add(double start, std::function<void()> callback) {
        CheckThatItCanChange();
        Add({start, start, nullptr, std::move(callback)});
    }
    double LastStart() const { return _lastStart; }
    void Extend(double seconds) {
        CheckThatItCanChange();
        _lastStart = Duration;
        Duration += std::max(seconds, 0.0);
    }

    bool Has(const TweenId& id) const override {
        return TweenState::Has(id) || std::any_of(_parts.begin(), _parts.end(), [&](const Part& part) {
                   return part.Tween && part.Tween->Has(id);
               });
    }
    void DropCallbacks() override {
        TweenState::DropCallbacks();
        for (const Part& part : std::exchange(_parts, {})) {
            if (part.Tween) part.Tween->DropCallbacks();
        }
    }
    void RaiseKilled() override {
        for (const Part& part : _parts) {
            if (part.Tween && !part.Tween->IsAtEnd && !part.Tween->IsOrphan()) part.Tween->RaiseKilled();
        }
        TweenState::RaiseKilled();
    }
    void End() override {
        TweenState::End();
        for (const Part& part : _parts) {
            if (part.Tween) part.Tween->EndLater();
        }
    }

protected:
    void Begin() override {
        std::stable_sort(_parts.begin(), _parts.end(),
                         [](const Part& a, const Part& b) { return a.Start < b.Start; });
    }

    void Apply(int pass, float part, bool isSilent) override {
        if (pass < _pass) {
            Rewind();
            _pass = 0;
        }
        const bool isYoyo = LoopType == ombrik::LoopType::Yoyo;
        for (; _pass < pass && !HasEnded; ++_pass) {
            Run(isYoyo && _pass % 2 != 0 ? 0 : Duration, isSilent);
            if (!isYoyo) Rewind();
        }
        Run(part * Duration, isSilent);
    }

private:
    void CheckThatItCanChange() const {
        if (HasBegun) throw InvalidOperationError("The sequence has started and can take no more parts.");
    }
    void Add(Part part) {
        _lastStart = part.Start;
        Duration = std::max(Duration, part.End);
        _parts.push_back(std::move(part));
    }

    void Run(double to, bool isSilent) {
        const double from = std::exchange(_position, to);
        if (to < from) return RunBack(to, isSilent);
        for (Part& part : _parts) {
            if (HasEnded || part.Start > to + Tolerance) break;
            if (part.IsDone) continue;
            part.IsDone = part.End <= to + Tolerance;
            if (part.Tween) {
                part.Tween->GoTo((part.IsDone ? part.End : to) - part.Start, isSilent);
            } else if (!isSilent) {
                Guarded("a sequence's callback", part.Callback);
            }
        }
    }

    void RunBack(double to, bool isSilent) {
        for (auto part = _parts.rbegin(); part != _parts.rend() && !HasEnded; ++part) {
            if (to > 0 && part->End <= to) continue;
            part->IsDone = false;
            if (part->Tween && part->Tween->HasBegun) part->Tween->GoTo(to - part->Start, isSilent);
        }
    }

    void Rewind() {
        RunBack(-1, true);
        _position = 0;
    }

    std::vector<Part> _parts;
    double _lastStart = 0;
    double _position = 0;
    int _pass = 0;
};

// Making.

Tween Tween::Create(Ref<Object> moved, std::function<TweenValue()> read,
                    std::function<void(const TweenValue&)> write, TweenValue to, float seconds) {
    const auto state = std::make_shared<ValueTween>();
    state->Moved = moved;
    state->Read = std::move(read);
    state->Write = std::move(write);
    state->To = to;
    state->Duration = std::max(seconds, 0.0f);
    running.push_back(state);
    return Tween(state);
}

Tween Tween::DelayedCall(float seconds, std::function<void()> function) {
    return Create(nullptr, nullptr, nullptr, {}, seconds).OnComplete(std::move(function));
}

namespace {

using Place = Vec3 (SceneObject::*)() const;
using SetPlace = void (SceneObject::*)(Vec3);

constexpr float Vec3::* Component[] = {&Vec3::X, &Vec3::Y, &Vec3::Z};

// One axis of a place or size.
auto Reader(Place get, Axis axis) {
    return [get, component = Component[static_cast<int>(axis)]](const SceneObject& object) {
        return (object.*get)().*component;
    };
}
auto Writer(Place get, SetPlace set, Axis axis) {
    return [get, set, component = Component[static_cast<int>(axis)]](SceneObject& object, float value) {
        Vec3 place = (object.*get)();
        place.*component = value;
        (object.*set)(place);
    };
}

}  // namespace

Tween Tween::Move(const Ref<SceneObject>& object, Vec3 to, float seconds) {
    return To(object, &SceneObject::Position, &SceneObject::SetPosition, to, seconds);
}
Tween Tween::Move(const Ref<SceneObject>& object, Axis axis, float to, float seconds) {
    return To(object, Reader(&SceneObject::Position, axis),
              Writer(&SceneObject::Position, &SceneObject::SetPosition, axis), to, seconds);
}
Tween Tween::LocalMove(const Ref<SceneObject>& object, Vec3 to, float seconds) {
    return To(object, &SceneObject::LocalPosition, &SceneObject::SetLocalPosition, to, seconds);
}
Tween Tween::LocalMove(const Ref<SceneObject>& object, Axis axis, float to, float seconds) {
    return To(object, Reader(&SceneObject::LocalPosition, axis),
              Writer(&SceneObject::LocalPosition, &SceneObject::SetLocalPosition, axis), to, seconds);
}
Tween Tween::Scale(const Ref<SceneObject>& object, Vec3 to, float seconds) {
    return To(object, &SceneObject::LocalScale, &SceneObject::SetLocalScale, to, seconds);
}
Tween Tween::Scale(const Ref<SceneObject>& object, float to, float seconds) {
    return Scale(object, Vec3{to, to, to}, seconds);
}
Tween Tween::Scale(const Ref<SceneObject>& object, Axis axis, float to, float seconds) {
    return To(object, Reader(&SceneObject::LocalScale, axis),
              Writer(&SceneObject::LocalScale, &SceneObject::SetLocalScale, axis), to, seconds);
}

Tween Tween::Rotate(const Ref<SceneObject>& object, Vec3 toDegrees, float seconds, Turn turn) {
    const Tween tween = To(
        object, [](const SceneObject& turned) { return turned.Rotation().ToEuler(); },
        [](SceneObject& turned, Vec3 degrees) { turned.SetRotation(Quaternion::FromEuler(degrees)); },
        toDegrees, seconds);
    static_cast<ValueTween&>(*tween._state).TurnsShortestWay = turn == Turn::Shortest;
    return tween;
}
Tween Tween::LocalRotate(const Ref<SceneObject>& object, Vec3 toDegrees, float seconds, Turn turn) {
    const Tween tween = To(
        object, [](const SceneObject& turned) { return turned.LocalRotation().ToEuler(); },
        [](SceneObject& turned, Vec3 degrees) { turned.SetLocalRotation(Quaternion::FromEuler(degrees)); },
        toDegrees, seconds);
    static_cast<ValueTween&>(*tween._state).TurnsShortestWay = turn == Turn::Shortest;
    return tween;
}

// Settings.

const Tween& Tween::SetEase(Easing easing) const {
    if (_state) _state->Ease = std::move(easing);
    return *this;
}
const Tween& Tween::SetDelay(float seconds) const {
    if (_state) _state->Delay = std::max(seconds, 0.0f);
    return *this;
}
const Tween& Tween::From(TweenValue start) const {
    if (_state) _state->SetStart(start);
    return *this;
}
const Tween& Tween::SetRelative(bool on) const {
    if (_state) _state->SetRelative(on);
    return *this;
}
const Tween& Tween::SetLoops(int count, LoopType type) const {
    if (!_state) return *this;
    _state->Loops = count < 0 ? -1 : std::max(count, 1);
    _state->LoopType = type;
    return *this;
}
const Tween& Tween::SetSpeedBased(bool on) const {
    if (_state) _state->SetSpeedBased(on);
    return *this;
}
const Tween& Tween::SetRealTime(bool on) const {
    if (_state) _state->IsRealTime = on;
    return *this;
}
const Tween& Tween::SetId(TweenId id) const {
    if (_state) _state->Id = std::move(id);
    return *this;
}
const Tween& Tween::BindTo(const Ref<Object>& owner) const {
    if (_state) _state->Owner = owner;
    return *this;
}

const Tween& Tween::AsJump(float height, int jumps) const {
    if (auto* tween = dynamic_cast<ValueTween*>(_state.get())) {
        tween->Way = [height, jumps = std::max(jumps, 1)](const TweenValue& from, const TweenValue& to,
                                                          float part) {
            if (part == 1) return to;
            const float flown = part * static_cast<float>(jumps);
            const float arc = flown - std::clamp(std::floor(flown), 0.0f, static_cast<float>(jumps - 1));
            TweenValue value = from + (to + from * -1) * part;
            value.Y += height * 4 * arc * (1 - arc);
            return value;
        };
    }
    return *this;
}

namespace {

// Swings and trembling are made of half swings, at least one out and one back.
float HalfSwings(const ValueTween& tween, int vibrato) {
    return static_cast<float>(std::max(2, static_cast<int>(vibrato * tween.Duration)));
}

}  // namespace

const Tween& Tween::AsPunch(int vibrato, float elasticity) const {
    if (auto* tween = dynamic_cast<ValueTween*>(_state.get())) {
        tween->Ease = Ease::Linear;
        tween->SetRelative(true);
        tween->Way = [elasticity, swings = HalfSwings(*tween, vibrato)](const TweenValue& from,
                                                                        const TweenValue& to, float part) {
            const float swing = std::floor(part * swings);
            if (swing >= swings) return from;
            const float strength = 1 - swing / swings;
            const float side = static_cast<int>(swing) % 2 == 0 ? 1 : -elasticity;
            return from + (to + from * -1) * (strength * side * std::sin((part * swings - swing) * Pi));
        };
    }
    return *this;
}

const Tween& Tween::AsShake(int vibrato, float randomness, bool fadesOut) const {
    if (auto* tween = dynamic_cast<ValueTween*>(_state.get())) {
        static std::uint32_t shakes = 0;
        tween->Ease = Ease::Linear;
        tween->SetRelative(true);
        tween->Way = [randomness = randomness * Pi / 180, fadesOut, seed = ++shakes * 4096,
                      swings = HalfSwings(*tween, vibrato)](const TweenValue& from, const TweenValue& to,
                                                            float part) {
            const TweenValue reach = to + from * -1;
            // From one turning point to the next; it begins and ends at rest.
            const auto turningPoint = [&](float swing) {
                if (swing <= 0 || swing >= swings) return TweenValue(0);
                const auto number = seed + static_cast<std::uint32_t>(swing);
                const float angle = Pi * (swing + 0.25f) + randomness * Noise(number);
                const float strength = fadesOut ? 1 - swing / swings : 1;
                const Vec3 point{reach.X * std::cos(angle), reach.Y * std::sin(angle),
                                 reach.Z * Noise(~number)};
                return TweenValue(point * strength);
            };
            const float swing = std::floor(part * swings);
            const float done = part * swings - swing;
            const float smooth = done * done * (3 - 2 * done);
            return from + turningPoint(swing) * (1 - smooth) + turningPoint(swing + 1) * smooth;
        };
    }
    return *this;
}

const Tween& Tween::On(int moment, std::function<void()> callback) const {
    if (_state && !_state->HasEnded) _state->Callbacks.push_back({moment, std::move(callback)});
    return *this;
}
const Tween& Tween::OnStart(std::function<void()> callback) const {
    return On(Moment::Start, std::move(callback));
}
const Tween& Tween::OnUpdate(std::function<void()> callback) const {
    return On(Moment::Update, std::move(callback));
}
const Tween& Tween::OnLoop(std::function<void()> callback) const {
    return On(Moment::Loop, std::move(callback));
}
const Tween& Tween::OnComplete(std::function<void()> callback) const {
    return On(Moment::Completed, std::move(callback));
}
const Tween& Tween::OnKill(std::function<void()> callback) const {
    return On(Moment::Killed, std::move(callback));
}

// Control and questions.

void Tween::Kill() const {
    if (_state) _state->Kill();
}
void Tween::Complete() const {
    if (_state) _state->Complete(false);
}
void Tween::CompleteSilently() const {
    if (_state) _state->Complete(true);
}
void Tween::Pause() const {
    if (_state) _state->IsPaused = true;
}
void Tween::Resume() const {
    if (_state) _state->IsPaused = false;
}

bool Tween::IsActive() const {
    return _state && !_state->HasEnded && !_state->IsAtEnd && !_state->IsOrphan();
}
bool Tween::IsPlaying() const { return IsActive() && !_state->IsPaused; }
bool Tween::IsComplete() const { return _state && _state->IsAtEnd; }
float Tween::Elapsed() const {
    return _state ? static_cast<float>(std::max(0.0, _state->Time - _state->Delay)) : 0;
}
float Tween::Duration() const { return _state ? static_cast<float>(_state->Duration) : 0; }
Task<> Tween::Done() const { return _state ? _state->Done() : Task<>::Completed(); }

namespace {

// Callbacks may end others of them and start new ones, which are left alone.
template <class Action>
void ForAll(const TweenId& id, Action action) {
    const std::size_t count = running.size();
    for (std::size_t i = 0; i < count; ++i) {
        TweenState& tween = *running[i];
        if (!tween.HasEnded && !tween.IsPart && tween.Has(id)) action(tween);
    }
}

}  // namespace

void Tween::KillAll(const TweenId& id) {
    ForAll(id, [](TweenState& tween) { tween.Kill(); });
}
void Tween::CompleteAll(const TweenId& id) {
    ForAll(id, [](TweenState& tween) { tween.Complete(false); });
}
void Tween::CompleteAllSilently(const TweenId& id) {
    ForAll(id, [](TweenState& tween) { tween.Complete(true); });
}
bool Tween::IsAnyActive(const TweenId& id) {
    bool isAny = false;
    ForAll(id, [&](const TweenState& tween) { isAny |= !tween.IsAtEnd && !tween.IsOrphan(); });
    return isAny;
}

// Sequences.

TweenSequence::TweenSequence() : Tween(std::make_shared<SequenceTween>()) { running.push_back(_state); }

const TweenSequence& TweenSequence::Append(const Tween& tween) const {
    Parts().Add(Parts().Duration, tween._state);
    return *this;
}
const TweenSequence& TweenSequence::Join(const Tween& tween) const {
    Parts().Add(Parts().LastStart(), tween._state);
    return *this;
}
const TweenSequence& TweenSequence::Insert(float atSeconds, const Tween& tween) const {
    Parts().Add(atSeconds, tween._state);
    return *this;
}
const TweenSequence& TweenSequence::AppendInterval(float seconds) const {
    Parts().Extend(seconds);
    return *this;
}
const TweenSequence& TweenSequence::AppendCallback(std::function<void()> callback) const {
    Parts().Add(Parts().Duration, std::move(callback));
    return *this;
}
const TweenSequence& TweenSequence::InsertCallback(float atSeconds, std::function<void()> callback) const {
    Parts().Add(atSeconds, std::move(callback));
    return *this;
}

SequenceTween& TweenSequence::Parts() const { return static_cast<SequenceTween&>(*_state); }

}  // namespace ombrik
