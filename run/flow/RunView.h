#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
enum class GameState;

// Shares the screen between the battlefield above and the board below, whatever its shape. While the shop is open it has a
// place below the board; in a fight the board moves down there, and the battlefield grows. The battle's camera goes with the
// CameraManager2D.
class RunView : public Component {
    DESCRIBED_CLASS(RunView, Component)

public:
    void OnFirstFrame() override;
    void Update() override;

private:
    void StateChanged(GameState state);
    void ShowShop(float part);
    void FitCameras();

    Ref<Camera> _battleCamera;
    Tween _change;
    float _shopPart = 1;  // of the shop that is in view
    float _aspect = 0;    // of the screen, as the cameras were fitted to it
};

}  // namespace ombrik
