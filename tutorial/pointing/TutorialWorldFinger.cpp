#include "tutorial/pointing/TutorialWorldFinger.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TutorialWorldFinger)

void TutorialWorldFinger::ShowAt(const Ref<GearPeg>& cell) {}
void TutorialWorldFinger::ShowDrag(Vec3 worldStart, const Ref<GearPeg>& cell) {}
void TutorialWorldFinger::Sweep(Vec2 screenStart, Vec2 screenEnd) {}
void TutorialWorldFinger::ShowTargetCue(const Ref<GearPeg>& cell) {}
void TutorialWorldFinger::ShowTargetGlow(Vec3 worldPosition) {}
void TutorialWorldFinger::Hide() {}
void TutorialWorldFinger::HideTargetGlow() {}

}  // namespace ombrik
