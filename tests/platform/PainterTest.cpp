/*
 * Draws small scenes through Painter and looks at the colours of single pixels, on a display that
 * keeps its frames in memory. Frame begins a white picture, hands the painter to the test's
 * lambda, ends the frame and returns the pixels. The flag's red and blue halves and its empty
 * margin tell where each part of a sprite ended up. Other tests compare whole frames with each
 * other, or memory with a window, and the last ones need no open display.
 */
#include "platform/draw/Painter.h"

#include <SDL.h>
#include <gmock/gmock.h>

#include "platform/core/Error.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Material.h"
#include "platform/draw/Sprite.h"
#include "platform/system/Files.h"

namespace ombrik {
namespace {

// Compares colours, allowing for errors of rounding.
MATCHER_P(Looks, text, std::string("looks like ") + std::string(text)) {
    // The tolerance of 0.02 is about 5 steps of 255. Alpha isn't compared.
    const Color wanted = Color::FromText(text);
    const auto isNear = [](float a, float b) { return std::abs(a - b) < 0.02f; };
    *result_listener << arg.ToText(false);
    return isNear(arg.R, wanted.R) && isNear(arg.G, wanted.G) && isNear(arg.B, wanted.B);
}

// The lower half is red, the upper half blue, with a margin of two pixels.
constexpr auto Flag =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="20" data-pixels-per-unit="10"
    data-pivot="0.5 0" data-border="4 4 4 4">
    <rect x="2" y="2" width="16" height="8" fill="#0000ff"/>
    <rect x="2" y="10" width="16" height="8" fill="#ff0000"/>
</svg>)";

class PainterTest : public testing::Test {
protected:
    PainterTest() { Display::Open({.Width = 100, .Height = 100, .IsHeadless = true}); }
    // DisplayTest expects a closed display, so none may be left open.
    ~PainterTest() override { Display::Close(); }

    template <class Draw>
    static Bitmap Frame(Draw draw) {
        draw(Display::BeginFrame(Color::FromText("#ffffff")));
        Display::EndFrame();
        return Display::LastFrame();
    }

