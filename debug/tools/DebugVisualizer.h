#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// Shows developers the trusted time, which sessions and saves go by.
class DebugVisualizer : public Component {
    DESCRIBED_CLASS(DebugVisualizer, Component)

public:
    void Update() override;

private:
    Ref<Text> _timeDisplay;
};

}  // namespace ombrik
