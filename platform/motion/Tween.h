#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"
#include "platform/motion/Animated.h"
#include "platform/motion/Ease.h"

namespace ombrik {

class SceneObject;
class SequenceTweenState;
class TweenState;

// What tweens are found by: a text, a number or an object.
class TweenId {
public:
    TweenId() = default;
    TweenId(int number) : _id(number) {}
    TweenId(std::string text) : _id(std::move(text)) {}
    TweenId(std::string_view text) : _id(std::string(text)) {}
    TweenId(const char* text) : _id(std::string(text)) {}
    TweenId(const Object* object) : _id(ObjectId{object->InstanceId()}) {}
    template <class T>
    TweenId(const Ref<T>& object) : _id(ObjectId{object.TargetId()}) {}

    bool operator==(const TweenId&) const = default;

private:
    struct ObjectId {
        int Id;
        bool operator==(const ObjectId&) const = default;
    };
    std::variant<std::monostate, int, std::string, ObjectId> _id;
};

enum class Axis { X, Y, Z };
enum class Turn { Shortest, AsGiven };  // from 350 to 10 degrees: 20 forwards, or 340 backwards
DESCRIBED_ENUM(LoopType, Restart, Yoyo, Incremental)

// A change that runs by itself over the next frames: of a place, a size, a colour, any number.
//
//     Tween::Scale(icon, 1.25f, 0.1f).SetEase(Ease::OutBack).OnComplete([=] { label->Refresh(); });
//     Tween::Move(coin, landing, 0.5f).AsJump(2);
//     Tween::Fade(group, 0, 0.3f).SetRealTime();
//     Tween::To(slider, &Slider::Value, &Slider::SetValue, 1, 0.5f);
//     co_await Tween::LocalMove(door, {0, 3, 0}, 1);
//
// It starts by itself, moves from the next frame on, and takes its start value when its delay is over. It
// ends silently, without any callback, when the object that it moves or is bound to has been destroyed.
// Callbacks may do whatever they like: end it, start others, destroy its object.
//
// A Tween stands for the running change and may be kept or dropped. What is asked of an empty or ended one
// does nothing. Settings count when made at once, callbacks may be added at any time.
class Tween {
public:
    Tween() = default;

    // Scene objects; Move and Rotate in the world. The forms with an axis leave the other two alone.
    static Tween Move(const Ref<SceneObject>& object, Vec3 to, float seconds);
    static Tween Move(const Ref<SceneObject>& object, Axis axis, float to, float seconds);
    static Tween LocalMove(const Ref<SceneObject>& object, Vec3 to, float seconds);
    static Tween LocalMove(const Ref<SceneObject>& object, Axis axis, float to, float seconds);
    static Tween Scale(const Ref<SceneObject>& object, Vec3 to, float seconds);
    static Tween Scale(const Ref<SceneObject>& object, float to, float seconds);  // all three axes
    static Tween Scale(const Ref<SceneObject>& object, Axis axis, float to, float seconds);
    static Tween Rotate(const Ref<SceneObject>& object, Vec3 toDegrees, float seconds,
                        Turn turn = Turn::Shortest);
    static Tween LocalRotate(const Ref<SceneObject>& object, Vec3 toDegrees, float seconds,
                             Turn turn = Turn::Shortest);

    // The anchored position of a RectTransform.
    template <class T>
    static Tween AnchoredMove(const Ref<T>& rectangle, Vec2 to, float seconds) {
        return To(rectangle, &T::AnchoredPosition, &T::SetAnchoredPosition, to, seconds);
    }
    template <class T>
    static Tween AnchoredMove(const Ref<T>& rectangle, Axis axis, float to, float seconds) {
        if (axis == Axis::X) return To(rectangle, &T::AnchoredX, &T::SetAnchoredX, to, seconds);
        return To(rectangle, &T::AnchoredY, &T::SetAnchoredY, to, seconds);
    }
    // The alpha of whatever has one: images, texts, canvas groups, sprites.
    template <class T>
    static Tween Fade(const Ref<T>& target, float to, float seconds) {
        return To(target, &T::Alpha, &T::SetAlpha, to, seconds);
    }

    // Any property of any object, by its getter and its setter: member functions, or functions that take the
    // object. Numbers, vectors and colours will do.
    template <class Target, class Get, class Set>
    static Tween To(const Target& target, Get get, Set set, TweenValue to, float seconds) {
        const Ref object(target);
        using Value = std::remove_cvref_t<std::invoke_result_t<Get, decltype(*object)>>;
        return Create(
            Ref<Object>(&*object), [object, get] { return TweenValue(std::invoke(get, *object)); },
            [object, set](const TweenValue& value) { std::invoke(set, *object, value.template As<Value>()); },
            to, seconds);
    }
    // Calls `set` with each value on the way: Tween::Value(0, 1, 0.5f, [=](float t) { ... }).
    template <class T, class Set>
    static Tween Value(T from, std::conditional_t<std::is_arithmetic_v<T>, float, T> to, float seconds,
                       Set set) {
        using Value = decltype(to);
        return Create(
            nullptr, [from] { return TweenValue(from); },
            [set](const TweenValue& value) { set(value.template As<Value>()); }, to, seconds);
    }
    // Calls a function once, later. Killed, it never does; completed, it does at once.
    static Tween DelayedCall(float seconds, std::function<void()> function);

