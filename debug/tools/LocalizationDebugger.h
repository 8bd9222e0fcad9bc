#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// For developers with access: the key L shows all texts in the next language, O each in its longest one.
class LocalizationDebugger : public Component {
    DESCRIBED_CLASS(LocalizationDebugger, Component)

public:
    void OnCreated() override;
    void Update() override;
};

}  // namespace ombrik
