#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
enum class GameState;

// Divides the screen between the battlefield above and the board below, for any shape of screen. In the shop, that has its
// place below the board, or beside it on wide screens. In a fight the board moves down to that place, and the battlefield
// grows. In the lobby the battlefield fills the screen. The battle's camera moves together with the CameraManager2D.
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
    // `besidePart` says how far the shop has moved beside the board. Returns where on the screen the table ends, and the
    // battlefield begins.
    float FitTable(float besidePart);
    void Follow();

    Ref<Camera> _battleCamera;
    Ref<SceneObject> _counter;  // the shop and its tray
    Tween _change;
    float _tableBottom;  // the lowest visible part of the table
    float _seenX = 0;    // the middle of what the battle's camera sees, counted from the CameraManager2D
    float _aspect = 0;   // of the screen when the cameras were last fitted to it
};

}  // namespace ombrik
