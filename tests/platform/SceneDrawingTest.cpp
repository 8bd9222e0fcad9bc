/*
 * Draws small scenes on a headless display and checks single pixels of the result. The fixture
 * sets up one camera, Add places a tinted square and ColorAt draws a frame and reads one pixel of
 * it. At 10 pixels to the unit, a world point (x, y) lies at pixel (50 + 10x, 50 + 10y), with y
 * counted upwards, until a test changes the view. A sprite at x = 0 has its white half on the
 * pixels 40 to 50, hence the many reads at 45.
 */
#include "platform/draw/SceneDrawing.h"

#include <gmock/gmock.h>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/LineRenderer.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/VirtualCamera.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"

namespace ombrik {
namespace {

// The camera shows 10 by 10 units around the origin on 100 by 100 pixels.
class SceneDrawingTest : public testing::Test {
protected:
    SceneDrawingTest() {
        Engine::Reset();
        Display::Open({.Width = 100, .Height = 100, .IsHeadless = true});
        _camera = SceneObject::Create("Camera")->AddComponent<Camera>();
        _camera->Owner()->SetPosition({0, 0, -10});
    }
    ~SceneDrawingTest() override {
        Display::Close();
        // This body runs before the members are destroyed, so the renderers are gone before
        // _square, whose bare pointer Add gave them.
        Engine::Reset();
    }

    Ref<SpriteRenderer> Add(Color color, Vec3 position, Ref<SceneObject> parent = nullptr) {
        const auto renderer = SceneObject::Create("Sprite", parent)->AddComponent<SpriteRenderer>();
        renderer->Owner()->SetPosition(position);
        renderer->SetSprite(_square.get());
        renderer->SetColor(color);
        return renderer;
    }

    // Steps by zero seconds, which draws a frame without letting time pass, so each read shows the
    // changes made just before it.
    static Color ColorAt(int x, int y) {
        Engine::Step(0);
        return Display::LastFrame().At(x, y);
    }

