#include "progression/spare/SimpleLockPopupHelper.h"

#include "common/localization/Localization.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

DESCRIBE(SimpleLockPopupHelper, _transformUsed, _localizationString, OnClick)

void SimpleLockPopupHelper::OnClick() {
    if (Clock::UnscaledTime() - _lastClickTime < 0.5) return;  // caused by the same tap
    _lastClickTime = Clock::UnscaledTime();
    Popup::New<InfoPopupController>()
        .OnOpen([self = Ref(this)](InfoPopupController& popup) {
            if (self)
                popup.Activate(Localization::GetTranslation(self->_localizationString),
                               self->_transformUsed->Position());
        })
        .SetBackdrop(BackdropUsage::None);
}

}  // namespace ombrik
