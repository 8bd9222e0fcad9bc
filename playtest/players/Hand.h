#pragma once

#include <functional>
#include <utility>

#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;

// Touches the screen as a player's finger would, and as fast. It can only reach what players can reach.
class Hand {
public:
    static constexpr double Frame = 1.0 / 60;

    // `step` simulates a frame.
    explicit Hand(std::function<void()> step) : _step(std::move(step)) {}

    void Wait(double seconds) const;
    // Raises an Error that names what lies over the middle of the control, if anything does.
    static void CheckReach(const SceneObject& control);
    // Taps the middle of the control.
    void Tap(const SceneObject& control) const;
    void TapAt(Vec2 screenPoint) const;
    // Drags from place to place, in pixels. It rests at the end, so that lists don't glide on.
    void Swipe(Vec2 from, Vec2 to) const;
    // Turns the mouse wheel until the control can be seen in its list.
    void BringIntoView(const SceneObject& control) const;
    // Drags a gear, both places in the world. A dragged gear hangs above the finger: the gear arrives at `to`, not the
    // finger.
    void Carry(Vec2 from, Vec2 to) const;

    int Touches() const { return _touches; }  // number of touches so far

private:
    void Finish() const;  // until all planned touches are over

    std::function<void()> _step;
    mutable int _touches = 0;
};

}  // namespace ombrik
