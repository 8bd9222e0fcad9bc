#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"

namespace ombrik {

// For a button that appears where another one was just pressed: it ignores presses in its first moment,
// because they aren't meant for it.
//
//     "use": "ui/Button", "LatePress": {}
class LatePress : public Component {
    DESCRIBED_CLASS(LatePress, Component)

public:
    void OnCreated() override {
        _group = Owner()->GetComponent<CanvasGroup>();
        if (!_group) _group = Owner()->AddComponent<CanvasGroup>();
    }
    void OnEnabled() override {
        _group->SetInteractable(false);
        _waiting.Kill();
        _waiting = Tween::DelayedCall(_seconds, [this] { _group->SetInteractable(true); });
        _waiting.SetRealTime().BindTo(this);
    }

private:
    Ref<CanvasGroup> _group;
    float _seconds = 0.8f;
    Tween _waiting;
};
DESCRIBE(LatePress, _seconds)

}  // namespace ombrik
