/*
 * Checks how elements of a user interface get their place and size from a short text, from their
 * parent and from the shape of the screen. Elements are built below a canvas and compared with
 * rectangles in pixels, with y counted upwards. On the usual screen one unit is half a pixel, so
 * expected pixels are half of the units in the texts. Plain layout must be right as soon as it is
 * read. The components that react to the shape of the screen or to growing content need an
 * Engine::Step first.
 */
#include "platform/ui/RectTransform.h"

#include <gmock/gmock.h>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasScaler.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

// A canvas of 1000 by 2000 units on 500 by 1000 pixels.
class RectTransformTest : public testing::Test {
protected:
    RectTransformTest() {
        Engine::Reset();
        Display::SetSize(500, 1000);
        _canvas = MakeObject(R"({"Canvas": {}, "CanvasScaler": {"referenceResolution": [1000, 2000]}})");
    }
    ~RectTransformTest() override { Engine::Reset(); }

    static Ref<RectTransform> Add(std::string_view rect, const Ref<SceneObject>& parent) {
        const auto object = SceneObject::Create("Element", parent)->AddComponent<RectTransform>();
        object->SetShape(RectShape::FromText(rect));
        return object;
    }

    Ref<SceneObject> _canvas;
};

TEST_F(RectTransformTest, OneTextSaysPlaceAndSize) {
    struct Case {
        const char* Text;
        Rect OnScreen;
    };
    // The offset moves the element from the edge it is tied to: 20 units below the top are 10
    // pixels, so 50 pixels of height begin at 1000 - 10 - 50 = 940. A star stands for the parent's
    // size, and what follows is added: 1000 - 80 = 920 units, or 460 pixels. The last case shows
    // that a pivot in the text doesn't move the element: its 300 pixels are still centred, at (500
    // - 300) / 2 = 100.
    for (const auto& [text, onScreen] : {
             Case{"fill", {0, 0, 500, 1000}},
             {"400x100", {150, 475, 200, 50}},
             {"top 400x100 0,-20", {150, 940, 200, 50}},
             {"bottom right 100x200 -10,30", {445, 15, 50, 100}},
             {"left 50%x*", {0, 0, 250, 1000}},
             {"top *-80x100", {20, 950, 460, 50}},
             {"bottom 50%+100x*-1000 pivot 0,1", {100, 0, 300, 500}},
         }) {
        EXPECT_EQ(Add(text, _canvas)->WorldRect(), onScreen) << text;
    }
    // A size needs both of its parts, an offset too, and an unknown word is an error.
    for (const char* wrong : {"", "top", "400", "400x", "ax4", "middle 4x4", "4x4 1,"}) {
        EXPECT_THROW(RectShape::FromText(wrong), FormatError) << wrong;
    }
}

TEST_F(RectTransformTest, WhateverIsSetCanBeReadInEveryOtherForm) {
    const auto panel = Add("600x400", _canvas);
    const auto label = Add("top left *x100", panel->Owner());
    const Ref<SceneObject> object = label->Owner();
    // The top of the panel is at 500 + 100 pixels, and the centre of the label lies 25 below it.
    EXPECT_EQ(object->Position(), (Vec3{250, 575, 0}));

    panel->SetSize({800, 600});
    EXPECT_EQ(label->Size(), (Vec2{800, 100}));
    // The panel grew by 100 units at the top, which are 50 pixels. The label follows although
    // nothing was set on it.
    EXPECT_EQ(object->Position(), (Vec3{250, 625, 0}));
    EXPECT_EQ(object->LocalPosition(), (Vec3{0, 250, 0}));

    object->SetPosition({250, 500, 0});
    // The anchored position is measured from the anchor at the panel's top, 300 units above its
    // centre.
    EXPECT_EQ(label->AnchoredPosition(), (Vec2{0, -300}));
    label->SetAnchoredY(-50);
    EXPECT_EQ(object->LocalPosition().Y, 250);
    label->SetWidth(500);
    // The label is tied to both sides, so its size is kept as the difference to the parent: 500 -
    // 800 = -300. The offsets share it, 150 on each side.
    EXPECT_EQ(label->SizeDelta(), (Vec2{-300, 100}));
    EXPECT_EQ(label->OffsetMin(), (Vec2{150, -100}));
    EXPECT_EQ(label->OffsetMax(), (Vec2{-150, 0}));
    label->SetOffsets({0, -200}, {-400, 0});
    // Offsets of 0 and -400 leave the left 400 of 800 units, and 0 to -200 the upper 200. In
    // pixels that is 200 by 100, from the panel's left edge at 50 and below its top at 650.
    EXPECT_EQ(label->WorldRect(), (Rect{50, 550, 200, 100}));
    label->SetAnchoredPosition3D({0, 0, 7});
    EXPECT_EQ(object->LocalPosition().Z, 7);

    Display::SetSize(1000, 1000);
    EXPECT_EQ(panel->Owner()->Position(), (Vec3{500, 500, 0}));
    // The scale follows the width here, so 1000 pixels for 1000 units make one unit a pixel.
    EXPECT_EQ(panel->WorldRect(), (Rect{100, 200, 800, 600}));
    _canvas->GetComponent<CanvasScaler>()->MatchWidthOrHeight = 1;
    // By the height the scale is 1000 / 2000, and the panel is at half size again.
    EXPECT_EQ(panel->WorldRect(), (Rect{300, 350, 400, 300}));
}

