#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// The part of the world that the camera of the table shows: the board, and below it the shop with its buttons.
constexpr float Width = 10.2f, Height = 18.1f;
constexpr float BoardTop = -36.45f, BoardBottom = -43.55f, ShopBottom = -49;

// On wide screens the shop stands beside the board, so that both are as large as the height allows.
constexpr float WideAspect = 1.1f, WideHeight = 12.2f;
constexpr Vec3 BesideBoard{Width, 6.7f, 0};

// The field on which a battle is fought, from the castle on. It is the same on all screens: otherwise each shape would have
// battles of its own. X counts from the middle of the view.
constexpr Rect Battlefield{-5, -1.95f, 10, 10.8f};

// The visible part of the battlefield: its width, its least height (more above the shop, so that the castle can
// stand below the counters), the lower edge of the ground on which units walk, and the end of the scenery.
constexpr float FieldWidth = 10, FieldHeight = 6.2f, ShopFieldHeight = 7.4f, FieldBottom = -1.95f,
                SkyTop = 12.3f, GroundBottom = -8.3f;
constexpr float CastleTop = 4.6f, KeepTop = 5.2f, NextCastle = 9.3f, WidestField = 2 * NextCastle;

// Castle and keep stand below the counters, which cover this part of the screen. So low pictures show more than the field:
// to the left of it, since the next castle stands to the right.
constexpr float CountersPart = 0.07f, LeastFight = 7.2f, LeastShop = 9.6f, LeastWideShop = 5.4f,
                WideShopWidth = 22.5f;
// Wider pictures would show the castle before, in a fight sooner, since its picture begins further left.
constexpr float WidestPicture = 25.9f, WidestFight = 25.2f;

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

// The right edge of the picture lies beyond the place where the enemies come in, since troops fight there too. What a wide
// picture shows besides lies behind the castle.
constexpr float BeyondField = 1.5f, MostBeyondField = 3.2f;
// The left edge goes through the castle.
constexpr float BeforeField = 0.45f;

// The fight stands a little below the middle of the picture, for the counters cover its top.
constexpr float FightY = 0.9f, FightPart = 0.43f;
// High pictures show more ground, so that the horizon is no lower than on others, and the troops use it.
constexpr float HighPicture = 13, GroundForHeight = 0.27f;

// How much of the screen is like in the shop, with the shop beside the board, and like in the lobby: 0 or 1, and between
// them while it changes.
struct Shares {
    float Shop, BesideBoard, Lobby;
    float Fight() const { return (1 - Shop) * (1 - Lobby); }
};

// What has to be in sight of the battlefield.
struct Field {
    float Left, Right, Bottom, Height;
};
Field FieldFor(const Shares& shares, float aspect, float aspectOfScreen) {
    const float least = std::lerp(FieldHeight, ShopFieldHeight, shares.Shop);
    const float height =
        std::min(std::clamp(FieldWidth / aspect, least, SkyTop - FieldBottom), WidestField / aspect);
    // If the part above the shop is too low for the whole field, it shows the castle: nobody fights now.
    const float fightBottom = FieldBottom - std::clamp((height - UsualHeight) * EarthPart, 0.0f, MostEarth);
    const float runBottom = std::lerp(fightBottom, std::max(FieldBottom, CastleTop - height), shares.Shop);
    // If the screen is too narrow for the whole field, the castle stays visible.
    const float tooNarrow = std::max(0.0f, FieldWidth - height * aspect);
    const Rect lobby = LobbyPicture(aspectOfScreen);
    const float seen = std::lerp(height, lobby.Height, shares.Lobby);
    const float middle = std::lerp(-tooNarrow / 2, lobby.Center().X, shares.Lobby);
    return {middle - seen / 2 * aspect, middle + seen / 2 * aspect,
            std::lerp(runBottom, lobby.Y, shares.Lobby), seen};
}

// What the battle's camera shows: the field, and as much around it as castle and keep need to stand below the counters.
struct Sight {
    float X, Bottom, Height;
};
Sight SightOf(const Field& field, const Shares& shares, float aspect, float countersPart) {
    const float fight = shares.Fight();
    const float begin = std::lerp(field.Left, Battlefield.X, fight) - BeforeField * (1 - shares.Lobby);
    const float end = std::lerp(field.Right, Battlefield.Max().X + BeyondField, fight);
    const float last = std::lerp(std::max(end, NextCastle), Battlefield.Max().X + MostBeyondField, fight);
    const float leastWideShop = std::max(LeastWideShop, WideShopWidth / aspect);
    const float leastInShop = std::lerp(LeastShop, leastWideShop, shares.BesideBoard);
    const float widest = std::lerp(WidestPicture, WidestFight, fight);
    const float least = std::min(std::lerp(LeastFight, leastInShop, shares.Shop), widest / aspect);
    const float height =
        std::clamp((end - begin) / aspect, least * (1 - shares.Lobby), SkyTop - GroundBottom);

    const float belowCounters = KeepTop - (1 - countersPart) * height;
    const float moreGround = GroundForHeight * std::max(height - HighPicture, 0.0f);
    const float fightBottom =
        std::max(std::max(FightY - FightPart * height, belowCounters) - moreGround, GroundBottom);
    const float otherBottom = std::lerp(belowCounters, field.Bottom, shares.Lobby);
    const float bottom = std::min(std::lerp(otherBottom, fightBottom, fight), SkyTop - height);

    const float width = height * aspect;
    const float aside = std::clamp(width / 2 - CastleAlone, 0.0f, CastleAside) * shares.Shop;
    return {std::min((begin + end) / 2 + aside, last - width / 2), bottom, height};
}

