#pragma once

#include <functional>
#include <list>
#include <memory>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// What stands behind a Tween. All kinds share the time, its passes, the callbacks and the ways to end. The
// parts of a sequence are moved by it, all others by the frame loop.
class TweenState {
public:
    enum class Moment { Start, Update, Loop, Complete, Kill };
    struct Callback {
        TweenState::Moment Moment;
        std::function<void()> Function;
    };

    virtual ~TweenState() = default;

    // The values that each step reads come first, close together.
    double Duration = 0;  // of one pass
    double Delay = 0;
    double Time = 0;  // the delay included
    int Loops = 1;
    ombrik::LoopType LoopType = ombrik::LoopType::Restart;
    bool IsRealTime = false;
    bool IsPaused = false;
    bool IsPart = false;
    bool OnlyWaits = false;  // it changes nothing before its end, so it needn't be stepped
    bool HasBegun = false;
    bool IsAtEnd = false;
    bool HasEnded = false;
    Ref<Object> Moved;
    Ref<Object> Owner;
    std::list<Callback> Callbacks;  // a list, since a callback may add others while it runs
    Easing Ease;
    Ref<SceneObject> Placed;  // set if it moves an object from place to place
    TweenId Id;

    // Only tweens of a single value support these.
    virtual void SetStart(const TweenValue&) {}
    virtual void SetRelative(bool) {}
    virtual void SetSpeedBased(bool) {}

    virtual bool Has(const TweenId& id) const;
    // The object that it moves, or to which it is bound, has been destroyed.
    bool IsOrphan() const { return (Moved.TargetId() != 0 && !Moved) || (Owner.TargetId() != 0 && !Owner); }

    // Goes to a moment, counted from the start of the delay. Parts are also moved backwards.
    void GoTo(double time, bool isSilent);
    void Complete(bool isSilent);
    void Kill();
    Task<> Done();

    // For parts of a sequence: from now on the duration can't change.
    virtual void FixDuration() {}
    virtual void RaiseKilled();
    // Stops it for good. Whoever awaits it continues now or, if a call from outside has ended it, after that
    // call.
    virtual void End();
    void EndLater();
    // Callbacks hold whatever the game gave them, perhaps this tween itself.
    virtual void DropCallbacks() { Callbacks.clear(); }

    // In the order of their creation. What has ended stays until the end of the next frame's walk.
    static const std::vector<std::shared_ptr<TweenState>>& Running();
    static void Start(const std::shared_ptr<TweenState>& tween);
    static void StepAll();
    static void Reset();

protected:
    virtual void Begin() = 0;
    // `part` is the eased way within a pass.
    virtual void Apply(int pass, float part, bool isSilent) = 0;

private:
    void Step();
    void Raise(Moment moment);

    std::int64_t _firstFrame = Clock::FrameCount() + 1;
    int _finishedPasses = 0;
    bool _isKilled = false;
    std::shared_ptr<tasks::State<void>> _done;  // only when somebody waits
};

// Changes one value.
class ValueTweenState : public TweenState {
public:
    std::function<void(const TweenValue&)> Write;  // without one it only takes time
    std::function<TweenValue()> Read;
    TweenValue To;  // as it was given
    bool TurnsShortestWay = false;
    // Where the value is after a part of the way; a straight line without one.
    std::function<TweenValue(const TweenValue& from, const TweenValue& to, float part)> Way;

    void SetStart(const TweenValue& start) override;
    void SetRelative(bool on) override { _isRelative = on; }
    void SetSpeedBased(bool on) override { _isSpeedBased = on; }
    void FixDuration() override;

protected:
    void Begin() override;
    void Apply(int pass, float part, bool isSilent) override;

private:
    void FindEnds();

    TweenValue _from;
    TweenValue _to;
    bool _hasFrom = false;
    bool _isRelative = false;
    bool _isSpeedBased = false;
};

// Moves its parts through its own time.
class SequenceTweenState : public TweenState {
public:
    SequenceTweenState() { Ease = ombrik::Ease::Linear; }

    void Add(double start, const std::shared_ptr<TweenState>& tween);
    void Add(double start, std::function<void()> callback);
    void AddInterval(double seconds);
    double LastStart() const { return _lastStart; }

    bool Has(const TweenId& id) const override;
    void RaiseKilled() override;
    void End() override;
    void DropCallbacks() override;

protected:
    void Begin() override;
    void Apply(int pass, float part, bool isSilent) override;

private:
    struct Part {
        double Start;
        double End;
        std::shared_ptr<TweenState> Tween;  // this one or the next
        std::function<void()> Callback;
        bool IsDone = false;
    };

    void CheckThatItCanChange() const;
    void Add(Part part);
    void Run(double to, bool isSilent);
    void RunBack(double to, bool isSilent);
    void Rewind();

    std::vector<Part> _parts;
    double _lastStart = 0;
    double _position = 0;
    int _pass = 0;
};

// The arithmetic of up to four numbers.
TweenValue operator+(const TweenValue& a, const TweenValue& b);
TweenValue operator-(const TweenValue& a, const TweenValue& b);
TweenValue operator*(const TweenValue& a, float b);

}  // namespace ombrik
