/*
 * Checks how rows, columns, grids and aspect fitters place their children, using small object
 * trees built from JSON text. A test makes a tree, PlacesIn runs one engine step so that waiting
 * layout is done, and the rectangles it returns are compared with expected places. Tests then
 * change the same tree and measure again, so later numbers depend on earlier steps. The engine and
 * the pass counter outlive a single test, which is why the fixture resets them.
 */
#include "platform/ui/layout/Layout.h"

#include <gmock/gmock.h>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutElement.h"
#include "platform/ui/layout/LayoutGroup.h"
#include "tests/Content.h"

namespace ombrik {

// Gives all children the same width, and counts its passes.
class EvenRow : public HorizontalLayoutGroup {
    DESCRIBED_CLASS(EvenRow, HorizontalLayoutGroup)

public:
    static inline int Arrangements = 0;
    void Arrange(LayoutAxis axis) override {
        // The vertical pass goes to the base class uncounted, so laying out a row along both axes
        // adds 1 to the counter.
        if (axis == LayoutAxis::Vertical) return HorizontalLayoutGroup::Arrange(axis);
        ++Arrangements;
        const float width = Length(axis) / float(Children().size());
        float start = 0;
        for (const auto& child : Children()) Place(*child, axis, std::exchange(start, start + width), width);
    }
};
DESCRIBE(EvenRow)

namespace {

using testing::ElementsAre;

class LayoutTest : public testing::Test {
protected:
    LayoutTest() {
        Engine::Reset();
        EvenRow::Arrangements = 0;
    }
    ~LayoutTest() override { Engine::Reset(); }

    // The places of the children, seen from the upper left corner of their parent: x, y, width, height.
    static std::vector<Rect> PlacesIn(const Ref<SceneObject>& parent) {
        Engine::Step(0.02);
        const Rect outer = parent->GetComponent<RectTransform>()->WorldRect();
        std::vector<Rect> places;
        for (const auto& child : parent->Children()) {
            if (!child->IsActive()) continue;
            const Rect rect = child->GetComponent<RectTransform>()->WorldRect();
            // World Y grows upwards, but the result counts from the top: in a parent 100 high, a
            // child 40 high that stands on the bottom gets 100 - 40 = 60.
            const float top = outer.Y + outer.Height - rect.Y - rect.Height;
            places.push_back({rect.X - outer.X, top, rect.Width, rect.Height});
        }
        return places;
    }
};

// The widths 50 and 80, the padding of 20 and two gaps of 10 leave 400 - 170 = 230 for the child
// of open size. The child that ignores the layout takes no gap and stays centred at (400 - 10) / 2
// = 195.
TEST_F(LayoutTest, ARowGivesItsChildrenWhatTheyAskForAndSharesTheRest) {
    const auto row = MakeObject(R"({
        "rect": "400x100",
        "HorizontalLayoutGroup": {"spacing": 10, "padding": {"left": 20}, "childAlignment": "LowerRight"},
        "children": [
            {"rect": "50x40"},
            {"rect": "*x*"},
            {"rect": "50x40", "LayoutElement": {"preferredWidth": 80, "minWidth": 30, "flexibleHeight": 1}},
            {"rect": "10x10", "LayoutElement": {"ignoreLayout": true}}
        ]})");
    EXPECT_THAT(PlacesIn(row), ElementsAre(Rect{20, 60, 50, 40}, Rect{80, 0, 230, 100}, Rect{320, 0, 80, 100},
                                           Rect{195, 45, 10, 10}));

    const auto group = row->GetComponent<HorizontalLayoutGroup>();
    // Now nothing takes up the rest, so 50 + 10 + 80 = 140 moves to the right edge and starts at
    // 260, with the last child first.
    row->Child(1)->SetActive(false);
    group->SetReversed(true);
    EXPECT_THAT(PlacesIn(row),
                ElementsAre(Rect{350, 60, 50, 40}, Rect{260, 0, 80, 100}, Rect{195, 45, 10, 10}));

