/*
 * Animates the update popup and passes its button clicks on as events. It decides nothing itself:
 * whoever opened it listens to the events and calls Close.
 */
#include "start/update/AppUpdatePopup.h"

#include "platform/data/Describe.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(AppUpdatePopup, _okButton, _closeButton, _graphics, _canvasGroup, _storePage)

namespace {
constexpr float Duration = 0.25f;
}

void AppUpdatePopup::OnCreated() {
    _okButton->Clicked.Add(this, [this] { ButtonOkClicked.Raise(); });
    _closeButton->Clicked.Add(this, [this] { ButtonCancelClicked.Raise(); });
}

void AppUpdatePopup::Open(UpdateRequestType updateRequestType) {
    // Starts from nothing, so that the scale tween has a way to grow.
    _graphics->SetLocalScale({0, 0, 0});
    Tween::Fade(_canvasGroup, 1, Duration);
    Tween::Scale(_graphics, 1, Duration).SetEase(Ease::OutBounce);
    // Only a flexible update shows the close button.
    _closeButton->Owner()->SetActive(updateRequestType == UpdateRequestType::FLEXIBLE_UPDATE);
}

void AppUpdatePopup::Close(std::function<void()> onCompleted) {
    Tween::Scale(_graphics, 0, Duration).SetEase(Ease::InOutSine).OnComplete([this, onCompleted] {
        // The callback runs while the popup still exists; destruction comes after it.
        if (onCompleted) onCompleted();
        Destroy(Owner());
    });
}

}  // namespace ombrik
