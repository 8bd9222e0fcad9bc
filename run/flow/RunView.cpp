#include "run/flow/RunView.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(RunView, _battleCamera)

namespace {

// What has to be seen of the world: the board and the tray, with room above for the battle and below for the buttons.
constexpr float Width = 10.2f, Height = 17.4f, Bottom = -49, BoardTop = -36.45f;

}  // namespace

void RunView::Update() {
    if (Camera::Main()->Aspect() != _aspect) FitCameras();
}

void RunView::FitCameras() {
    const auto camera = Camera::Main();
    _aspect = camera->Aspect();
    const float size = std::max(Width / _aspect, Height) / 2;
    camera->SetOrthographicSize(size);
    camera->Owner()->SetPosition({0, Bottom + size, -10});
    // The battle has what is left above the board, as wide as its scenery allows.
    const float top = (BoardTop - Bottom) / (2 * size), height = 1 - top;
    const float width = std::min(1.0f, 3.2f * height / _aspect);
    _battleCamera->SetViewport({(1 - width) / 2, top, width, height});
}

}  // namespace ombrik
