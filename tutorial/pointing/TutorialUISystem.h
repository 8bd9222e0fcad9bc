#pragma once

#include <optional>
#include <vector>

#include "common/utility/Singleton.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Dialog;
class Image;
class Tween;
class TutorialInstructionText;
class TutorialLetterboxView;
class TutorialWorldFinger;

DESCRIBED_ENUM(FingerType, Show, Click, Idle)

// Which finger points, and how it lies beside its target.
struct Finger {
    FingerType Type = FingerType::Show;
    Vec3 Position{};  // from the target, in units of the canvas
    Vec3 Rotation{};  // in degrees
    Vec3 Scale{1, 1, 1};
    bool IsAttached = false;  // turns with the target too
};

// The tutorial's layer above the game's own UI: fingers, highlighted elements before a dark screen, the blocker that keeps the
// player from touching anything, and what lessons say and show.
class TutorialUISystem : public Singleton<TutorialUISystem> {
    DESCRIBED_CLASS(TutorialUISystem, Singleton<TutorialUISystem>)

public:
    // Replaces the finger that is shown.
    void ShowFinger(const Finger& finger, const Ref<SceneObject>& target);
    void HideFinger();
    Ref<SceneObject> GetFinger(FingerType type) const;

    // The elements come before the dark screen, 0.1 seconds later, and those of the call before go back.
    void Highlight(const std::vector<Ref<SceneObject>>& elements, bool withBackground = true);
    void Highlight(const std::vector<Ref<SceneObject>>& elements, float backgroundAlpha);
    // Without `resetElements` they stay where they are.
    void HideHighlight(bool hideOverlay, bool resetElements);

    // While it is on, nothing below can be touched.
    void ToggleInteractionBlocker(bool isOn);
    // Colours the blocker, and shows it.
    Tween FadeScreen(Color color, float seconds);
    Tween ClearScreenFade(float seconds);

    // Takes away all that could keep the player from playing on, when a lesson is broken off.
    void Release();

    Ref<ombrik::Dialog> Dialog() const { return _dialog; }
    Ref<TutorialLetterboxView> Letterbox() const { return _letterbox; }
    Ref<TutorialWorldFinger> WorldFinger() const { return _worldFinger; }
    Ref<TutorialInstructionText> Instruction() const { return _instruction; }

private:
    Ref<SceneObject> _root;
    Ref<SceneObject> _interactionBlockerOverlay;
    Ref<Image> _overlay;
    Ref<SceneObject> _clickFinger, _showFinger, _idleFinger;
    Ref<ombrik::Dialog> _dialog;
    Ref<TutorialLetterboxView> _letterbox;
    Ref<TutorialWorldFinger> _worldFinger;
    Ref<TutorialInstructionText> _instruction;
};

}  // namespace ombrik
