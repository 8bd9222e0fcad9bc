#pragma once

#include <optional>

#include "platform/data/Geometry.h"
#include "tutorial/ATutorialStep.h"
#include "tutorial/pointing/TutorialUISystem.h"

namespace ombrik {

class Button;

// Base of steps that point at something. Its members say how.
class APointingStep : public ATutorialStep {
    DESCRIBED_CLASS(APointingStep, ATutorialStep)

public:
    ombrik::FingerType FingerType = FingerType::Show;
    Vec3 Position{};  // relative to the target, in units of the canvas
    Vec3 Rotation{};  // in degrees
    Vec3 Scale{1, 1, 1};
    bool AttachAsTargerChild = false;  // moves and turns with the target

    void CleanUp(TutorialSystem& system) override;  // removes the finger
    Finger Look() const { return Look(AttachAsTargerChild); }
    Finger Look(bool isAttached) const { return {FingerType, Position, Rotation, Scale, isAttached}; }
};

// How the wait for a press ended.
enum class Press {
    Done,
    Gone  // the button can't be pressed any more: it was destroyed, or hidden for a second
};

// All steps use this to wait until the player presses a button: it shows a finger, unless `finger` is empty,
// allows only this button, and undoes both. `result` has to live as long as the routine.
Routine PointAndWait(Ref<TutorialSystem> system, Ref<Button> button, std::optional<Finger> finger,
                     Press* result = nullptr);

}  // namespace ombrik
