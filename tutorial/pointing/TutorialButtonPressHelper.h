#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Selectable;

// While there is a single target, every other control that the finger meets is off until it is lifted.
class TutorialButtonPressHelper : public Component {
    DESCRIBED_CLASS(TutorialButtonPressHelper, Component)

public:
    static Ref<Selectable> SingleTarget;
    void SetSingleTarget(Ref<Selectable> control) { SingleTarget = control; }  // for content

    void Update() override;
    void LateUpdate() override;
    void OnDisabled() override { Restore(); }

private:
    void Press(Vec2 place);
    void Restore();

    bool didUpdateThisFrame = false;  // the finger was lifted
    std::vector<Ref<Selectable>> allDisableSelectables;
};

}  // namespace ombrik
