/*
 * Checks how TextLayout breaks, measures, cuts and draws marked-up text, and how it finds links
 * and carets in it. Many tests compare the width of one layout with that of another, so they need
 * no measures of the font. Tests that draw first open a headless display and then draw between
 * BeginFrame and EndFrame. The last two judge the picture by counting its pixels of one colour.
 */
#include "platform/draw/TextLayout.h"

#include <gmock/gmock.h>

#include "platform/content/Assets.h"
#include "platform/data/Type.h"
#include "platform/draw/Bitmap.h"
#include "platform/draw/Display.h"
#include "platform/draw/Material.h"
#include "platform/draw/Painter.h"

namespace ombrik {
namespace {

TEST(RichTextTest, TagsLeaveThePlainTextReadable) {
    // Tags may be closed in another order than they were opened. A sprite leaves no text, so the
    // blank before it stays, and upper case can lengthen the text, as ß becomes SS.
    const std::pair<const char*, const char*> cases[] = {
        {"<color=#FFFFFFFF>1.5K</color> <sprite=3>", "1.5K "},
        {"+{0} <sprite index=0>", "+{0} "},
        {"{0}<size=80%>s", "{0}s"},
        {"<font=\"NotoSans\" material=\"NotoSans-Outline\">Привет</font>", "Привет"},
        {"<uppercase>Straße</uppercase>: 2", "STRASSE: 2"},
        {"a<br>b", "a\nb"},
        {"<b><i>x</b></i>", "x"},
        // Only known tags are removed.
        {"a < b and <i>c</i> > d", "a < b and c > d"},
        {"<hello> <color=nocolor>x <size=big>y <<b>z", "<hello> <color=nocolor>x <size=big>y <z"},
        {"<", "<"},
        {"", ""},
    };
    for (const auto& [text, plain] : cases) EXPECT_EQ(TextLayout::PlainTextOf(text), plain) << text;
}

TEST(RichTextTest, TheEndOfATagLeavesTheOthersAlone) {
    const auto widthOf = [](const char* text) { return TextLayout(text, {.Size = 20}).Size().X; };
    // If the end of the colour also ended the size, the second H would have its plain size, and
    // the line would be 3 plain letters wide instead of 4.
    EXPECT_FLOAT_EQ(widthOf("<size=200%><color=red>H</color>H"), widthOf("<size=200%>HH"));
}

TEST(TextLayoutTest, BreaksLinesAtBlanksAndLongWordsAnywhere) {
    const TextStyle style{.Size = 20};
    // The width of the whole text on one line, so a part of 1 is an exact fit.
    const float width = TextLayout("wwww wwww", style).Size().X;
    const auto linesOf = [&](const char* text, float part) {
        return TextLayout(text, style, {width * part, TextLayout::Unlimited}).LineCount();
    };
    EXPECT_EQ(linesOf("wwww wwww", 1), 1);
    EXPECT_EQ(linesOf("wwww wwww", 0.8f), 2);
    // Blanks at the end of a line must not push anything onto a new one.
    EXPECT_EQ(linesOf("wwww wwww   ", 1), 1);
    EXPECT_EQ(linesOf("wwwwwwwwwwww", 0.8f), 2);
    // Three line breaks make four lines: the empty one in the middle and the one after the last
    // break count as well.
    EXPECT_EQ(linesOf("a\n\nb\n", 1), 4);
    EXPECT_EQ(linesOf("", 1), 1);
    // Even without any room a line takes one letter; otherwise the breaking would never come to an
    // end.
    EXPECT_EQ(linesOf("www", 0), 3);
    EXPECT_EQ(linesOf("\U0001F600e\u0301", 0), 2);  // an emoji, and a letter with an accent of its own
    // There is room for "wwww 99" but not for the percent sign. The number must move down with its
    // sign, which gives "wwww", "99 %" and "wwww"; parting them would need only two lines.
    const float beforePercent = TextLayout("wwww 99", style).Size().X + 1;
    EXPECT_EQ(TextLayout("wwww 99 % wwww", style, {beforePercent, TextLayout::Unlimited}).LineCount(), 3);
}

TEST(TextLayoutTest, TheLastWordHasCompany) {
    const auto widthOf = [](const char* text, float area = TextLayout::Unlimited) {
        return TextLayout(text, {.Size = 40}, {area, TextLayout::Unlimited}).Size().X;
    };
    const float line = widthOf("One two three four");
    // Filling the first line would leave "five" alone below it. Instead "four" moves down too, so
    // the widest line is "One two three".
    EXPECT_NEAR(widthOf("One two three four five", line), widthOf("One two three"), 0.1f);
    // The rule holds for the end of each paragraph, not just for the end of the text.
    EXPECT_NEAR(widthOf("One two three four five\nsix", line), widthOf("One two three"), 0.1f);
    // Unless the last line became the longer one.
    EXPECT_NEAR(widthOf("One two three", widthOf("two three")), widthOf("One two"), 0.1f);
}

TEST(TextLayoutTest, JapaneseLinesEndBetweenPhrases) {
    const auto widthOf = [](const char* text, float area = TextLayout::Unlimited) {
        return TextLayout(text, {.Size = 40}, {area, TextLayout::Unlimited}).Size().X;
    };
    // Five letters would fit, but the line ends after the particle が. The second line with its
    // four letters is then the widest.
    EXPECT_NEAR(widthOf("ギアがスピナー", widthOf("ギアがスピ")), widthOf("スピナー"), 0.1f);
    EXPECT_NEAR(widthOf("スピナー", widthOf("スピナ")), widthOf("スピ"), 0.1f);  // ー never begins a line
}

TEST(TextLayoutTest, ArabicLettersStayJoinedAcrossTags) {
    const auto widthOf = [](const char* text) { return TextLayout(text, {.Size = 40}).Size().X; };
    // Arabic letters change their form and width with their neighbours, so equal widths show that
    // the tag did not part them.
    EXPECT_NEAR(widthOf("س<color=red>لا</color>م"), widthOf("سلام"), 0.1f);
    // The vowel mark belongs to the letter before it, whether it stands before the tag or inside
    // it.
    for (const char* marked : {"سَ<color=red>لا</color>م", "س<color=red>َلا</color>م"})
        EXPECT_NEAR(widthOf(marked), widthOf("سَلام"), 0.1f) << marked;
    EXPECT_GT(std::abs(widthOf("س<br>لا<br>م") - widthOf("سلام")), 1);
}

TEST(TextLayoutTest, StrangeSizesAndLettersAreHarmless) {
    Display::Open({.Width = 200, .Height = 200, .IsHeadless = true});
    // Besides sizes that are zero, negative, huge or no number at all, there are bytes that are
    // not valid UTF-8 and an emoji cut off after two of its four bytes.
    for (const char* text :
         {"<size=0>a</size>b", "<size=-20>abc", "<size=1000000000>a", "<size=9999>a", "<size=nan>a",
          "<size=inf>a", "<size=0%>a", "<sprite=999999>", "\xff\xfe", "\xF0\x9F"}) {
        for (const bool isAutomatic : {false, true}) {
            const TextLayout layout(
                text, {.Size = 20, .Overflow = TextOverflow::Ellipsis, .IsSizeAutomatic = isAutomatic},
                {100, 30});
            EXPECT_NO_THROW(layout.Draw(Display::BeginFrame({}), Affine())) << text;
            Display::EndFrame();
            // These comparisons are also false for NaN, so a size that is not a number fails here.
            EXPECT_TRUE(layout.Size().X >= 0 && layout.Size().X < 1e6f && layout.Size().Y < 1e6f) << text;
        }
    }
    Display::Close();
}

TEST(TextLayoutTest, FindsTheSizeAtWhichTheTextFits) {
    const TextStyle style{.IsSizeAutomatic = true, .MinimumSize = 10, .MaximumSize = 40};
    EXPECT_EQ(TextLayout("Play", style, {400, 100}).FontSize(), 40);
    const TextLayout tight("Play the game of gears", style, {100, 60});
    EXPECT_GT(tight.FontSize(), 12);
    EXPECT_LT(tight.FontSize(), 30);
    EXPECT_LE(tight.Size().Y, 60.1f);
    // Nothing fits into this area, but the size does not fall below the minimum.
    EXPECT_EQ(TextLayout("Play the game of gears", style, {5, 5}).FontSize(), 10);
}

TEST(TextLayoutTest, CutsWhatDoesNotFit) {
    const TextStyle style{.Size = 20, .Overflow = TextOverflow::Ellipsis, .IsWrapped = false};
    const TextLayout cut("A long text in a short place", style, {100, 30});
    EXPECT_TRUE(cut.IsCut());
    EXPECT_LE(cut.Size().X, 100.1f);
    // The cut must not take away much more than necessary: at least 70 of the 100 units stay in
    // use.
    EXPECT_GT(cut.Size().X, 70);
    EXPECT_FALSE(TextLayout("Short", style, {100, 30}).IsCut());
}

TEST(TextLayoutTest, FindsLinksAndCarets) {
    TextStyle style{.Size = 20};
    const TextLayout links("Read the <link=\"terms\">terms</link>", style);
    const float height = links.Size().Y / 2;
    // Five units from the right end lies the last word, which is the link; five units from the
    // left lies "Read".
    EXPECT_EQ(links.LinkAt({links.Size().X - 5, height}), "terms");
    EXPECT_EQ(links.LinkAt({5, height}), "");
    EXPECT_EQ(links.LinkAt({links.Size().X - 5, -50}), "");

    // Without markup the "<c" below is ordinary text and keeps its places.
    style.IsRich = false;
    const TextLayout typed("äb<c \nd", style);  // the first letter consists of two bytes
    EXPECT_EQ(typed.LineCount(), 2);
    EXPECT_EQ(typed.CaretAt(0).X, 0);
    // Places are byte offsets. The ä takes bytes 0 and 1, so 1 is inside a letter and is left out;
    // 6 is the line break and 7 the d after it.
    for (const int place : {0, 2, 3, 4, 5, 6, 7}) {
        EXPECT_EQ(typed.PlaceAt(typed.CaretAt(place) + Vec2{0, 1}), place);
    }
    EXPECT_GT(typed.CaretAt(6).X, typed.CaretAt(5).X);  // a space at the end has a width, too
    // Y grows upwards, so the second line has the smaller value.
    EXPECT_LT(typed.CaretAt(7).Y, typed.CaretAt(6).Y);
}

TEST(TextLayoutTest, HebrewRunsFromTheRight) {
    const TextLayout text("שלום", {.Size = 20, .IsRich = false, .IsRightToLeft = true});
    EXPECT_FLOAT_EQ(text.CaretAt(0).X, text.Size().X);
    // Each of the four letters takes two bytes, so 8 is the end of the text, at the left edge.
    EXPECT_NEAR(text.CaretAt(8).X, 0, 0.01f);
    // The direction is not given here but follows from the letters. Both lines, which start at
    // bytes 0 and 9, begin at the right edge of the 500 units.
    const TextLayout lines("שלום\nש", {.Size = 20, .IsRich = false}, {500, 100});
    EXPECT_FLOAT_EQ(lines.CaretAt(9).X, lines.CaretAt(0).X);
    EXPECT_FLOAT_EQ(lines.CaretAt(0).X, 500);
    // The first word stands on the right, so the link is found there and not at the left edge.
    const TextLayout words("<link=\"first\">שלום</link> עולם", {.Size = 20});
    EXPECT_EQ(words.LinkAt({words.Size().X - 5, words.Size().Y / 2}), "first");
    EXPECT_EQ(words.LinkAt({5, words.Size().Y / 2}), "");
}

TEST(TextLayoutTest, ASignStandsBeforeItsNumberInEveryDirection) {
    for (const bool isRightToLeft : {false, true}) {
        const TextLayout text("+5", {.Size = 20, .IsRightToLeft = isRightToLeft});
        EXPECT_LT(text.CaretAt(0).X, text.CaretAt(1).X) << isRightToLeft;
    }
    // The three Arabic letters take bytes 0 to 5 and the blank byte 6. The sign, the digit and the
    // percent sign at 7, 8 and 9 must still run from left to right.
    const TextLayout percent("ضرر +5%", {.Size = 20});
    EXPECT_LT(percent.CaretAt(7).X, percent.CaretAt(8).X);
    EXPECT_LT(percent.CaretAt(8).X, percent.CaretAt(9).X);
}

// The number of pixels with that colour.
int Count(const Bitmap& frame, Color color) {
    int count = 0;
    for (int y = 0; y < frame.Height(); ++y) {
        for (int x = 0; x < frame.Width(); ++x) count += frame.At(x, y) == color;
    }
    return count;
}

// When a card is turned over, its text is turned with it.
TEST(TextLayoutTest, SqueezesLettersWithTheirElement) {
    Display::Open({.Width = 200, .Height = 60, .IsHeadless = true});
    // Returns the pixels that stayed white; the ink is what is missing from the paper.
    const auto inkWith = [](float width) {
        Painter& painter = Display::BeginFrame({1, 1, 1, 1});
        TextLayout("IIII", {.Size = 40}).Draw(painter, Affine::Scaled(width, 1), {0, 0, 0, 1});
        Display::EndFrame();
        return Count(Display::LastFrame(), {1, 1, 1, 1});
    };
    const int paper = 200 * 60;
    // Letters that are squeezed to a quarter need clearly less ink. If full width gave 300 pixels,
    // fewer than 200 would be allowed here.
    EXPECT_LT(paper - inkWith(0.25f), (paper - inkWith(1)) * 2 / 3);
}

TEST(TextLayoutTest, DrawsLettersOverTheirOutlineAndShadow) {
    Display::Open({.Width = 120, .Height = 60, .IsHeadless = true});
    const auto material = Assets::Create<Material>();
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, white{};
    // Lays the text out anew each time, so that changes of the material show, and returns a copy
    // of the frame that later drawing does not touch.
    const auto draw = [&] {
        Painter& painter = Display::BeginFrame(white);
        TextLayout("<color=#FF0000>II</color>I", {.Size = 40, .Material = material})
            .Draw(painter, Affine::Moved({10, 5}), {0, 0, 0, 1});
        Display::EndFrame();
        return Display::LastFrame();
    };
    Bitmap frame = draw();
    EXPECT_GT(Count(frame, red), Count(frame, {0, 0, 0, 1}));
    EXPECT_EQ(Count(frame, green), 0);

    material->Properties.SetFloat("_OutlineWidth", 0.1f);
    material->Properties.SetColor("_OutlineColor", green);
    material->Properties.SetColor("_UnderlayColor", blue);
    material->Properties.SetFloat("_UnderlayOffsetY", -0.1f);
    // Counted in the old frame, before the outline: it must not cover any of the letters.
    const int letters = Count(frame, red);
    frame = draw();
    EXPECT_GT(Count(frame, green), 100);
    // The colour and offset of the shadow have no effect until its keyword is enabled.
    EXPECT_EQ(Count(frame, blue), 0);
    EXPECT_EQ(Count(frame, red), letters);

    material->EnableKeyword("UNDERLAY_ON");
    EXPECT_GT(Count(draw(), blue), 20);
    Assets::Destroy(material);
    Display::Close();
}

}  // namespace
}  // namespace ombrik