    const Color _red{1, 0, 0, 1}, _green{0, 1, 0, 1}, _blue{0, 0, 1, 1}, _black{0, 0, 0, 1};
    // Two by two units, white on the left and grey on the right.
    const std::unique_ptr<Sprite> _square = Sprite::FromSvg(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20" data-pixels-per-unit="10">
           <rect width="10" height="20" fill="#fff"/><rect x="10" width="10" height="20" fill="#888"/></svg>)");
    Ref<Camera> _camera;
};

TEST_F(SceneDrawingTest, AScreenThatNoMemoryHoldsIsRefused) {
    EXPECT_THROW(Display::Open({.Width = 99'999'999, .Height = 99'999'999, .IsHeadless = true}), Error);
    EXPECT_THROW(Display::SetSize(100, 99'999'999), Error);
    EXPECT_EQ(Display::Size(), Vec2(100, 100));
}

TEST_F(SceneDrawingTest, SpritesStandWhereTheirObjectsAre) {
    // The sprite covers x from 1 to 3, so the pixels 60 to 80: 65 is in the white half, which
    // takes the colour unchanged, 75 in the darker grey one and 55 beside it.
    const auto sprite = Add(_red, {2, 3, 0});
    EXPECT_EQ(sprite->Bounds(), (Rect{1, 2, 2, 2}));
    EXPECT_EQ(ColorAt(65, 80), _red);
    EXPECT_NE(ColorAt(75, 80), _red);
    EXPECT_EQ(ColorAt(55, 80), _black);

    // Turned by 180 degrees about the vertical axis, a sprite shows its back.
    sprite->Owner()->SetRotation(Quaternion::FromEuler({0, 180, 0}));
    EXPECT_EQ(ColorAt(75, 80), _red);
    sprite->SetFlip(true, false);
    EXPECT_EQ(ColorAt(65, 80), _red);

    sprite->SetEnabled(false);
    EXPECT_EQ(ColorAt(65, 80), _black);
}

TEST_F(SceneDrawingTest, TheSortingOrderGoesBeforeDepthAndTree) {
    // Both start at one place, where the later sprite covers the earlier. At z = 1 the green one
    // is farther from the camera at z = -10 and goes behind. A higher sorting order then beats
    // both rules.
    Add(_red, {0, 0, 0});
    const auto front = Add(_green, {0, 0, 0});
    EXPECT_EQ(ColorAt(45, 50), _green);
    front->Owner()->SetPosition({0, 0, 1});
    EXPECT_EQ(ColorAt(45, 50), _red);
    front->SetSortingOrder(1);
    EXPECT_EQ(ColorAt(45, 50), _green);
}

TEST_F(SceneDrawingTest, AGroupKeepsItsSpritesTogether) {
    const auto parent = SceneObject::Create("Unit");
    const auto group = parent->AddComponent<SortingGroup>();
    // Inside the group the 50 counts only among its own sprites. Against the green's 2 it is the
    // group's order that decides: unset it loses, 3 wins.
    Add(_red, {0, 0, 0}, parent)->SetSortingOrder(50);
    Add(_green, {0, 0, 0})->SetSortingOrder(2);
    EXPECT_EQ(ColorAt(45, 50), _green);
    group->SetSortingOrder(3);
    EXPECT_EQ(ColorAt(45, 50), _red);
    group->SetSortingOrder(1);
    // With its order of 1 the group would lose to the green, but once disabled it no longer counts
    // and the sprite's own 50 does.
    group->SetEnabled(false);
    EXPECT_EQ(ColorAt(45, 50), _red);
}

TEST_F(SceneDrawingTest, AGroupMayBeDrawnAsideAndItsShadowBelowAll) {
    const auto unit = SceneObject::Create("Unit");
    const auto group = unit->AddComponent<SortingGroup>();
    group->SetSortingOrder(3);
    Add(_red, {0, 0, 0}, unit);
    Add(_green, {0, 0, 0});
    group->Aside = {3, 0};
    EXPECT_EQ(ColorAt(75, 50), _red);
    EXPECT_EQ(ColorAt(45, 50), _green);
    group->IsHidden = true;
    EXPECT_NE(ColorAt(75, 50), _red);
    group->IsHidden = false;

    const auto shadow = SceneObject::Create("Shadow", unit)->AddComponent<SortingGroup>();
    // The shadow shares the shift of the unit's group, so -3 + 3 puts it at 0, over the green
    // sprite.
    Add(_blue, {-3, 0, 0}, shadow->Owner());
    EXPECT_EQ(ColorAt(45, 50), _blue);
    shadow->SetSortingOrder(-1);
    // Now the shadow's own -1 is compared with the green sprite. As part of the unit's group it
    // would be lifted by the group's 3.
    shadow->IsApart = true;
    EXPECT_EQ(ColorAt(45, 50), _green);
}

TEST_F(SceneDrawingTest, TheGroundSpreadsDownwardsAndTheSceneryStays) {
    Add(_red, {0, -1, 0});
    Add(_green, {-3, -1, 0}, _camera->Owner());
    // The shift grows from 0 at y = 2 to 4 units at y = -2. At y = -1 it is 3/4 of 4, so the red
    // sprite sinks from -1 to -4, which is pixel 10. The green one hangs below the camera's object
    // and stays. Outside the range the shift is held at 0 or -4.
    _camera->SpreadGround({-2, 2}, 4);
    EXPECT_EQ(ColorAt(45, 10), _red);  // three quarters of the way down
    EXPECT_EQ(ColorAt(15, 40), _green);
    EXPECT_EQ(_camera->GroundShift(5), 0);
    EXPECT_EQ(_camera->GroundShift(-9), -4);
}

TEST_F(SceneDrawingTest, PropertiesBelongToOneRendererAndGoBeforeTheMaterial) {
    const auto one = Add(_red, {-2, 0, 0});
    const auto other = Add(_red, {2, 0, 0});
    Material material;
    material.Properties.SetColor("_HitEffectColor", _green);
    one->SetMaterial(&material);
    other->SetMaterial(&material);
    MaterialProperties properties = one->Properties();
    properties.SetColor("_HitEffectColor", _blue);
    one->SetProperties(properties);
    EXPECT_EQ(one->Properties().GetColor("_HitEffectColor"), _blue);
    EXPECT_EQ(ColorAt(25, 50), _blue);
    EXPECT_EQ(ColorAt(65, 50), _green);

    // OwnMaterial gives the renderer a material of its own, so the shared one keeps its green. A
    // copy of the renderer gets yet another one, with the same values.
    other->OwnMaterial()->Properties.SetColor("_HitEffectColor", _blue);
    EXPECT_EQ(material.Properties.GetColor("_HitEffectColor"), _green);
    const auto copy = Instantiate(other);
    EXPECT_NE(copy->OwnMaterial(), other->OwnMaterial());
    EXPECT_EQ(copy->OwnMaterial()->Properties.GetColor("_HitEffectColor"), _blue);
}

TEST_F(SceneDrawingTest, LinesAndTextsAreSeenToo) {
    const auto line = SceneObject::Create("Line")->AddComponent<LineRenderer>();
    line->SetPointCount(2);
    line->SetPoint(0, {-4, -4, 0});
    line->SetPoint(1, {4, -4, 0});
    line->SetWidth(1, 1);
    line->SetColor(_blue, _blue);
    EXPECT_THROW(line->SetPoint(2, {}), OutOfRangeError);
    const auto text = SceneObject::Create("Text")->AddComponent<WorldText>();
    text->SetText("HHHH");
    text->Size = 200;
    text->SetColor(_red);
    line->Owner()->SetPosition({0, 8, 0});
    EXPECT_EQ(ColorAt(50, 10), _blue) << "its points are those of the world";
    EXPECT_NEAR(text->Bounds().Center().X, 0, 0.01f);
    const Bitmap frame = Display::LastFrame();
    int red = 0;
    for (int x = 0; x < 100; ++x) red += frame.At(x, 46) == _red;
    EXPECT_GT(red, 5);
}

TEST_F(SceneDrawingTest, CamerasConvertBetweenScreenAndWorld) {
    const auto expectNear = [](Vec3 a, Vec3 b) { EXPECT_LT(Distance(a, b), 1e-4f); };
    // Half the height is 2 and the aspect 2, so the view is 8 by 4 units from (6, -2), at 25
    // pixels to the unit. The z of a screen point is its distance from the camera: 3 in front of z
    // = -10 is -7.
    _camera->Owner()->SetPosition({10, 0, -10});
    _camera->SetOrthographicSize(2);
    Display::SetSize(200, 100);
    EXPECT_EQ(_camera->Aspect(), 2);
    EXPECT_EQ(_camera->Bounds(), (Rect{6, -2, 8, 4}));
    expectNear(_camera->WorldToScreen({6, 2, 0}), {0, 100, 10});
    expectNear(_camera->ScreenToWorld({200, 0, 3}), {14, -2, -7});
    expectNear(_camera->ViewportToWorld({0, 0.5f, 0}), {6, 0, -10});
    _camera->SetViewport({0.5f, 0, 0.5f, 1});
    expectNear(_camera->WorldToScreen({10, 0, 0}), {150, 50, 10});

    EXPECT_EQ(Camera::Main(), _camera);
    const auto tagged = SceneObject::Create("Main")->AddComponent<Camera>();
    tagged->Owner()->SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), tagged);
    tagged->SetEnabled(false);
    EXPECT_EQ(Camera::Main(), _camera);
}