    // If there isn't enough room, elements shrink that can be smaller than they prefer.
    row->GetComponent<RectTransform>()->SetWidth(130);
    // Padding and gap leave 100 for children that want 130. The one with a minimum of 30 gives
    // way, from 80 to 50. It has index 1 because PlacesIn skips the inactive child.
    EXPECT_THAT(PlacesIn(row)[1], (Rect{20, 0, 50, 100}));
}

// One row passes through other sizes while a new one is put straight into the last state, and both
// must end alike. They would differ if a row took the sizes it once gave its children for the
// sizes they ask for.
TEST_F(LayoutTest, ARowComesOutTheSameWhateverItWasBefore) {
    for (const char* content : {
             R"({"rect": "600x100", "HorizontalLayoutGroup": {"expandWidth": true}, "children": [
                {"rect": "100x40"}, {"rect": "100x40"}, {"rect": "100x40", "active": false}]})",
             R"({"rect": "600x100", "HorizontalLayoutGroup": {}, "children": [
                {"rect": "100x40", "LayoutElement": {"flexibleWidth": 1}}, {"rect": "100x40"}, {"rect": "50x400"}]})",
         }) {
        const auto old = MakeObject(content), fresh = MakeObject(content);
        const auto change = [](const Ref<SceneObject>& row, Vec2 size) {
            RectTransform::Of(*row)->SetSize(size);
            row->Child(2)->SetActive(true);
        };
        PlacesIn(old);
        for (const Vec2 size : {Vec2{2000, 30}, Vec2{900, 500}}) {
            change(old, size);
            PlacesIn(old);
        }
        change(fresh, {900, 500});
        EXPECT_EQ(PlacesIn(old), PlacesIn(fresh));
        RectTransform::Of(*old->Child(1))->SetWidth(300);  // a size that the game sets is kept from then on
        EXPECT_GE(PlacesIn(old)[1].Width, 300);
    }
}

TEST_F(LayoutTest, AColumnWrapsItsTextsAndIsAsHighAsTheyNeed) {
    const auto column = MakeObject(R"({
        "rect": "top 200x10", "VerticalLayoutGroup": {"spacing": 5, "padding": 10},
        "ContentSizeFitter": {"vertical": "PreferredSize"},
        "children": [{"Text": {"text": "several words that need some lines", "size": 30}}, {"rect": "50x40"}]})");
    const auto places = PlacesIn(column);
    const auto rectangle = column->GetComponent<RectTransform>();
    // The width is 200 less 10 on both sides. Below, the padding, the gap and the other child add
    // 20 + 5 + 40 = 65 to the height of the text.
    EXPECT_EQ(places[0].Width, 180);
    EXPECT_GT(places[0].Height, 60);
    EXPECT_EQ(rectangle->Height(), places[0].Height + 65);
    EXPECT_EQ(rectangle->OffsetMax().Y, 0);  // attached to the upper edge

    column->GetComponentInChildren<Text>()->SetText("one");
    EXPECT_LT(PlacesIn(column)[0].Height, places[0].Height / 2);
    EXPECT_EQ(column->Child(1)->GetComponent<RectTransform>()->OffsetMin().Y, 10 - rectangle->Height());
}

TEST_F(LayoutTest, NothingIsSmallerThanItMayBe) {
    const auto row = MakeObject(R"({"rect": "300x50", "HorizontalLayoutGroup": {"expandWidth": false},
                                    "children": [{"rect": "10x10", "LayoutElement": {"minWidth": 40}}]})");
    EXPECT_EQ(PlacesIn(row)[0].Width, 40);
}

// The row has room for all words on one line. If the text asked for slightly less width than its
// line needs, the last word would wrap and the height would jump.
TEST_F(LayoutTest, ATextHasRoomForItsLineInWhatItAsksFor) {
    const auto row = MakeObject(
        R"({"rect": "2000x300", "HorizontalLayoutGroup": {}, "children": [{"Text": {"text": "", "size": 31}}]})");
    const auto text = row->GetComponentInChildren<Text>();
    std::string words = "W";
    const auto height = [&] {
        text->SetText(words);
        PlacesIn(row);
        return text->LayoutNow().Size().Y;
    };
    const float line = height();
    for (int i = 0; i < 20; ++i) {
        words += i % 2 ? " i" : " to";
        EXPECT_EQ(height(), line) << words;
    }
}