    // Ways to the end.
    const Tween& SetEase(Easing easing) const;       // without: Ease::OutQuad
    const Tween& SetDelay(float seconds) const;      // once, before all loops
    const Tween& From(TweenValue start) const;       // taken at once, also while a delay runs
    const Tween& SetRelative(bool on = true) const;  // the end value is added to the start value
    const Tween& SetLoops(int count, LoopType type = LoopType::Restart) const;  // -1: endless
    const Tween& SetSpeedBased(bool on = true) const;  // the duration is a speed, in units a second
    const Tween& SetRealTime(bool on = true) const;    // the time scale does not touch it
    // In one or more arcs, each `height` high.
    const Tween& AsJump(float height, int jumps = 1) const;
    // Swings out by the end value and back, weaker each time, and ends where it began. `vibrato` is the
    // number of swings a second, `elasticity` how far it swings to the other side, 0 to 1.
    const Tween& AsPunch(int vibrato = 10, float elasticity = 1) const;
    // Trembles by up to the end value and ends where it began. With a `randomness` of 0 it goes to and fro on
    // one line, with 90 degrees it goes anywhere.
    const Tween& AsShake(int vibrato = 10, float randomness = 90, bool fadesOut = true) const;

    const Tween& SetId(TweenId id) const;
    const Tween& BindTo(const Ref<Object>& owner) const;  // ends silently with it

    // Each may have several, called in order.
    const Tween& OnStart(std::function<void()> callback) const;   // the delay is over
    const Tween& OnUpdate(std::function<void()> callback) const;  // after each step, the last one too
    const Tween& OnLoop(std::function<void()> callback) const;    // after each pass
    const Tween& OnComplete(std::function<void()> callback) const;
    const Tween& OnKill(std::function<void()> callback) const;  // ended before its time, by Kill

    // Three ways to end it now.
    void Kill() const;              // stays where it is; only the kill callbacks run
    void Complete() const;          // goes to its end, with all callbacks on the way
    void CompleteSilently() const;  // goes to its end without any callback
    void Pause() const;
    void Resume() const;

    bool operator==(const Tween&) const = default;  // the same change
    bool IsActive() const;                          // not ended yet, be it waiting, moving or paused
    bool IsPlaying() const;                         // active and not paused
    bool IsComplete() const;                        // has reached its end
    float Elapsed() const;                          // without the delay, over all loops
    float Duration() const;                         // of one pass
    // Done when it has ended, however that came about. `co_await tween` waits for this, in tasks and
    // routines.
    Task<> Done() const;
    auto operator co_await() const { return Done().operator co_await(); }

    // All that have this id, or that move this object, be it as a part of a sequence, which then ends whole.
    // An object also stands for its rectangle in the UI.
    static void KillAll(const TweenId& id);
    static void CompleteAll(const TweenId& id);
    static void CompleteAllSilently(const TweenId& id);
    static bool IsAnyActive(const TweenId& id);

protected:
    explicit Tween(std::shared_ptr<TweenState> state) : _state(std::move(state)) {}
    static Tween Create(Ref<Object> moved, std::function<TweenValue()> read,
                        std::function<void(const TweenValue&)> write, TweenValue to, float seconds);

    std::shared_ptr<TweenState> _state;

private:
    friend class TweenSequence;
};

// Tweens, pauses and calls in a row or side by side; itself a tween with all settings of one, and a possible
// part of another sequence. Its parts run on its clock: their own delays, loops and callbacks count, their
// being in real time does not. Parts are added before it starts, in the frame of its creation.
//
//     TweenSequence()
//         .Append(Tween::Scale(coin, 1.2f, 0.08f))
//         .Join(Tween::Move(coin, top, 0.08f))
//         .AppendInterval(0.5f)
//         .AppendCallback([=] { shadow->SetActive(true); })
//         .SetLoops(-1, LoopType::Yoyo);
//
class TweenSequence : public Tween {
public:
    TweenSequence();

    const TweenSequence& Append(const Tween& tween) const;  // after all that is there
    const TweenSequence& Join(const Tween& tween) const;    // together with the one added last
    const TweenSequence& Insert(float atSeconds, const Tween& tween) const;
    const TweenSequence& AppendInterval(float seconds) const;
    const TweenSequence& AppendCallback(std::function<void()> callback) const;
    const TweenSequence& InsertCallback(float atSeconds, std::function<void()> callback) const;

private:
    SequenceTweenState& Parts() const;
};

}  // namespace ombrik