constexpr float SlideSeconds = 0.45f;

float TableBottom(GameState state) {
    if (GameStateManager::IsLobby(state)) return BoardTop;
    return state == GameState::Store ? ShopBottom : BoardBottom;
}

}  // namespace

// Divides the screen between the battlefield above and the board below, for any shape of screen. In the shop, that has its
// place below the board, or beside it on wide screens. In a fight the board moves down to that place, and the battlefield
// grows. In the lobby the battlefield fills the screen. The battle's camera moves together with the CameraManager2D.
class RunView : public Component {
    DESCRIBED_CLASS(RunView, Component)

public:
    RunView() : _tableBottom(BoardTop) {}
    void OnFirstFrame() override {
        const auto states = GameStateManager::Instance();
        states->OnStateChanged.Add(this, &RunView::StateChanged);
        StateChanged(states->CurrentGameState());
    }
    void Update() override {
        if (Camera::Main()->Aspect() != _aspect) FitCameras();
        Follow();
    }

private:
    void StateChanged(GameState state) {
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
    // 1 in the lobby, 0 in a run
    float LobbyPart() const {
        return std::clamp((_tableBottom - BoardBottom) / (BoardTop - BoardBottom), 0.0f, 1.0f);
    }
    void FitCameras() {
        _aspect = Camera::Main()->Aspect();
        const float shop = std::clamp((BoardBottom - _tableBottom) / (BoardBottom - ShopBottom), 0.0f, 1.0f);
        const Shares shares{shop, _counter && _aspect >= WideAspect ? shop : 0, LobbyPart()};
        const float tableTop = FitTable(shares.BesideBoard);
        _battleCamera->SetViewport({0, tableTop, 1, 1 - tableTop});

        const float aspect = _battleCamera->Aspect();
        const Sight sight =
            SightOf(FieldFor(shares, aspect, _aspect), shares, aspect, CountersPart / (1 - tableTop));
        _seenX = sight.X;
        _battleCamera->SetOrthographicSize(sight.Height / 2);
        const auto battle = _battleCamera->Owner();
        battle->SetPosition({battle->Position().X, sight.Bottom + sight.Height / 2, battle->Position().Z});
        CameraManager2D::Instance()->SpreadLanes(shares.Fight(), shares.Shop * (1 - shares.Lobby));
        Follow();
    }
    // `besidePart` says how far the shop has moved beside the board. Returns where on the screen the table ends, and the
    // battlefield begins.
    float FitTable(float besidePart) {
        const auto table = Camera::Main();
        const float bottom = std::lerp(_tableBottom, BoardBottom, besidePart);
        // From the lobby's place it would reach up to the scenery on the highest screens.
        const float height = std::min(std::lerp(std::max(Width / _aspect, Height),
                                                std::max(2 * Width / _aspect, WideHeight), besidePart),
                                      GroundBottom - 0.2f - bottom);
        table->SetOrthographicSize(height / 2);
        table->Owner()->SetLocalPosition({BesideBoard.X / 2 * besidePart, bottom + height / 2, -10});
        if (_counter) _counter->SetLocalPosition(BesideBoard * besidePart);
        return (BoardTop - bottom) / height;
    }
    void Follow() {
        const auto field = CameraManager2D::Instance();
        const float middle = field->Owner()->Position().X, x = middle + _seenX;
        field->SetField({middle + Battlefield.X, Battlefield.Y, Battlefield.Width, Battlefield.Height});
        const auto battle = _battleCamera->Owner();
        if (battle->Position().X != x) battle->SetPosition({x, battle->Position().Y, battle->Position().Z});
    }

    Ref<Camera> _battleCamera;
    Ref<SceneObject> _counter;  // the shop and its tray
    Tween _change;
    float _tableBottom;  // the lowest visible part of the table
    float _seenX = 0;    // the middle of what the battle's camera sees, counted from the CameraManager2D
    float _aspect = 0;   // of the screen when the cameras were last fitted to it
};
DESCRIBE(RunView, _battleCamera, (_counter, Optional))

}  // namespace ombrik
