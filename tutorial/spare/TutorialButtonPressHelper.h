#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Selectable;

// While there is a single target, a press on any other control disables that control until the press ends.
class TutorialButtonPressHelper : public Component {
    DESCRIBED_CLASS(TutorialButtonPressHelper, Component)

public:
    static Ref<Selectable> SingleTarget;
    void SetSingleTarget(Ref<Selectable> control) { SingleTarget = control; }  // called by content

    void Update() override;
    void LateUpdate() override;
    void OnDisabled() override { Restore(); }

private:
    void Press(Vec2 place);
    void Restore();

    bool didUpdateThisFrame = false;  // the press has ended in this frame
    std::vector<Ref<Selectable>> allDisableSelectables;
};

}  // namespace ombrik
