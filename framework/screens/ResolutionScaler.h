#pragma once

#include <vector>

#include "platform/scene/Component.h"

namespace ombrik {

class CanvasScaler;

// Lets the UI fill any screen: on a phone everything keeps its part of the width, on a wider screen its part
// of the height.
class ResolutionScaler : public Component {
    DESCRIBED_CLASS(ResolutionScaler, Component)

public:
    static float GetResolution();  // the screen's height, divided by its width
    static bool IsPhone() { return GetResolution() >= 2; }

    // Fits the scalers of the UIManager and those of its own.
    void OnResolutionChanged(float newResolution);

    void OnFirstFrame() override { OnResolutionChanged(GetResolution()); }
    void Update() override;

private:
    std::vector<Ref<CanvasScaler>> _canvasScalers;
    float _prevResolution = 0;
};

}  // namespace ombrik
