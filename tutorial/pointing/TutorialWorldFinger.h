#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearPeg;

// The finger that points at the gear board: at a peg, or on its way from one place to another.
class TutorialWorldFinger : public Component {
    DESCRIBED_CLASS(TutorialWorldFinger, Component)

public:
    void ShowAt(const Ref<GearPeg>& cell);
    void ShowDrag(Vec3 worldStart, const Ref<GearPeg>& cell);
    void Sweep(Vec2 screenStart, Vec2 screenEnd);  // again and again
    void ShowTargetCue(const Ref<GearPeg>& cell);  // only the glow
    void ShowTargetGlow(Vec3 worldPosition);
    void Hide();
    void HideTargetGlow();
};

}  // namespace ombrik