// Two cells and a gap take 90 of 100, so a third doesn't fit and centring leaves 5 at the left. A
// lone cell in the last row stays under the first column unless alignsLastRow centres it at (100 -
// 40) / 2 = 30.
TEST_F(LayoutTest, AGridFillsRowByRow) {
    const auto grid = MakeObject(R"({
        "rect": "100x100", "GridLayoutGroup": {"cellSize": [40, 20], "spacing": [10, 5], "childAlignment": "UpperCenter"},
        "children": [{"rect": "1x1"}, {"rect": "1x1"}, {"rect": "1x1"}]})");
    EXPECT_THAT(PlacesIn(grid), ElementsAre(Rect{5, 0, 40, 20}, Rect{55, 0, 40, 20}, Rect{5, 25, 40, 20}));
    EXPECT_EQ(Layout::SizeOf(*grid, LayoutAxis::Vertical).Preferred, 45);
    grid->GetComponent<GridLayoutGroup>()->SetColumns(1);
    EXPECT_THAT(PlacesIn(grid), ElementsAre(Rect{30, 0, 40, 20}, Rect{30, 25, 40, 20}, Rect{30, 50, 40, 20}));
    const auto centered = MakeObject(R"({
        "rect": "100x100", "GridLayoutGroup": {"cellSize": [40, 20], "spacing": [10, 5], "childAlignment": "UpperCenter", "alignsLastRow": true},
        "children": [{"rect": "1x1"}, {"rect": "1x1"}, {"rect": "1x1"}]})");
    EXPECT_THAT(PlacesIn(centered),
                ElementsAre(Rect{5, 0, 40, 20}, Rect{55, 0, 40, 20}, Rect{30, 25, 40, 20}));
}

TEST_F(LayoutTest, OnlyWhatHasChangedIsArranged) {
    const auto row = MakeObject(R"({"rect": "100x100", "EvenRow": {}, "children": [
        {"name": "Inner", "EvenRow": {}, "children": [{"rect": "1x1"}]}, {"rect": "1x1"}]})");
    const auto inner = row->FindBelow("Inner");
    EXPECT_EQ(PlacesIn(inner)[0].Width, 50);
    // One pass for each of the two rows; reading the counter also sets it back to 0.
    EXPECT_EQ(std::exchange(EvenRow::Arrangements, 0), 2);
    Engine::Step(0.02);
    row->SetPosition({7, 7, 0});
    Engine::Step(0.02);
    EXPECT_EQ(EvenRow::Arrangements, 0);

    SceneObject::Create("New", inner)->AddComponent<RectTransform>();
    EXPECT_EQ(PlacesIn(inner)[1].X, 25);
    EXPECT_EQ(std::exchange(EvenRow::Arrangements, 0), 2);

    // Happens at once, not at the end of the frame.
    row->GetComponent<RectTransform>()->SetWidth(200);
    // Rebuilding Inner has to take in the row above it: 200 / 2 = 100 for Inner, then 100 / 2 = 50
    // for its child. With its old width, the child would get 25.
    Layout::Rebuild(inner->GetComponent<RectTransform>());
    EXPECT_EQ(inner->Child(0)->GetComponent<RectTransform>()->Width(), 50);
}

TEST_F(LayoutTest, AnAspectIsKept) {
    const auto parent = MakeObject(R"({"rect": "200x100", "children": [
        {"rect": "9x9", "AspectRatioFitter": {"aspectRatio": 1, "mode": "FitInParent"}},
        {"AspectRatioFitter": {"aspectRatio": 1, "mode": "EnvelopeParent"}},
        {"rect": "50x1", "AspectRatioFitter": {"aspectRatio": 2}}]})");
    // In 200x100 the largest square that fits is 100 wide, and the smallest that covers it is 200
    // and sticks out 50 above and below. The third keeps its width and gets the height 50 / 2 =
    // 25.
    EXPECT_THAT(PlacesIn(parent),
                ElementsAre(Rect{50, 0, 100, 100}, Rect{0, -50, 200, 200}, Rect{75, 37.5f, 50, 25}));
    parent->GetComponent<RectTransform>()->SetHeight(50);
    EXPECT_EQ(PlacesIn(parent)[0].Width, 50);
    parent->GetComponent<RectTransform>()->SetSize({80, 300});
    EXPECT_EQ(PlacesIn(parent)[0].Width, 80) << "the device was turned";
}

}  // namespace
}  // namespace ombrik
