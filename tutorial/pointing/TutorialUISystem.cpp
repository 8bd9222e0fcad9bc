#include "tutorial/pointing/TutorialUISystem.h"

#include "framework/widgets/Dialog.h"
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Image.h"
#include "tutorial/pointing/TutorialInstructionText.h"
#include "tutorial/pointing/TutorialLetterboxView.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

DESCRIBE(TutorialUISystem, (_root, Optional), _interactionBlockerOverlay, (_overlay, Optional),
         (_clickFinger, Optional), (_showFinger, Optional), (_idleFinger, Optional), (_dialog, Optional),
         (_letterbox, Optional), (_worldFinger, Optional), (_instruction, Optional))

void TutorialUISystem::ShowFinger(const Finger& finger, const Ref<SceneObject>& target) {}
void TutorialUISystem::HideFinger() {}
Ref<SceneObject> TutorialUISystem::GetFinger(FingerType type) const { return nullptr; }
void TutorialUISystem::Highlight(const std::vector<Ref<SceneObject>>& elements, bool withBackground) {}
void TutorialUISystem::Highlight(const std::vector<Ref<SceneObject>>& elements, float backgroundAlpha) {}
void TutorialUISystem::HideHighlight(bool hideOverlay, bool resetElements) {}
void TutorialUISystem::ToggleInteractionBlocker(bool isOn) { _interactionBlockerOverlay->SetActive(isOn); }
Tween TutorialUISystem::FadeScreen(Color color, float seconds) { return Tween(); }
Tween TutorialUISystem::ClearScreenFade(float seconds) { return Tween(); }
void TutorialUISystem::Release() { ToggleInteractionBlocker(false); }

}  // namespace ombrik