TEST_F(RectTransformTest, ANewParentKeepsThePlaceOnTheScreenOrTheOneInTheParent) {
    const auto left = Add("left 400x800", _canvas), right = Add("right 200x200", _canvas);
    const auto element = Add("top *x100", left->Owner());
    const Rect before = element->WorldRect();
    element->Owner()->SetParent(right->Owner());
    // The new parent is narrower, so the stretched width has to be stored anew for the element to
    // look the same.
    EXPECT_EQ(element->WorldRect(), before);
    element->Owner()->SetParent(left->Owner());
    EXPECT_EQ(element->WorldRect(), before);
    // Going there and back leaves no trace: the centre is again half of the height of 100 below
    // the top.
    EXPECT_EQ(element->AnchoredPosition(), (Vec2{0, -50}));
    element->Owner()->SetParent(right->Owner(), false);
    // With false the shape is kept instead of the place. The element now fills the 100 pixels of
    // the right parent at its top.
    EXPECT_EQ(element->WorldRect(), (Rect{400, 500, 100, 50}));
}

TEST_F(RectTransformTest, CopiesFillTheirOwnParentsAndPlainObjectsPassTheirsOn) {
    const auto element = Add("*x*-100", Add("300x300", _canvas)->Owner());
    const auto copy = Instantiate(element, _canvas);
    // The star now stands for the canvas of 1000 by 2000 units, not for the 300 by 300 of the
    // first parent.
    EXPECT_EQ(copy->Size(), (Vec2{1000, 1900}));

    const auto plain = SceneObject::Create("Plain", _canvas);
    const auto inside = Instantiate(element, plain);
    // An object without a rectangle stands between them, so the element takes its size from the
    // canvas above.
    EXPECT_EQ(inside->WorldRect(), copy->WorldRect());
    plain->SetLocalPosition({30, 40, 0});
    // Moving the plain object by 30 and 40 units moves the element by half as many pixels.
    EXPECT_EQ(inside->WorldRect().Min(), copy->WorldRect().Min() + (Vec2{15, 20}));

    DestroyNow(copy);
    EXPECT_EQ(copy, nullptr);
}

TEST_F(RectTransformTest, PointsOfTheScreenAreFoundInTurnedAndScaledElements) {
    const auto element = Add("200x100", _canvas);
    element->Owner()->SetLocalRotation(Quaternion::FromEuler({0, 0, 90}));
    element->Owner()->SetLocalScale({2, 2, 1});
    // The scale of 2 makes up for the canvas, so a unit is one pixel. After the quarter turn the
    // element covers x from 200 to 300 and y from 400 to 600.
    EXPECT_TRUE(element->ContainsScreenPoint({250, 590}));
    EXPECT_FALSE(element->ContainsScreenPoint({310, 500}));
    // The element's own x axis points upwards now, so 90 pixels above the centre are 90 along x.
    EXPECT_NEAR(element->ScreenToLocal({250, 590}).X, 90, 1e-3f);
    // The first corner is the lower left one before the turn, which the turn brings to the lower
    // right.
    EXPECT_NEAR(element->WorldCorners()[0].X, 300, 1e-3f);
    EXPECT_NEAR(element->WorldCorners()[0].Y, 400, 1e-3f);
    element->Owner()->SetLocalScale({0, 0, 0});
    // A scale of 0 can't be inverted, so no point may count as inside.
    EXPECT_FALSE(element->ContainsScreenPoint({250, 590}));
}

