#pragma once

#include <limits>

#include "framework/popups/Popup.h"

namespace ombrik {

class Animator;
class Text;

// A bubble with a hint near an element of the screen, for example when a locked feature will open.
class InfoPopupController : public Popup {
    DESCRIBED_CLASS(InfoPopupController, Popup)

public:
    // Positions are those of objects in a canvas. Only the height is used.
    static void Say(const std::string& text, Vec3 position);
    void Activate(const std::string& text, Vec3 position);
    void ActivateChapterUnlock(int level, Vec3 position) { Activate(ComputeLevelString(level), position); }
    Vec3 DefaultPosition() const;

    // "n levels left", or the chapter if the level is far away.
    static std::string ComputeLevelString(int level);

private:
    Ref<Text> _displayText;
    Ref<SceneObject> _rootRect;
    Ref<Animator> _anim;
    float _offsetValue = 150;
};

}  // namespace ombrik
