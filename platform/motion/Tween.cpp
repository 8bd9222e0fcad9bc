/*
 * Creates tweens, changes their settings and ends them, singly or by id. The factories for objects
 * go through To into Create, which fills a shared state with a reader, a writer and an end value
 * and hands it to TweenState::Start. A Tween is only a handle to that state, so its copies steer
 * the same change. Jump, punch and shake replace the function that leads from start to end, and a
 * sequence is a handle to a state that holds other states.
 */
#include "platform/motion/Tween.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/motion/TweenState.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Making.

Tween Tween::Create(Ref<Object> moved, std::function<TweenValue()> read,
                    std::function<void(const TweenValue&)> write, TweenValue to, float seconds) {
    const auto state = std::make_shared<ValueTweenState>();
    state->Moved = moved;
    // A component that places its object is also recorded under that object, so that the tween can
    // be found by either. Without a moved object the cast gives null and nothing is recorded.
    if (dynamic_cast<const IPlacement*>(moved.Get())) state->Placed = moved.As<Component>()->Owner();
    state->Read = std::move(read);
    state->Write = std::move(write);
    state->To = to;
    state->Duration = std::max(seconds, 0.0f);
    TweenState::Start(state);
    return Tween(state);
}

Tween Tween::DelayedCall(float seconds, std::function<void()> function) {
    // The waiting time is the duration, not a delay, so completing the tween early runs the
    // function through the usual complete callback. There is nothing to read or write.
    const Tween call = Create(nullptr, nullptr, nullptr, {}, seconds).OnComplete(std::move(function));
    call._state->OnlyWaits = true;
    return call;
}

