/*
 * Shows a hint at full size, lets it stand for a while and then shrinks it away; a further press
 * starts this over.
 */
#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

// A hint that a button shows for a moment.
class MiniPopup : public Component {
    DESCRIBED_CLASS(MiniPopup, Component)

public:
    void ShowTooltip() {
        // The old tween must go first, or it would keep shrinking the hint that is shown anew.
        _tooltipTween.Kill();
        // The last showing ended at scale 0, so the size has to be restored.
        _tooltipRoot->SetLocalScale({1, 1, 1});
        _tooltipRoot->SetActive(true);
        // With the default duration of 1, the hint stands for 1 second and shrinks for 0.25, so it
        // is gone after 1.25.
        _tooltipTween = Tween::Scale(_tooltipRoot, 0, 0.25f)
                            .SetEase(Ease::OutSine)
                            .SetDelay(_tooltipDuration)
                            .SetRealTime()
                            .OnComplete([root = _tooltipRoot] { root->SetActive(false); });
    }

    void OnEnabled() override {
        if (_tooltipButton) _tooltipButton->Clicked.Add(this, &MiniPopup::ShowTooltip);
    }

    void OnDisabled() override {
        if (_tooltipButton) _tooltipButton->Clicked.Remove(this, &MiniPopup::ShowTooltip);
    }

private:
    Ref<Button> _tooltipButton;  // may be null
    Ref<SceneObject> _tooltipRoot;
    float _tooltipDuration = 1;
    Tween _tooltipTween;
};
DESCRIBE(MiniPopup, (_tooltipButton, Optional), _tooltipRoot, _tooltipDuration, ShowTooltip)

}  // namespace ombrik
