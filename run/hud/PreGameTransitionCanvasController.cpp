#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Covers the change from the lobby to the battle for a moment.
class PreGameTransitionCanvasController : public Component {
    DESCRIBED_CLASS(PreGameTransitionCanvasController, Component)

public:
    void OnAnimationCompleted() { Owner()->SetActive(false); }
};
DESCRIBE(PreGameTransitionCanvasController, OnAnimationCompleted)

}  // namespace ombrik