namespace {

using Place = Vec3 (SceneObject::*)() const;
using SetPlace = void (SceneObject::*)(Vec3);

// Indexed by the value of Axis, so the order must stay that of the enumeration.
constexpr float Vec3::*Component[] = {&Vec3::X, &Vec3::Y, &Vec3::Z};

// One axis of a place or size.
auto Reader(Place get, Axis axis) {
    return [get, component = Component[static_cast<int>(axis)]](const SceneObject& object) {
        return (object.*get)().*component;
    };
}
auto Writer(Place get, SetPlace set, Axis axis) {
    return [get, set, component = Component[static_cast<int>(axis)]](SceneObject& object, float value) {
        // Reads the place anew at each write and changes one component. Thus a tween of X and one
        // of Y can run on the same object without undoing each other's steps.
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
    // Runs over Euler angles and not between two rotations, so with Turn::AsGiven a way from 0 to
    // 720 degrees makes two full turns.
    const Tween tween = To(
        object, [](const SceneObject& turned) { return turned.Rotation().ToEuler(); },
        [](SceneObject& turned, Vec3 degrees) { turned.SetRotation(Quaternion::FromEuler(degrees)); },
        toDegrees, seconds);
    // The cast holds because Create makes no other kind of state. The flag is in time, since the
    // start value is taken only later.
    static_cast<ValueTweenState&>(*tween._state).TurnsShortestWay = turn == Turn::Shortest;
    return tween;
}
Tween Tween::LocalRotate(const Ref<SceneObject>& object, Vec3 toDegrees, float seconds, Turn turn) {
    const Tween tween = To(
        object, [](const SceneObject& turned) { return turned.LocalRotation().ToEuler(); },
        [](SceneObject& turned, Vec3 degrees) { turned.SetLocalRotation(Quaternion::FromEuler(degrees)); },
        toDegrees, seconds);
    static_cast<ValueTweenState&>(*tween._state).TurnsShortestWay = turn == Turn::Shortest;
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
    // Any negative count becomes -1, the mark for endless, and 0 becomes 1: a tween runs at least
    // one pass.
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
    // The cast gives null for an empty handle and for a sequence, which has no single value to
    // lead; both are left as they are.
    if (auto* tween = dynamic_cast<ValueTweenState*>(_state.get())) {
        tween->Way = [height, jumps = std::max(jumps, 1)](const TweenValue& from, const TweenValue& to,
                                                          float part) {
            // Returns the end value itself, free of the rounding that the sum below could bring
            // in.
            if (part == 1) return to;
            const float flown = part * static_cast<float>(jumps);
            // The part of the current arc that is done. With 2 jumps, 0.75 of the way is 1.5 arcs,
            // so this is 0.5. The clamp matters for easings that leave the range from 0 to 1: at
            // 1.1 with one jump the arc goes on to 1.1 and dips below the line, where a new arc
            // would rise.
            const float arc = flown - std::clamp(std::floor(flown), 0.0f, static_cast<float>(jumps - 1));
            TweenValue value = from + (to - from) * part;
            // The parabola 4x(1 - x) is 0 at both ends and 1 in the middle, so `height` is the
            // peak above the straight line between start and end.
            value.Y += height * 4 * arc * (1 - arc);
            return value;
        };
    }
    return *this;
}

namespace {

constexpr float Pi = 3.14159265358979f;

// A number from -1 to 1 that depends on nothing but `seed`: trembling must not disturb the game's own draws.
float Noise(std::uint32_t seed) {
    seed = (seed ^ 61) ^ (seed >> 16);
    seed *= 9;
    seed = (seed ^ (seed >> 4)) * 0x27d4eb2d;
    // Dividing by 2 to the power of 31 brings the 32 bits to between 0 and 2, and the subtraction
    // centres them on 0. The mixing above relies on unsigned numbers wrapping around.
    return static_cast<float>(seed ^ (seed >> 15)) / 2147483648.0f - 1;
}

// Swings and trembling are made of half swings, at least one out and one back.
float HalfSwings(const ValueTweenState& tween, int vibrato) {
    // A vibrato of 10 over 0.5 seconds gives 5 half swings; over 0.1 seconds it would give 1,
    // which is raised to 2. The duration is read when the punch or shake is set up, so a later
    // change of it does not alter the number.
    return static_cast<float>(std::max(2, static_cast<int>(vibrato * tween.Duration)));
}

}  // namespace

const Tween& Tween::AsPunch(int vibrato, float elasticity) const {
    if (auto* tween = dynamic_cast<ValueTweenState*>(_state.get())) {
        // The swings are evenly spaced only if time passes evenly, so this replaces the default
        // easing. An easing set afterwards takes effect again.
        tween->Ease = Ease::Linear;
        // Makes the given end value a reach, counted from wherever the tween starts.
        tween->SetRelative(true);
        tween->Way = [elasticity, swings = HalfSwings(*tween, vibrato)](const TweenValue& from,
                                                                        const TweenValue& to, float part) {
            const float swing = std::floor(part * swings);
            // At the end the number of the swing equals their count; returning the start here
            // leaves no rounding error behind.
            if (swing >= swings) return from;
            // With 5 half swings the strengths are 1, 0.8, 0.6, 0.4 and 0.2. At 0.3 of the time,
            // 1.5 half swings are done: number 1 is at its peak and lies 0.8 times `elasticity` of
            // the reach on the other side. An elasticity of 0 makes it rest there instead.
            const float strength = 1 - swing / swings;
            const float side = static_cast<int>(swing) % 2 == 0 ? 1 : -elasticity;
            return from + (to - from) * (strength * side * std::sin((part * swings - swing) * Pi));
        };
    }
    return *this;
}

const Tween& Tween::AsShake(int vibrato, float randomness, bool fadesOut) const {
    if (auto* tween = dynamic_cast<ValueTweenState*>(_state.get())) {
        // Counts the shakes so that each gets its own 4096 seeds, and several at once don't
        // tremble alike.
        static std::uint32_t shakes = 0;
        tween->Ease = Ease::Linear;
        tween->SetRelative(true);
        tween->Way = [randomness = randomness * Pi / 180, fadesOut, seed = ++shakes * 4096,
                      swings = HalfSwings(*tween, vibrato)](const TweenValue& from, const TweenValue& to,
                                                            float part) {
            const TweenValue reach = to - from;
            // From one turning point to the next; it begins and ends at rest.
            const auto turningPoint = [&](float swing) {
                if (swing <= 0 || swing >= swings) return TweenValue(0);
                // The number depends on the swing alone, so every frame within a swing finds the
                // same turning points again.
                const auto number = seed + static_cast<std::uint32_t>(swing);
                // Each swing adds half a turn and so leads to the opposite side; `randomness`, by
                // now in radians, bends that direction. The quarter starts at 45 degrees, where X
                // and Y have an equal share.
                const float angle = Pi * (swing + 0.25f) + randomness * Noise(number);
                const float strength = fadesOut ? 1 - swing / swings : 1;
                // Z has no part in the angle. Its noise comes from the inverted number, so that it
                // doesn't simply repeat that of the angle.
                const Vec3 point{reach.X * std::cos(angle), reach.Y * std::sin(angle),
                                 reach.Z * Noise(~number)};
                return TweenValue(point * strength);
            };
            const float swing = std::floor(part * swings);
            const float done = part * swings - swing;
            // Eases between two turning points with a slope of 0 at both, so the movement has no
            // kink there: a quarter of the time gives about 0.16 of the way, half gives 0.5.
            const float smooth = done * done * (3 - 2 * done);
            return from + turningPoint(swing) * (1 - smooth) + turningPoint(swing + 1) * smooth;
        };
    }
    return *this;
}

namespace {

void AddCallback(const std::shared_ptr<TweenState>& tween, TweenState::Moment moment,
                 std::function<void()> callback) {
    // A tween that has ended drops the callback instead of running it late.
    if (tween && !tween->HasEnded) tween->Callbacks.push_back({moment, std::move(callback)});
}

}  // namespace

const Tween& Tween::OnStart(std::function<void()> callback) const {
    AddCallback(_state, TweenState::Moment::Start, std::move(callback));
    return *this;
}
const Tween& Tween::OnUpdate(std::function<void()> callback) const {
    // An update callback wants each step, so a delayed call that has one no longer counts as
    // merely waiting.
    if (_state) _state->OnlyWaits = false;
    AddCallback(_state, TweenState::Moment::Update, std::move(callback));
    return *this;
}
const Tween& Tween::OnLoop(std::function<void()> callback) const {
    AddCallback(_state, TweenState::Moment::Loop, std::move(callback));
    return *this;
}
const Tween& Tween::OnComplete(std::function<void()> callback) const {
    AddCallback(_state, TweenState::Moment::Complete, std::move(callback));
    return *this;
}
const Tween& Tween::OnKill(std::function<void()> callback) const {
    AddCallback(_state, TweenState::Moment::Kill, std::move(callback));
    return *this;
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
    // Being at the end is tested apart from having ended, so a tween that has arrived is no longer
    // active even if HasEnded is not set yet. IsComplete looks at the former alone, since a killed
    // tween has ended too.
    return _state && !_state->HasEnded && !_state->IsAtEnd && !_state->IsOrphan();
}
bool Tween::IsPlaying() const { return IsActive() && !_state->IsPaused; }
bool Tween::IsComplete() const { return _state && _state->IsAtEnd; }
float Tween::Elapsed() const {
    // Time includes the delay: with a delay of 0.5, a Time of 0.2 gives 0 and one of 0.8 gives
    // 0.3.
    return _state ? static_cast<float>(std::max(0.0, _state->Time - _state->Delay)) : 0;
}
float Tween::Duration() const { return _state ? static_cast<float>(_state->Duration) : 0; }
// An empty handle gives a finished task, so awaiting it goes straight on.
Task<> Tween::Done() const { return _state ? _state->Done() : Task<>::Completed(); }

namespace {

// Callbacks may end others of them and start new ones, which are left alone.
void ForAll(const TweenId& id, auto action) {
    const auto& running = TweenState::Running();
    // The count is taken beforehand, so tweens that callbacks add lie beyond it. Going by index
    // survives a growing list, where iterators might not; the list must not get shorter during the
    // loop.
    const std::size_t count = running.size();
    for (std::size_t i = 0; i < count; ++i) {
        TweenState& tween = *running[i];
        // Parts are passed over, as their sequence has to answer for them: ending one by itself
        // would leave the rest running.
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
    // A paused tween counts as active here, as it does in IsActive.
    ForAll(id, [&](const TweenState& tween) { isAny |= !tween.IsAtEnd && !tween.IsOrphan(); });
    return isAny;
}

// Sequences.

TweenSequence::TweenSequence() : Tween(std::make_shared<SequenceTweenState>()) { TweenState::Start(_state); }

const TweenSequence& TweenSequence::Append(const Tween& tween) const {
    // The present duration is the end of all that was added, so the first part starts at 0, and
    // one after a part of 0.08 and a pause of 0.5 seconds starts at 0.58.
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
    Parts().AddInterval(seconds);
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

// The cast holds because the constructor makes a state of this kind. Unlike the settings of Tween,
// the calls above don't test for an empty handle.
SequenceTweenState& TweenSequence::Parts() const { return static_cast<SequenceTweenState&>(*_state); }

}  // namespace ombrik