TEST_F(SceneDrawingTest, TheViewOfTheHighestPriorityHasTheCamera) {
    const auto view = [](float x, int priority) {
        const auto added = SceneObject::Create("View")->AddComponent<VirtualCamera>();
        added->Owner()->SetPosition({x, 0, -10});
        added->Priority = priority;
        added->BlendTime = 1;
        return added;
    };
    const auto x = [&] { return _camera->Owner()->Position().X; };
    const auto store = view(10, 1);
    Engine::Step(0.1);
    EXPECT_EQ(x(), 10);
    const auto lobby = view(20, 2);
    lobby->OrthographicSize = 8;
    Engine::Step(0.1);
    // The step before this one only starts the blend. Half of its one second leads halfway from 10
    // to 20, and the next 0.6 go past its end.
    Engine::Step(0.5);
    EXPECT_NEAR(x(), 15, 0.01f);
    Engine::Step(0.6);
    EXPECT_EQ(x(), 20);
    EXPECT_EQ(_camera->OrthographicSize(), 8);

    store->SetEnabled(false);
    // Enabling the view again does not beat a higher priority, but store is now the one enabled
    // last when both have priority 2 below.
    store->SetEnabled(true);
    Engine::Step(2);
    Engine::Step(2);
    EXPECT_EQ(x(), 20);
    store->Priority = 2;
    store->Follow = SceneObject::Create("Node");
    store->FollowOffset = {3, 0, -10};
    Engine::Step(2);
    Engine::Step(2);
    EXPECT_EQ(x(), 3);
}

