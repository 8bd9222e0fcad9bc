#pragma once

#include <limits>

#include "framework/popups/Popup.h"

namespace ombrik {

class Animator;
class Text;

// A bubble with a hint near an element of the screen, such as when a locked feature opens.
class InfoPopupController : public Popup {
    DESCRIBED_CLASS(InfoPopupController, Popup)

public:
    // All positions are those of objects in a canvas; only the height counts.
    static void Say(const std::string& text, Vec3 position);
    void Activate(const std::string& text, Vec3 position);
    void ActivateChapterUnlock(int level, Vec3 position) { Activate(ComputeLevelString(level), position); }
    Vec3 DefaultPosition() const;

    // How many levels are left, or for one that is far away its chapter.
    static std::string ComputeLevelString(int level);

private:
    Ref<Text> _displayText;
    Ref<SceneObject> _rootRect;
    Ref<Animator> _anim;
    float _offsetValue = 150;
};

// Shows such a hint when the button of something locked is clicked.
class SimpleLockPopupHelper : public Component {
    DESCRIBED_CLASS(SimpleLockPopupHelper, Component)

public:
    void OnClick();

private:
    Ref<SceneObject> _transformUsed;  // beside which the hint appears
    std::string _localizationString;
    double _lastClickTime = -std::numeric_limits<double>::infinity();
};

}  // namespace ombrik
