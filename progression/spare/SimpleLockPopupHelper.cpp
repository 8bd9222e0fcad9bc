#include <limits>
#include <string>

#include "common/localization/Localization.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "progression/locks/InfoPopupController.h"

namespace ombrik {

// Shows such a hint when a locked button is clicked.
class SimpleLockPopupHelper : public Component {
    DESCRIBED_CLASS(SimpleLockPopupHelper, Component)

public:
    void OnClick() {
        if (Clock::UnscaledTime() - _lastClickTime < 0.5) return;  // caused by the same tap
        _lastClickTime = Clock::UnscaledTime();
        InfoPopupController::Say(Localization::GetTranslation(_localizationString),
                                 _transformUsed->Position());
    }

private:
    Ref<SceneObject> _transformUsed;  // the hint appears beside it
    std::string _localizationString;
    double _lastClickTime = -std::numeric_limits<double>::infinity();
};
DESCRIBE(SimpleLockPopupHelper, _transformUsed, _localizationString, OnClick)

}  // namespace ombrik
