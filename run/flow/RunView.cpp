#include "run/flow/RunView.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/CameraManager2D.h"
#include "run/flow/GameStateManager.h"

namespace ombrik {

DESCRIBE(RunView, _battleCamera)

namespace {

// Of the table: the board, and below it the shop with its buttons.
constexpr float Width = 10.2f, Height = 17.4f;
constexpr float BoardTop = -36.45f, BoardBottom = -43.55f, ShopBottom = -49;

// Of the battlefield: how wide it is at least, and the lower edge of where units walk.
constexpr float FieldWidth = 10, FieldHeight = 5.625f, FieldBottom = -1.95f;

constexpr float SlideSeconds = 0.45f;

}  // namespace

void RunView::OnFirstFrame() {
    const auto states = GameStateManager::Instance();
    states->OnStateChanged.Add(this, &RunView::StateChanged);
}

void RunView::Update() {
    if (Camera::Main()->Aspect() != _aspect) FitCameras();
    const auto battle = _battleCamera->Owner();
    const float x = CameraManager2D::Instance()->Owner()->Position().X;
    if (battle->Position().X != x) battle->SetPosition({x, battle->Position().Y, battle->Position().Z});
}

void RunView::StateChanged(GameState state) {
    if (state == GameState::Transition) return;
    _change.Kill();
    _change = Tween::Value(_shopPart, state == GameState::Store ? 1 : 0, SlideSeconds,
                           [this](float part) { ShowShop(part); });
    _change.SetEase(Ease::InOutQuad).BindTo(this);
}

void RunView::ShowShop(float part) {
    _shopPart = part;
    FitCameras();
}

void RunView::FitCameras() {
    const auto table = Camera::Main();
    _aspect = table->Aspect();
    const float size = std::max(Width / _aspect, Height) / 2;
    const float bottom = BoardBottom + _shopPart * (ShopBottom - BoardBottom);
    table->SetOrthographicSize(size);
    table->Owner()->SetPosition({0, bottom + size, -10});

    // The battle has what is left above the board, as wide as its scenery allows.
    const float top = (BoardTop - bottom) / (2 * size), height = 1 - top;
    const float width = std::min(1.0f, 3.2f * height / _aspect);
    _battleCamera->SetViewport({(1 - width) / 2, top, width, height});
    const float fieldSize = std::max(FieldWidth / _battleCamera->Aspect(), FieldHeight) / 2;
    const auto battle = _battleCamera->Owner();
    battle->SetPosition({battle->Position().X, FieldBottom + fieldSize, battle->Position().Z});
}

}  // namespace ombrik
