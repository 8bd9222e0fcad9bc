#include "lobby/spare/MiniPopup.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(MiniPopup, (_tooltipButton, Optional), _tooltipRoot, _tooltipDuration, ShowTooltip)

void MiniPopup::OnEnabled() {
    if (_tooltipButton) _tooltipButton->Clicked.Add(this, &MiniPopup::ShowTooltip);
}
void MiniPopup::OnDisabled() {
    if (_tooltipButton) _tooltipButton->Clicked.Remove(this, &MiniPopup::ShowTooltip);
}

void MiniPopup::ShowTooltip() {
    _tooltipTween.Kill();
    _tooltipRoot->SetLocalScale({1, 1, 1});
    _tooltipRoot->SetActive(true);
    _tooltipTween = Tween::Scale(_tooltipRoot, 0, 0.25f)
                        .SetEase(Ease::OutSine)
                        .SetDelay(_tooltipDuration)
                        .SetRealTime()
                        .OnComplete([root = _tooltipRoot] { root->SetActive(false); });
}

}  // namespace ombrik
