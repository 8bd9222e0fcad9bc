/*
 * Draws canvases on a display without a window and compares single pixels, rectangles and raycasts
 * with what the layout should give. Most trees are built from JSON by MakeObject, then changed
 * through their components. The display is 100 by 100, so positions in the tests are pixels and,
 * without a scaler, also canvas units. Changes show in pixels only after a frame, which ColorAt
 * runs before it looks.
 */
#include "platform/ui/Canvas.h"

#include <gmock/gmock.h>

#include "platform/draw/Bitmap.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/CanvasScaler.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Text.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class CanvasTest : public testing::Test {
protected:
    CanvasTest() {
        Engine::Reset();
        Display::Open({.Width = 100, .Height = 100, .IsHeadless = true});
    }
    ~CanvasTest() override {
        Display::Close();
        Engine::Reset();
    }

    // Steps the engine first, so each call sees the changes made before it. y counts upwards from
    // the bottom edge.
    static std::string ColorAt(int x, int y) {
        Engine::Step(0.02);
        return Display::LastFrame().At(x, y).ToText(false);
    }
};

TEST_F(CanvasTest, ElementsAreDrawnInTreeOrderWithinTheirMasksAndGroups) {
    // Window covers 30 to 70 in x. Green starts at its left edge and would reach 130; Blue is 20
    // wide and, moved by 30, covers 80 to 100. The mask cuts off both beyond 70, so red shows at
    // 80.
    const auto canvas = MakeObject(R"({"Canvas": {}, "children": [
        {"Image": {"color": "#FF0000"}},
        {"name": "Window", "rect": "40x40", "Mask": {}, "CanvasGroup": {}, "children": [
            {"name": "Green", "rect": "left 100x100", "Image": {"color": "#00FF00"}},
            {"name": "Blue", "rect": "right 50%x* 30,0", "Image": {"color": "#0000FF"}}]}]})");
    EXPECT_EQ(ColorAt(20, 50), "#FF0000");
    EXPECT_EQ(ColorAt(40, 50), "#00FF00");
    EXPECT_EQ(ColorAt(80, 50), "#FF0000");

    const auto window = canvas->Child(1), blue = canvas->FindBelow("Blue");
    // Without its offset Blue covers 50 to 70, inside the mask and over Green.
    RectTransform::Of(*blue)->SetAnchoredX(0);
    EXPECT_EQ(ColorAt(65, 50), "#0000FF");
    blue->SetAsFirstSibling();
    EXPECT_EQ(ColorAt(65, 50), "#00FF00");
    // Half of green over red gives about half of each.
    window->GetComponent<CanvasGroup>()->SetAlpha(0.5f);
    EXPECT_EQ(ColorAt(40, 50), "#7F8000");
    // Green now reaches x = 80 and mixes with the red there.
    window->GetComponent<Mask>()->SetEnabled(false);
    EXPECT_NE(ColorAt(80, 50), "#FF0000");

    // A canvas inside another canvas is a part that can be switched off separately.
    const auto part = window->AddComponent<Canvas>();
    // Takes everything below Window out of drawing and raycasts, so only the red image is left to
    // hit.
    part->SetEnabled(false);
    EXPECT_EQ(ColorAt(40, 50), "#FF0000");
    EXPECT_THAT(Canvas::Active(), ElementsAre(canvas->GetComponent<Canvas>()));
    EXPECT_EQ(canvas->GetComponent<Canvas>()->Raycast({40, 50}).size(), 1u);
}

TEST_F(CanvasTest, CanvasesOfTheWorldStandInItAndThoseOfACameraFillIt) {
    const auto camera = SceneObject::Create("Camera")->AddComponent<Camera>();  // 10 by 10 units
    camera->Owner()->SetPosition({100, 0, -10});
    // 200x100 at scale 0.01 is 2 by 1 units around (102, 1). With the camera at x = 100 and 10
    // pixels to a unit, that is 60 to 80 in x and 55 to 65 in y.
    const auto bar = MakeObject(R"({
        "Canvas": {"mode": "World"}, "rect": "200x100 102,1", "scale": 0.01,
        "children": [{"Image": {"color": "#00FF00"}}]})");
    EXPECT_EQ(ColorAt(70, 60), "#00FF00");
    EXPECT_EQ(ColorAt(81, 60), "#000000");
    EXPECT_EQ(bar->GetComponent<Canvas>()->Raycast({61, 64}).size(), 1u);
    EXPECT_TRUE(bar->GetComponent<Canvas>()->Raycast({59, 64}).empty());
    EXPECT_LT(Distance(RectTransform::Of(*bar->Child(0))->ScreenToLocal({70, 60}), {0, 0}), 1e-3f);

    // Order -1 puts this canvas behind the bar. Its size is counted in pixels, while its world
    // rectangle is the 10 by 10 units that the camera sees.
    const auto back = MakeObject(R"({
        "Canvas": {"mode": "Camera", "sortingOrder": -1},
        "children": [{"rect": "bottom left 20x20", "Image": {"color": "#FF0000"}}, {"Image": {"color": "#0000FF"}}]})");
    EXPECT_EQ(RectTransform::Of(*back)->Size(), (Vec2{100, 100}));
    EXPECT_EQ(RectTransform::Of(*back)->WorldRect(), (Rect{95, -5, 10, 10}));
    EXPECT_EQ(ColorAt(10, 90), "#0000FF");
    EXPECT_EQ(ColorAt(70, 60), "#00FF00");
    // The bar stays at x = 102 and leaves the view, while the camera's canvas comes along.
    camera->Owner()->SetPosition({0, 0, -10});
    EXPECT_EQ(ColorAt(70, 60), "#0000FF");
    back->Child(0)->SetAsLastSibling();
    EXPECT_EQ(ColorAt(10, 10), "#FF0000");

    const auto cart = SceneObject::Create("Cart");
    cart->SetPosition({30, 0, 0});
    // The cart stands at x = 30, but the canvas still fills the camera's view instead of following
    // its parent.
    back->SetParent(cart);
    EXPECT_EQ(RectTransform::Of(*back)->WorldRect(), (Rect{-5, -5, 10, 10}));
}

