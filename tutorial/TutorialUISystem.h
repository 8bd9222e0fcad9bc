#pragma once

#include "common/utility/Singleton.h"

namespace ombrik {

// The tutorial's layer above the game's own UI.
class TutorialUISystem : public Singleton<TutorialUISystem> {
    DESCRIBED_CLASS(TutorialUISystem, Singleton<TutorialUISystem>)

public:
    // While it is on, nothing below can be touched.
    void ToggleInteractionBlocker(bool isOn) { _interactionBlockerOverlay->SetActive(isOn); }

private:
    Ref<SceneObject> _interactionBlockerOverlay;
};

}  // namespace ombrik
