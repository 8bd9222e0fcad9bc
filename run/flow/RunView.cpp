#include "run/flow/RunView.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(RunView, _battleCamera, (_counter, Optional))

namespace {

// The part of the world that the camera of the table shows: the board, and below it the shop with its buttons.
constexpr float Width = 10.2f, Height = 18.1f;
constexpr float BoardTop = -36.45f, BoardBottom = -43.55f, ShopBottom = -49;

// On wide screens the shop stands beside the board, so that both are as large as the height allows.
constexpr float WideAspect = 1.1f, WideHeight = 12.2f;
constexpr Vec3 BesideBoard{Width, 6.7f, 0};

// The visible part of the battlefield: its width, its least height (more above the shop, so that the castle can
// stand below the counters), the lower edge of the ground on which units walk, and the end of the scenery.
constexpr float FieldWidth = 10, FieldHeight = 6.2f, ShopFieldHeight = 7.4f, FieldBottom = -1.95f,
                SkyTop = 12.3f, GroundBottom = -8.3f;
constexpr float CastleTop = 4.6f, KeepTop = 5.2f, NextCastle = 9.3f, WidestField = 2 * NextCastle;

// Castle and keep stand below the counters, which cover this part of the screen. So low pictures show more than the field:
// to the left of it, since the next castle stands to the right.
constexpr float CountersPart = 0.07f, LeastFight = 7.2f, LeastShop = 9.6f, LeastWideShop = 5.4f,
                WideShopWidth = 22.5f, WidestPicture = 25.9f;  // then the castle before comes into it

// In the shop the castle stands a little aside, so that lessons speak beside it, unless the picture ends there.
constexpr float CastleAside = 0.5f, CastleAlone = 6.5f;

// On high screens the battlefield reaches further down, where the units come up from the board.
constexpr float UsualHeight = 11, EarthPart = 0.4f, MostEarth = 1.3f;

// In the lobby the camera is nearer, with the castle and the player's deck in the middle. On wide screens the next
// level stands to the right of them, and they fill the rest. Square screens have room for both below each other.
constexpr float LobbyHeight = 11.1f, LobbyWidth = 5.4f, LobbyX = -3.9f, LobbyBottom = -5.2f;
constexpr float WideLobbyHeight = 7, WideLobbyWidth = 12.4f, WideLobbyX = -2.95f, WideLobbyBottom = -1.4f,
                LowerWithHeight = 0.8f;  // above the buttons at the side

Rect LobbyPicture(float aspect) {
    const bool isWide = aspect >= 1.1f;
    const float height = isWide ? std::max(WideLobbyHeight, WideLobbyWidth / aspect)
                                : std::max(LobbyHeight, LobbyWidth / aspect);
    const float bottom =
        isWide ? WideLobbyBottom - (height - WideLobbyHeight) * LowerWithHeight : LobbyBottom;
    const float width = height * aspect;
    return {(isWide ? WideLobbyX : LobbyX) - width / 2, bottom, width, height};
}

// The right edge of the picture lies beyond the place where the enemies come in, since troops fight there too.
constexpr float BeyondField = 1.5f;
// The left edge goes through the castle.
constexpr float BeforeField = 0.45f;

// The fight stands a little below the middle of the picture, for the counters cover its top.
constexpr float FightY = 0.9f, FightPart = 0.43f;
// High pictures show more ground, so that the horizon is no lower than on others, and the troops use it.
constexpr float HighPicture = 13, GroundForHeight = 0.27f;

constexpr float SlideSeconds = 0.45f;

float TableBottom(GameState state) {
    if (state == GameState::Pregame || state == GameState::PregameLoading) return BoardTop;
    return state == GameState::Store ? ShopBottom : BoardBottom;
}

}  // namespace

RunView::RunView() : _tableBottom(BoardTop) {}

void RunView::OnFirstFrame() {
    const auto states = GameStateManager::Instance();
    states->OnStateChanged.Add(this, &RunView::StateChanged);
    StateChanged(states->CurrentGameState());
}

void RunView::Update() {
    if (Camera::Main()->Aspect() != _aspect) FitCameras();
    Follow();
}

void RunView::Follow() {
    const auto field = CameraManager2D::Instance();
    const float middle = field->Owner()->Position().X, x = middle + _seenX;
    field->SetField({middle + _field.X, _field.Y, _field.Width, _field.Height});
    const auto battle = _battleCamera->Owner();
    if (battle->Position().X != x) battle->SetPosition({x, battle->Position().Y, battle->Position().Z});
}

