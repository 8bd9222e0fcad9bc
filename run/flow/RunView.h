#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Camera;

// Shares the screen between the battlefield above and the board with the shop below, whatever its shape.
class RunView : public Component {
    DESCRIBED_CLASS(RunView, Component)

public:
    void Update() override;

private:
    void FitCameras();

    Ref<Camera> _battleCamera;
    float _aspect = 0;  // of the screen, as the cameras were fitted to it
};

}  // namespace ombrik