TEST_F(SceneDrawingTest, ANarrowScreenLosesNothingAtTheSides) {
    const auto perfect = _camera->Owner()->AddComponent<PixelPerfectCamera>();
    perfect->ReferenceWidth = perfect->ReferenceHeight = 1000;
    const auto size = [&] {
        Engine::Step(0.1);
        return _camera->OrthographicSize();
    };
    EXPECT_EQ(size(), 5);
    // Half as wide, the screen needs twice the height in units to keep a width of 10, so 5 becomes
    // 10. The second call shows that the correction starts from the set size and does not pile up.
    Display::SetSize(50, 100);
    EXPECT_EQ(size(), 10);
    EXPECT_EQ(size(), 10);
    _camera->SetOrthographicSize(4);
    EXPECT_EQ(size(), 8);
    perfect->PixelsPerUnit = 50;
    EXPECT_EQ(size(), 16);
    Display::SetSize(200, 100);
    EXPECT_EQ(size(), 8);
}

TEST_F(SceneDrawingTest, ShakingMovesThePictureAndNotTheConversions) {
    Add(_red, {0, 0, 0});
    _camera->Shake(4, 1);
    bool hasMoved = false;
    for (int i = 0; i < 9; ++i) {
        Engine::Step(0.1);
        // A shaken frame may by chance still show red here, so one moved frame out of nine is
        // enough.
        hasMoved |= Display::LastFrame().At(45, 50) != _red;
        EXPECT_EQ(_camera->WorldToScreen({0, 0, 0}).X, 50);
    }
    EXPECT_TRUE(hasMoved);
    Engine::Step(0.2);
    EXPECT_EQ(ColorAt(45, 50), _red);
}

}  // namespace

// A renderer that raises errors.
class BrokenRenderer : public Renderer {
    DESCRIBED_CLASS(BrokenRenderer, Renderer)
public:
    void Draw(Painter&, const Affine&) const override { throw Error("no paint"); }
    Rect Bounds() const override { return {-1, -1, 2, 2}; }
    // Keeps the scene from drawing the renderers below this object by itself, as for a canvas that
    // draws its own content.
    bool DrawsRenderersBelow() const override { return true; }
};
DESCRIBE(BrokenRenderer)

namespace {

TEST_F(SceneDrawingTest, AFailureCostsOneRendererAndCanvasesDrawTheirOwn) {
    const auto canvas = SceneObject::Create("Canvas")->AddComponent<BrokenRenderer>();
    Add(_red, {0, 0, 0}, canvas->Owner());
    Add(_green, {3, 0, 0});
    LogCapture log;
    // The red child depends on its canvas, whose Draw throws, so neither leaves a pixel, while the
    // green sprite outside is drawn all the same.
    EXPECT_EQ(ColorAt(45, 50), _black);
    EXPECT_EQ(ColorAt(75, 50), _green);
    EXPECT_TRUE(log.Contains(LogLevel::Exception, "no paint"));
}

}  // namespace
}  // namespace ombrik