void RunView::StateChanged(GameState state) {
    if (state == GameState::Transition) return;
    _change.Kill();
    if (_aspect == 0) {  // before the first frame
        _tableBottom = TableBottom(state);
        return;
    }
    _change = Tween::Value(_tableBottom, TableBottom(state), SlideSeconds, [this](float bottom) {
        _tableBottom = bottom;
        FitCameras();
    });
    _change.SetEase(Ease::InOutQuad).BindTo(this);
}

float RunView::LobbyPart() const {
    return std::clamp((_tableBottom - BoardBottom) / (BoardTop - BoardBottom), 0.0f, 1.0f);
}

float RunView::FitTable(float besidePart) {
    const auto table = Camera::Main();
    const float height =
        std::lerp(std::max(Width / _aspect, Height), std::max(2 * Width / _aspect, WideHeight), besidePart);
    const float bottom = std::lerp(_tableBottom, BoardBottom, besidePart);
    table->SetOrthographicSize(height / 2);
    table->Owner()->SetLocalPosition({BesideBoard.X / 2 * besidePart, bottom + height / 2, -10});
    if (_counter) _counter->SetLocalPosition(BesideBoard * besidePart);
    return (BoardTop - bottom) / height;
}

void RunView::FitCameras() {
    _aspect = Camera::Main()->Aspect();
    const float shopPart = std::clamp((BoardBottom - _tableBottom) / (BoardBottom - ShopBottom), 0.0f, 1.0f);
    const float besidePart = _counter && _aspect >= WideAspect ? shopPart : 0;
    const float top = FitTable(besidePart);
    _battleCamera->SetViewport({0, top, 1, 1 - top});
    const float aspect = _battleCamera->Aspect();
    const float least = std::lerp(FieldHeight, ShopFieldHeight, shopPart);
    const float fieldHeight =
        std::min(std::clamp(FieldWidth / aspect, least, SkyTop - FieldBottom), WidestField / aspect);
    // If the part above the shop is too low for the whole field, it shows the castle: nobody fights now.
    const float fightBottom =
        FieldBottom - std::clamp((fieldHeight - UsualHeight) * EarthPart, 0.0f, MostEarth);
    const float runBottom = std::lerp(fightBottom, std::max(FieldBottom, CastleTop - fieldHeight), shopPart);
    const Rect lobby = LobbyPicture(_aspect);
    const float seen = std::lerp(fieldHeight, lobby.Height, LobbyPart());
    const float fieldBottom = std::lerp(runBottom, lobby.Y, LobbyPart());
    // If the screen is too narrow for the whole field, the castle stays visible.
    const float tooNarrow = std::max(0.0f, FieldWidth - fieldHeight * aspect);
    const float offset = std::lerp(-tooNarrow / 2, lobby.Center().X, LobbyPart());
    const float left = offset - seen / 2 * aspect, right = offset + seen / 2 * aspect;
    _field =
        Rect::Between({left, fieldBottom}, {std::min(right, NextCastle - BeyondField), fieldBottom + seen});

    const float fightPart = (1 - shopPart) * (1 - LobbyPart());
    const float begin = left - BeforeField * (1 - LobbyPart());
    const float end = std::lerp(right, _field.X + _field.Width + BeyondField + tooNarrow, fightPart);
    const float leastWideShop = std::max(LeastWideShop, WideShopWidth / aspect);
    const float leastSeen =
        std::min(std::lerp(LeastFight, std::lerp(LeastShop, leastWideShop, besidePart), shopPart),
                 WidestPicture / aspect);
    const float seenHeight =
        std::clamp((end - begin) / aspect, leastSeen * (1 - LobbyPart()), SkyTop - GroundBottom);
    const float belowCounters = KeepTop - (1 - CountersPart / (1 - top)) * seenHeight;
    const float seenBottom = std::max(std::max(FightY - FightPart * seenHeight, belowCounters) -
                                          GroundForHeight * std::max(seenHeight - HighPicture, 0.0f),
                                      GroundBottom);
    const float shopBottom = std::lerp(belowCounters, fieldBottom, LobbyPart());
    const float bottomY = std::min(std::lerp(shopBottom, seenBottom, fightPart), SkyTop - seenHeight);
    const float seenWidth = seenHeight * aspect;
    const float aside = std::clamp(seenWidth / 2 - CastleAlone, 0.0f, CastleAside) * shopPart;
    _seenX = std::min((begin + end) / 2 + aside, std::max(end, NextCastle) - seenWidth / 2);
    _battleCamera->SetOrthographicSize(seenHeight / 2);
    const auto battle = _battleCamera->Owner();
    battle->SetPosition({battle->Position().X, bottomY + seenHeight / 2, battle->Position().Z});
    CameraManager2D::Instance()->SpreadLanes(fightPart);
    Follow();
}

}  // namespace ombrik
