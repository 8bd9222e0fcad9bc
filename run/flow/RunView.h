#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
enum class GameState;

// Shares the screen between the battlefield above and the board below, whatever its shape. While the shop is open it has a
// place below the board, or beside it on wide screens; in a fight the board moves down there, and the battlefield grows. In the lobby it fills the
// screen. The battle's camera goes with the CameraManager2D.
class RunView : public Component {
    DESCRIBED_CLASS(RunView, Component)

public:
    RunView();
    void OnFirstFrame() override;
    void Update() override;

private:
    void StateChanged(GameState state);
    float LobbyPart() const;  // 1 in the lobby, 0 in a run
    void FitCameras();
    void Follow();

    Ref<Camera> _battleCamera;
    Ref<SceneObject> _counter;  // the shop and its tray
    Tween _change;
    float _tableBottom;  // the lowest part of the table that is in view
    Rect _field;         // seen from the CameraManager2D, like
    float _seenX = 0;    // the middle of what the battle's camera sees
    float _aspect = 0;   // of the screen, as the cameras were fitted to it
};

}  // namespace ombrik