TEST_F(RectTransformTest, WideScreensHaveShapesOfTheirOwn) {
    const auto object = MakeObject(
        R"({"rect": "top 300x200 0,-10", "WideShape": {"shape": "left 100x50 20,0", "scale": 2}})");
    object->SetParent(_canvas, false);
    const auto element = RectTransform::Of(*object);
    const Rect usual = element->WorldRect();
    Display::SetSize(1500, 1000);
    Engine::Step(0.1);
    EXPECT_EQ(element->Size(), (Vec2{100, 50}));
    EXPECT_EQ(object->LocalScale().X, 2);
    const auto parent = MakeObject(R"({"rect": "150x100"})");
    parent->SetParent(_canvas, false);
    object->SetParent(parent, false);
    Engine::Step(0.1);
    // A scale of 2 would need 200 units, but the parent is 150 wide, so it is cut to 150 / 100.
    EXPECT_EQ(object->LocalScale().X, 1.5f) << "its parent has no room for more";
    object->SetParent(_canvas, false);
    Display::SetSize(500, 1000);
    Engine::Step(0.1);
    // Back on the narrow screen the first shape must return exactly, including a scale of 1.
    EXPECT_EQ(element->WorldRect(), usual);
}

TEST_F(RectTransformTest, TwoColumnsFitBesideEachOtherOnWideScreens) {
    const auto page = MakeObject(
        R"({"TwoColumns": {"width": 2000}, "children": [{"name": "Right", "rect": "*x*", "WideShape": "right 1000x*"}]})");
    page->SetParent(_canvas, false);
    const auto right = RectTransform::Of(*page->Find("Right"));
    struct Case {
        int Width;  // of a screen with a height of 1000
        float Left;
    };
    // The order goes from wide to narrow, so it also checks the way back to a single column. On
    // the wide screens the right column begins at half of the width, and a square screen doesn't
    // count as wide.
    for (const auto& [width, left] : {Case{1100, 550}, Case{1200, 600}, Case{1000, 0}, Case{500, 0}}) {
        Display::SetSize(width, 1000);
        Engine::Step(0.1);
        const Rect seen = right->WorldRect();
        EXPECT_NEAR(seen.X, left, 0.01f) << width;
        EXPECT_NEAR(seen.Max().X, static_cast<float>(width), 0.01f);
        // Two columns need 2000 units on a canvas of 1000, so the page is shrunk. It must still
        // reach over the full height.
        EXPECT_NEAR(seen.Size().Y, 1000, 0.01f);
    }
}

TEST_F(RectTransformTest, WhatIsMadeForPhonesIsAsLargeAsTheScreenHasRoom) {
    const auto layer = MakeObject(
        R"({"Enlarged": {"width": 1000}, "children": [{"name": "High", "LeastHeight": 1800, "children": [{"name": "Box", "rect": "100x100"}]}]})");
    layer->SetParent(_canvas, false);
    _canvas->GetComponent<CanvasScaler>()->MatchWidthOrHeight = 1;
    struct Case {
        int Width;  // of a screen with a height of 1000
        float Box;
    };
    // With the scale fixed by the height a unit is half a pixel. At 550 pixels the canvas is 1100
    // units wide, so the box grows by 1.1. At 2000 it would grow by 4, but 1800 units must fit
    // into a height of 2000, which allows only 2000 / 1800 = 1.11.
    for (const auto& [width, box] : {Case{500, 50}, Case{550, 55}, Case{2000, 55.6f}}) {
        Display::SetSize(width, 1000);
        Engine::Step(0.1);
        EXPECT_NEAR(RectTransform::Of(*layer->FindBelow("Box"))->WorldRect().Width, box, 0.1f) << width;
    }
}

// The skull above a long defeat left a wide screen at its top.
TEST_F(RectTransformTest, WhatGrowsShrinksWithAllThatIsAroundIt) {
    const auto page = MakeObject(
        R"({"LeastHeight": {"height": 500, "growing": "Window", "around": 200}, "children": [{"name": "Window", "rect": "100x100"}]})");
    page->SetParent(_canvas, false);
    const float room = RectTransform::Of(*page)->ParentSize().Y;
    for (const float needed : {500.0f, room, 2 * room}) {
        // The page counts the window's height and the 200 around it. At 4000 needed units in a
        // room of 2000 its scale is 0.5. Where it fits it stays at 1 and isn't enlarged.
        RectTransform::Of(*page->FindBelow("Window"))->SetHeight(needed - 200);
        Engine::Step(0.1);
        EXPECT_NEAR(page->LocalScale().Y, std::min(1.0f, room / needed), 0.01f);
    }
}

}  // namespace
}  // namespace ombrik
