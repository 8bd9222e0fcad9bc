#pragma once

#include <functional>
#include <utility>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// The player's finger. It only touches the screen where things lie, at the pace of a hand: what a finger can't reach, it can't
// reach either.
class Hand {
public:
    static constexpr double Frame = 1.0 / 60;

    // Lets a frame pass.
    explicit Hand(std::function<void()> step) : _step(std::move(step)) {}

    void Wait(double seconds) const;
    // In the middle of a control.
    void Tap(const SceneObject& control) const;
    void TapAt(Vec2 screenPoint) const;
    // Over the screen, in pixels: moves lists, and holds them in the end.
    void Swipe(Vec2 from, Vec2 to) const;
    // Turns the wheel until a control of a list can be seen.
    void BringIntoView(const SceneObject& control) const;
    // From one place of the table to another. A gear hangs above the finger: it is the gear that arrives there.
    void Carry(Vec2 from, Vec2 to) const;

    int Touches() const { return _touches; }  // so far

private:
    void Finish() const;  // all that the finger has begun

    std::function<void()> _step;
    mutable int _touches = 0;
};

}  // namespace ombrik
