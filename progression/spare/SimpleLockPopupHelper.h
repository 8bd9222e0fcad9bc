#pragma once

#include <limits>
#include <string>

#include "platform/scene/Component.h"

namespace ombrik {

// Shows such a hint when a locked button is clicked.
class SimpleLockPopupHelper : public Component {
    DESCRIBED_CLASS(SimpleLockPopupHelper, Component)

public:
    void OnClick();

private:
    Ref<SceneObject> _transformUsed;  // the hint appears beside it
    std::string _localizationString;
    double _lastClickTime = -std::numeric_limits<double>::infinity();
};

}  // namespace ombrik
