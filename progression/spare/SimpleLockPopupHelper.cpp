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
    InfoPopupController::Say(Localization::GetTranslation(_localizationString), _transformUsed->Position());
}

}  // namespace ombrik
