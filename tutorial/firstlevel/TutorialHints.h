#pragma once

#include <functional>

#include "platform/core/Event.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Routine.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

class GearController;
class GearPeg;
class TutorialSystem;
class TutorialWorldFinger;

namespace FTUE {

// Lets a gear and its target peg glow, until this object is destroyed.
class TutorialGearCue : public Object {
    DESCRIBED_CLASS(TutorialGearCue, Object)

public:
    static constexpr float CUE_SECONDS = 0.45f;
    static constexpr float PULSE_SCALE = 1.15f;  // of the gear's size at rest
    static constexpr float PULSE_SETTLE_TOLERANCE = 0.02f;

    TutorialGearCue(Ref<TutorialWorldFinger> finger, Ref<GearController> grabbed, Ref<GearPeg> target);
    ~TutorialGearCue() override;

    void Update();  // call it in each frame

private:
    void DragStateChanged(GearController& gear, bool isDragged);
    void ShowTarget(bool isShown);

    Ref<TutorialWorldFinger> _finger;
    Ref<GearController> _grabbed;
    Ref<GearPeg> _target;
    Ref<SceneObject> _grabbedHighlight, _targetHighlight;
    Tween _pulse;
    bool _holding = false;
};

// A finger that shows again and again where to drag a gear.
struct TutorialDragHint {
    DESCRIBED_RECORD(TutorialDragHint)

    // Runs until `isDone` returns true. `gear` is called in each frame, since the gear may change.
    Routine Run(Ref<TutorialSystem> system, std::function<Ref<GearController>()> gear, Ref<GearPeg> target,
                std::function<bool()> isDone);

    bool _hideFinger = false;
    float _idleSeconds = 0;  // seconds without a touch before the finger appears; 0: always shown
    bool _highlight = false;
};

// A finger that points at an element of the screen.
struct TutorialFingerHint {
    DESCRIBED_RECORD(TutorialFingerHint)

    Finger Look() const { return {_fingerType, _offset, _rotation, _scale}; }
    void Show(TutorialSystem& system, const Ref<SceneObject>& target) const;

    FingerType _fingerType = FingerType::Click;
    Vec3 _offset{};    // in units of the canvas
    Vec3 _rotation{};  // in degrees
    Vec3 _scale{1, 1, 1};
};

}  // namespace FTUE

}  // namespace ombrik