    const std::unique_ptr<Sprite> _flag = Sprite::FromSvg(Flag);
};

TEST_F(PainterTest, ASpriteFillsItsAreaWithTheOriginBelow) {
    const Bitmap frame = Frame([&](Painter& painter) {
        // Twice the size of the picture, so the margin is 4 wide, red runs from 14 to 30 and blue
        // from 30 to 46, counted upwards.
        painter.DrawSprite(*_flag, {10, 10, 40, 40}, {});
        // Tinted black, both halves look alike, and half alpha over white gives #808080.
        painter.DrawSprite(*_flag, {60, 10, 20, 20}, {}, {.Tint = {0, 0, 0, 0.5f}, .IsFlippedY = true});
        // The turn about the sprite's own centre comes first, then the move. The other order would
        // swing the sprite around the origin of the frame.
        painter.DrawSprite(*_flag, {-10, -10, 20, 20}, Affine::Moved({70, 70}) * Affine::Turned(90));
    });
    EXPECT_THAT(frame.At(30, 20), Looks("#ff0000"));
    EXPECT_THAT(frame.At(30, 40), Looks("#0000ff"));
    EXPECT_THAT(frame.At(11, 11), Looks("#ffffff"));  // the margin of the picture, scaled twice in width
    EXPECT_THAT(frame.At(70, 20), Looks("#808080"));
    EXPECT_THAT(frame.At(75, 70), Looks("#ff0000"));  // turned left: the lower half is on the right
    EXPECT_THAT(frame.At(65, 70), Looks("#0000ff"));
}

TEST_F(PainterTest, ASpriteIsStretchedToAnyShapeAndBeyondAnyScreen) {
    Bitmap frame = Frame([&](Painter& painter) { painter.DrawSprite(*_flag, {0, 0, 100, 20}, {}); });
    EXPECT_THAT(frame.At(85, 5), Looks("#ff0000"));
    EXPECT_THAT(frame.At(15, 15), Looks("#0000ff"));
    // The halves meet at -2950 + 6000 / 2 = 50, so the middle of the picture crosses the middle of
    // the frame.
    frame = Frame([&](Painter& painter) { painter.DrawSprite(*_flag, {-1000, -2950, 2000, 6000}, {}); });
    EXPECT_THAT(frame.At(10, 10), Looks("#ff0000"));
    EXPECT_THAT(frame.At(10, 90), Looks("#0000ff"));
}

TEST_F(PainterTest, SlicedBordersKeepTheirSize) {
    // The border of 4 isn't scaled, so the margin stays 2 wide and the point at 3 is already red.
    // Plain stretching by 5 would make the margin 10 wide and leave that point white.
    const Bitmap frame = Frame([&](Painter& painter) { painter.DrawSliced(*_flag, {0, 0, 100, 100}, {}); });
    EXPECT_THAT(frame.At(1, 50), Looks("#ffffff"));
    EXPECT_THAT(frame.At(3, 20), Looks("#ff0000"));
    EXPECT_THAT(frame.At(96, 80), Looks("#0000ff"));
}

TEST_F(PainterTest, MaterialsChangeHowASpriteLooks) {
    struct Case {
        const char* Name;
        std::function<void(MaterialProperties&)> Set;
        const char* Lower;
        const char* Upper;
        const char* Beside;
    };
    // Drawn at five times its size, the flag has red at (50, 30), blue at (50, 70) and its empty
    // margin at (6, 50), 4 pixels away from the colour. The greys follow the usual weights for
    // brightness: 0.299 * 255 is about 76, or 4c, for red and 0.114 * 255 about 29, or 1d, for
    // blue.
    const Case cases[] = {
        {"nothing known", [](auto& m) { m.SetFloat("_Sparkle", 3); }, "#ff0000", "#0000ff", "#ffffff"},
        {"grey", [](auto& m) { m.SetFloat("_GreyscaleBlend", 1); }, "#4c4c4c", "#1d1d1d", "#ffffff"},
        {"half white", [](auto& m) { m.SetFloat("_WhiteOverlayAmount", 0.5f); }, "#ff8080", "#8080ff",
         "#ffffff"},
        {"hit",
         [](auto& m) {
             m.SetColor("_HitEffectColor", {0, 1, 0, 1});
         },
         "#00ff00", "#00ff00", "#ffffff"},
        {"gone", [](auto& m) { m.SetFloat("_FadeAmount", 1); }, "#ffffff", "#ffffff", "#ffffff"},
        {"not yet fading", [](auto& m) { m.SetFloat("_FadeAmount", -0.1f); }, "#ff0000", "#0000ff",
         "#ffffff"},
        {"cut below", [](auto& m) { m.SetFloat("_ClipUvDown", 0.5f); }, "#ffffff", "#0000ff", "#ffffff"},
        {"moved", [](auto& m) { m.SetFloat("_OffsetUvY", 0.5f); }, "#0000ff", "#ff0000", "#ffffff"},
        {"outlined",
         [](auto& m) {
             m.SetColor("_OutlineColor", {0, 1, 0, 1});
             m.SetFloat("_OutlineWidth", 0.1f);
         },
         "#ff0000", "#0000ff", "#00ff00"},
        {"outlined without alpha",
         [](auto& m) {
             m.SetColor("_OutlineColor", {0, 1, 0, 1});
             m.SetFloat("_OutlineAlpha", 0);
         },
         "#ff0000", "#0000ff", "#ffffff"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Name);
        // New for each case, so that no setting reaches the next one. It has to outlive the call
        // of Frame, since the painter gets a pointer to it.
        MaterialProperties material;
        each.Set(material);
        const Bitmap frame = Frame([&](Painter& painter) {
            painter.DrawSprite(*_flag, {0, 0, 100, 100}, {}, {.Material = &material});
        });
        EXPECT_THAT(frame.At(50, 30), Looks(each.Lower));
        EXPECT_THAT(frame.At(50, 70), Looks(each.Upper));
        EXPECT_THAT(frame.At(6, 50), Looks(each.Beside));
    }
}

TEST_F(PainterTest, FillsShowAPartOfThePicture) {
    const auto isShown = [&](FillShape shape, float amount, int x, int y) {
        const Bitmap frame = Frame([&](Painter& painter) {
            painter.DrawSprite(*_flag, {0, 0, 100, 100}, {}, {.Fill = shape, .FillAmount = amount});
        });
        // Red and blue have no green and the white ground has full green, so little green means
        // that the picture is there.
        return frame.At(x, y).G < 0.5f;
    };
    EXPECT_TRUE(isShown(FillShape::FromLeft, 0.4f, 35, 50));
    EXPECT_FALSE(isShown(FillShape::FromLeft, 0.4f, 45, 50));
    EXPECT_TRUE(isShown(FillShape::FromTop, 0.4f, 50, 65));
    EXPECT_FALSE(isShown(FillShape::FromTop, 0.4f, 50, 55));
    // Round fills start at the top. Clockwise from there, (80, 60) is at about 72 degrees, within
    // 0.3 * 360 = 108, and (60, 20) at about 162.
    EXPECT_TRUE(isShown(FillShape::Clockwise, 0.3f, 80, 60));
    EXPECT_FALSE(isShown(FillShape::Clockwise, 0.3f, 60, 20));
    // The other way round, 0.7 is 252 degrees, which takes in (40, 20) at about 162 but not (80,
    // 60) at about 288.
    EXPECT_TRUE(isShown(FillShape::CounterClockwise, 0.7f, 40, 20));
    EXPECT_FALSE(isShown(FillShape::CounterClockwise, 0.7f, 80, 60));
    EXPECT_FALSE(isShown(FillShape::Clockwise, 0, 50, 80));
    EXPECT_TRUE(isShown(FillShape::Clockwise, 1, 48, 80));
}

TEST_F(PainterTest, ClipsNarrowEachOther) {
    const Bitmap frame = Frame([](Painter& painter) {
        painter.PushClip({20, 20, 60, 60});
        // Together with the outer clip this leaves 20 to 40 in both directions.
        painter.PushClip({0, 0, 40, 40});
        painter.DrawRect({0, 0, 100, 100}, {}, {0, 0, 0, 1});
        painter.PopClip();
        // Has nothing in common with the outer clip, which ends at 80, so no red may show, not
        // even at (95, 95).
        painter.PushClip({90, 90, 10, 10});
        painter.DrawRect({0, 0, 100, 100}, {}, {1, 0, 0, 1});
        painter.PopClip();
        painter.PopClip();
        EXPECT_THROW(painter.PopClip(), InvalidOperationError);
    });
    EXPECT_THAT(frame.At(20, 20), Looks("#000000"));
    EXPECT_THAT(frame.At(39, 39), Looks("#000000"));
    for (const int i : {19, 40, 95}) EXPECT_THAT(frame.At(i, i), Looks("#ffffff"));
    for (const int i : {10, 45}) {
        EXPECT_THAT(frame.At(30, i), Looks("#ffffff"));
        EXPECT_THAT(frame.At(i, 30), Looks("#ffffff"));
    }
}

TEST_F(PainterTest, LinesPassThroughAllPoints) {
    const Bitmap frame = Frame([](Painter& painter) {
        // The first point comes twice, which makes a segment without length or direction; the line
        // must come out as if it were there once.
        const std::vector<Vec2> points{{10, 10}, {10, 10}, {80, 10}, {80, 90}};
        painter.DrawLine(points, 4, 12, {1, 0, 0, 1}, {0, 0, 1, 1}, {});
    });
    // The width grows from 4 to 12 along the line. So a point 4 pixels beside it is still white
    // near the start, where half the width is a little over 2, but covered near the end, where it
    // is almost 6.
    EXPECT_THAT(frame.At(20, 10).R, testing::Gt(0.8f));
    EXPECT_THAT(frame.At(20, 14), Looks("#ffffff"));
    EXPECT_THAT(frame.At(84, 80).B, testing::Gt(0.8f));
    EXPECT_THAT(frame.At(84, 80).G, testing::Lt(0.1f));
}

TEST_F(PainterTest, NeighboursWithACommonEdgeLeaveNoSeam) {
    const Bitmap frame = Frame([](Painter& painter) {
        const Affine turned = Affine::Moved({50, 50}) * Affine::Turned(33);
        painter.DrawRect({-60, -60, 60, 120}, turned, {0, 0, 0, 0.5f});
        painter.DrawRect({0, -60, 60, 120}, turned, {0, 0, 0, 0.5f});
    });
    for (int y = 20; y < 80; ++y) {
        for (int x = 20; x < 80; ++x) ASSERT_THAT(frame.At(x, y), Looks("#808080")) << x << ", " << y;
    }
}

TEST_F(PainterTest, AFrameLooksTheSameWhateverWasShownBefore) {
    // In each frame one picture stands at each of these heights, the later ones over the others.
    const std::vector<std::vector<float>> frames{
        {10, 30, 50}, {10, 30, 50}, {10, 30, 50}, {10, 30, 51}, {10, 30, 52}, {10, 31, 52}, {10, 30, 52},
        {10, 30},     {10, 30},     {30},         {30, 10},     {30, 10, 60}, {},           {10},
        {11, 20, 33}, {12, 20, 33}, {13, 20, 33}, {14, 33, 20}, {15, 33, 33}, {16, 20, 33}};
    // The pictures are half transparent, so one that is drawn twice, left over from before or put
    // in the wrong order changes the colours.
    const auto draw = [&](const std::vector<float>& heights) {
        return Frame([&](Painter& painter) {
            for (const float height : heights) {
                painter.DrawSprite(*_flag, {height, height, 40, 40}, {}, {.Tint = {1, 1, 1, 0.5f}});
                painter.DrawRect({0, height, 9, 9}, {}, {0, 0, 0, 0.5f});
                painter.DrawSprite(
                    *_flag, {0, 0, 15, 15}, Affine::Moved({70, height}) * Affine::Turned(30),
                    {.Tint = {1, 0, 1, 0.7f}, .TopTint = Color{0, 1, 0, 1}, .Blend = Blend::Additive});
            }
        });
    };
    std::vector<Bitmap> shown;
    // All frames go to the same display one after the other: repeated, slightly moved, shortened,
    // reordered and empty ones.
    for (const auto& frame : frames) shown.push_back(draw(frame));
    for (std::size_t i = 0; i < frames.size(); ++i) {
        // The reference for each frame comes from a newly opened display, without the frames
        // before it. The pixels must be equal exactly, 100 * 4 values in each row.
        Display::Open({.Width = 100, .Height = 100, .IsHeadless = true});
        const Bitmap anew = draw(frames[i]);
        EXPECT_TRUE(std::equal(anew.Row(0), anew.Row(99) + 400, shown[i].Row(0))) << "frame " << i;
    }
}

TEST_F(PainterTest, AWindowShowsTheSameAsMemory) {
    const auto draw = [&] {
        MaterialProperties material;
        material.SetColor("_OutlineColor", {0, 1, 0, 1});
        material.SetFloat("_OutlineWidth", 0.05f);
        return Frame([&](Painter& painter) {
            // At some sizes, rounding moves corners of the outline outside of the picture.
            for (float size = 40; size < 90; ++size) {
                painter.DrawSprite(*_flag, {0, 0, size, size}, {}, {.Material = &material});
            }
            painter.DrawRect({0, 0, 100, 100}, {}, {});
            painter.PushClip({0, 0, 100, 90});
            painter.DrawSprite(*_flag, {3, 3, 90, 90}, {}, {.Material = &material});
            painter.DrawSliced(*_flag, {20, 20, 40, 10}, {}, {.Tint = {1, 1, 1, 0.5f}});
            painter.PopClip();
            // Lies above the clip that ended at 90. Two of the compared points are near its lower
            // and upper edges, where the mix of the two colours differs.
            painter.DrawRect({90, 90, 10, 10}, {}, {0, 0, 0, 1}, Color{1, 0, 0, 1});
        });
    };
    const Bitmap inMemory = draw();
    // The hints have to be set before the display opens, as SDL reads them when it starts its
    // video and makes the renderer. With these two, the window needs no screen.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "dummy");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "software");
    Display::Open({.Width = 100, .Height = 100});
    EXPECT_FALSE(Display::IsHeadless());
    const Bitmap inWindow = draw();
    // Only compares pixels away from edges, where the two renderers mix colours differently.
    for (const auto& [x, y] :
         {std::pair(50, 70), {50, 40}, {10, 50}, {2, 50}, {30, 25}, {95, 91}, {95, 98}}) {
        EXPECT_THAT(inWindow.At(x, y), Looks(inMemory.At(x, y).ToText(false))) << x << ", " << y;
    }
}

TEST(SpriteTest, KnowsItsPlaceInTheWorld) {
    const auto sprite = Sprite::FromSvg(Flag);
    // 20 pixels at 10 per unit make 2 units. The pivot in the middle of the lower edge puts the
    // left side at -1 and the bottom at 0, while the border stays in pixels.
    EXPECT_EQ(sprite->Bounds(), (Rect{-1, 0, 2, 2}));
    EXPECT_EQ(sprite->Border().Left, 4);
}

// Scenery stands side by side.
TEST(SpriteTest, APictureWithFewerPixelsHasNoGapsAtItsEdges) {
    const auto square = Sprite::FromSvg(
        R"(<svg xmlns="http://www.w3.org/2000/svg" data-detail="0.5" width="10" height="10"><rect width="10" height="10"/></svg>)");
    for (const auto& [width, height] : {std::pair(60, 66), {66, 60}}) {
        const Bitmap picture = square->Rasterize(width, height);
        // Asks the picture for its size, because with less detail it may have fewer pixels than
        // requested. The corners must be fully opaque, even where the two sides are scaled
        // differently.
        for (const int x : {0, picture.Width() - 1})
            for (const int y : {0, picture.Height() - 1}) EXPECT_EQ(picture.At(x, y).A, 1) << x << ", " << y;
    }
}

TEST(SpriteTest, WhatIsNoPictureIsAnErrorThatNamesTheFile) {
    EXPECT_THROW(Sprite::FromSvg("hello"), FormatError);
    try {
        Sprite::FromFile("nowhere/Nothing.svg");
        // Reached only if nothing was thrown.
        FAIL();
    } catch (const NotFoundError& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("nowhere/Nothing.svg"));
    }
    // Cut off after 200 characters, the picture lacks its closing tag.
    Files::Write("HalfWritten.svg", std::string_view(Flag).substr(0, 200));
    EXPECT_THROW(Sprite::FromFile((Files::DataFolder() / "HalfWritten.svg").string()), Error);
}

// Does without PainterTest, whose constructor would open a display.
TEST(DisplayTest, HasASizeButDrawsNothingWhileItIsClosed) {
    Display::SetSize(300, 200);
    EXPECT_EQ(Display::Size(), (Vec2{300, 200}));
    EXPECT_THROW(Display::BeginFrame({}), InvalidOperationError);
    EXPECT_THROW(Display::LastFrame(), InvalidOperationError);
}

}  // namespace
}  // namespace ombrik