TEST_F(CanvasTest, EveryScreenShowsTheWholeReference) {
    const auto canvas = MakeObject(R"({"Canvas": {}, "CanvasScaler": {}})");
    const auto scaler = canvas->GetComponent<CanvasScaler>();
    struct Case {
        int Width, Height;
        float Match;
        Vec2 Size;
    };
    // The expected sizes fit a reference of 1080x1920. For 1536x2048, matching the height gives
    // 2048 / 1920 = 1.067 and a width of 1440. For 1080x2052 that would leave a width of only
    // 1010, so the factor stays 1. A match of 0.5 multiplies the roots of both factors: 2160x1920
    // has 2 and 1, so 1.414.
    for (const Case& each :
         {Case{1080, 2400, 0, {1080, 2400}}, Case{540, 960, 0, {1080, 1920}},
          Case{1080, 2052, 1, {1080, 2052}},  // higher than the reference, but too wide for a phone
          Case{1536, 2048, 1, {1440, 1920}}, Case{2160, 1920, 0.5f, {1527.35f, 1357.65f}}}) {
        Display::SetSize(each.Width, each.Height);
        scaler->MatchWidthOrHeight = each.Match;
        EXPECT_LT(Distance(RectTransform::Of(*canvas)->Size(), each.Size), 0.1f) << each.Width;
    }
}

TEST_F(CanvasTest, AGradientIsTintedAndFadedAsAWhole) {
    const auto image =
        MakeObject(R"({"Canvas": {}, "children": [{"Image": {"color": "#FFFFFF", "topColor": "#FFFFFF"}}]})")
            ->GetComponentInChildren<Image>();
    // The tint has to reach both colours of the gradient, so the rows near the bottom and the top
    // are compared.
    image->SetTint({0.5f, 0.5f, 0.5f, 1});
    EXPECT_EQ(ColorAt(50, 2), "#808080");
    EXPECT_EQ(ColorAt(50, 97), "#808080");
    image->SetTint({});
    image->SetAlpha(0.5f);
    EXPECT_EQ(ColorAt(50, 2), ColorAt(50, 97));
}

TEST_F(CanvasTest, TheNewestCanvasTakesTheTouch) {
    constexpr const char* page = R"({"Canvas": {}, "children": [{"Image": {}}]})";
    MakeObject(page);
    const auto newest = MakeObject(page);
    Engine::Step(0.02);
    // Both canvases are alike and cover the same point, so only the order of their making decides
    // which is hit first.
    EXPECT_EQ(EventSystem::RaycastAll(Display::Size() / 2).front(), newest->Child(0));
}

TEST_F(CanvasTest, APictureThatGetsAnotherMaterialLosesItsOwn) {
    const auto image = MakeObject(R"({"Image": {}})")->GetComponent<Image>();
    // Asking for OwnMaterial gives the image a material of its own, which SetMaterial(nullptr) has
    // to drop as well.
    image->OwnMaterial()->Properties.SetFloat("_GreyscaleBlend", 1);
    image->SetMaterial(nullptr);
    EXPECT_FALSE(image->Material()) << "it would stay grey";
}

TEST_F(CanvasTest, ThingsOfTheWorldAreDrawnInTheirTurn) {
    // One pixel per unit makes the sprite 20 units wide, so in the middle of the canvas it covers
    // 40 to 60.
    const auto white = Sprite::FromSvg(
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20" data-pixels-per-unit="1">
           <rect width="20" height="20" fill="#fff"/></svg>)");
    const auto canvas = MakeObject(R"({"Canvas": {}, "children": [{"Image": {"color": "#FF0000"}}]})");
    const auto sprite = SceneObject::Create("Sprite", canvas)->AddComponent<SpriteRenderer>();
    sprite->SetSprite(white.get());
    EXPECT_EQ(ColorAt(45, 50), "#FFFFFF");
    EXPECT_EQ(ColorAt(35, 50), "#FF0000");
    // As first sibling the sprite is drawn before the image, which then covers it.
    sprite->Owner()->SetAsFirstSibling();
    EXPECT_EQ(ColorAt(45, 50), "#FF0000");
}

TEST_F(CanvasTest, ATextTakesItsLookFromItsRoleAndKnowsItsLinks) {
    const auto canvas = MakeObject(R"({"Canvas": {}, "children": [
        {"Text": {"text": "<link=\"home\">HHHH</link>", "size": 20, "align": "Left"}},
        {"Text": {"text": "HHHH", "role": "title"}}, {"Text": {"text": "HHHH", "role": "caption"}}]})");
    const auto texts = canvas->GetComponentsInChildren<Text>();
    EXPECT_GT(texts[1]->PreferredSize().Y, texts[2]->PreferredSize().Y * 2);
    EXPECT_EQ(texts[0]->LinkAt({10, 50}), "home");
    // The text is aligned left and ends before x = 95, so a point beside it has no link, though it
    // lies within the element.
    EXPECT_EQ(texts[0]->LinkAt({95, 50}), "");
    // An unknown role is accepted here and raises its error only when the look is needed.
    texts[0]->SetRole("nothing");
    EXPECT_THROW(texts[0]->PreferredSize(), NotFoundError);
}

}  // namespace
}  // namespace ombrik
