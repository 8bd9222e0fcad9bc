/*
 * Fills scrolling grids with numbered texts and checks which elements have cells, and in what
 * order, after scrolling, resizing and animated changes. The texts live in _data, which the grid
 * reads through a callback by index, so a test changes _data first and then tells the grid what
 * happened. Seen reads the result back from the scene by the places of the active cells, not from
 * the grid's own records.
 */
#include "framework/widgets/ScrollGrid.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <map>

#include "framework/widgets/ScrollVerticalLayout.h"
#include "platform/scene/Engine.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

// A grid with three columns of cells of 100 x 50, 10 apart, in a view with a height of 170: three rows.
class ScrollGridTest : public testing::Test {
protected:
    ScrollGridTest() {
        Engine::Reset();
        _view = MakeObject(R"({
            "rect": "320x170", "ScrollRect": {},
            "ScrollGrid": {"cellSize": [100, 50], "spacing": [10, 10], "constraintCount": 3, "toShow": [8, 8]},
            "children": [{"name": "Content", "rect": "top 320x100 pivot 0.5,1"}]
        })");
        _grid = _view->GetComponent<ScrollGrid>();
    }
    ~ScrollGridTest() override { Engine::Reset(); }

    // Appends to _data and hands the grid two callbacks, one that makes a cell and one that writes
    // the text for an index. An index outside of _data throws in at().
    void Fill(int size) {
        for (int i = 0; i < size; ++i) _data.push_back(std::to_string(i));
        _grid->Initialize<Text>(
            size,
            [this](Ref<SceneObject> parent) {
                ++_spawned;
                return SceneObject::Create("Cell", parent)->AddComponent<Text>();
            },
            [this](Text& cell, int index) { cell.SetText(_data.at(index)); });
    }
    // Position 1 is the top and 0 the bottom. The step gives the grid a frame to follow.
    void ScrollTo(float position) {
        _view->GetComponent<ScrollRect>()->SetVerticalNormalizedPosition(position);
        Engine::Step(0.01);
    }
    // The visible texts with their places, in order.
    std::vector<std::string> Seen() const {
        // The key is the negated Y and then X, so the map sorts from top to bottom and from left
        // to right. Two active cells at one place make emplace fail, and with it the test.
        std::map<std::pair<float, float>, std::string> places;
        for (const auto& child : _grid->ScrollRect()->Content()->Owner()->Children()) {
            if (!child->IsActive()) continue;
            const Vec2 place = child->GetComponent<RectTransform>()->AnchoredPosition();
            EXPECT_TRUE(
                places.emplace(std::pair(-place.Y, place.X), child->GetComponent<Text>()->GetText()).second);
        }
        std::vector<std::string> texts;
        for (const auto& [place, text] : places) texts.push_back(text);
        return texts;
    }
    static std::vector<std::string> Range(int first, int last) {
        std::vector<std::string> texts;
        for (int i = first; i <= last; ++i) texts.push_back(std::to_string(i));
        return texts;
    }
    // Runs a change with a duration of 0.1 to its end: one step stops halfway, the next goes past
    // the end at 0.11, and the last adds a frame after it.
    void Change(const std::function<void()>& change) {
        change();
        Engine::Step(0.05);
        Engine::Step(0.06);
        Engine::Step(0.01);
    }

    Ref<SceneObject> _view;
    Ref<ScrollGrid> _grid;
    std::vector<std::string> _data;
    int _spawned = 0;
};

TEST_F(ScrollGridTest, OnlyTheElementsAroundTheMiddleRowHaveCells) {
    Fill(1000);
    // 1000 elements in threes need 334 rows of 50 with gaps of 10, hence 20030.
    EXPECT_EQ(_grid->ScrollRect()->Content()->Size(), (Vec2{320, 334 * 60 - 10}));
    // Element 4 is in the second row and column; its middle is 110 + 50 from the left and 60 + 25
    // from the top.
    EXPECT_EQ(_grid->GetPosition(4), (Vec2{160, -85}));
    // At the top the middle element is 1. Eight on each side would be -7 to 9, cut off at 0.
    EXPECT_EQ(Seen(), Range(0, 9));
    ScrollTo(0.5f);  // the middle row of 333 is 166.5, rounded to the even 166; its middle element is 499
    EXPECT_EQ(Seen(), Range(491, 507));
    ScrollTo(0);
    // The last row is 333 and its middle element would be 1000, so the window from 992 to 1008
    // ends at 999.
    EXPECT_EQ(Seen(), Range(992, 999));
    // 8 + 1 + 8 cells are the most that were needed at once; scrolling reuses them.
    EXPECT_EQ(_spawned, 17);
}

TEST_F(ScrollGridTest, RowsThatComeIntoSightWhenTheDeviceIsTurnedAreFilled) {
    _view = MakeObject(R"({
        "rect": "320x170", "ScrollRect": {},
        "ScrollGrid": {"cellSize": [100, 50], "spacing": [10, 10], "constraintCount": 3},
        "children": [{"name": "Content", "rect": "top 320x100 pivot 0.5,1"}]
    })");
    _grid = _view->GetComponent<ScrollGrid>();
    Fill(60);
    RectTransform::Of(*_view)->SetSize({320, 600});
    Engine::Step(0.01);
    // Ten rows of 60 fit into 600, with three cells each.
    EXPECT_GE(Seen().size(), 30u);
}

TEST_F(ScrollGridTest, AHiddenGridComesBackWhenItIsRebuilt) {
    Fill(9);
    _grid->HideAll();
    Engine::Step(0.01);
    // An empty range, as the last index is below the first.
    EXPECT_EQ(Seen(), Range(0, -1));
    _grid->Rebuild();
    EXPECT_EQ(Seen(), Range(0, 8));
}

TEST_F(ScrollGridTest, CellsGlideWhenElementsComeAndGo) {
    Fill(9);
    Change([&] {
        _data.erase(_data.begin() + 1);
        _grid->RemoveElement(1, 0.1f, true);
    });
    EXPECT_THAT(Seen(), ElementsAre("0", "2", "3", "4", "5", "6", "7", "8"));
    Change([&] {
        _data.insert(_data.begin() + 2, "new");
        _grid->AddElement(2, 0.1f, true);
    });
    EXPECT_THAT(Seen(), ElementsAre("0", "2", "new", "3", "4", "5", "6", "7", "8"));
    Change([&] {  // "3" goes before "7"
        std::rotate(_data.begin() + 3, _data.begin() + 4, _data.begin() + 7);
        // The target 7 counts as before the removal, where "7" has that index; afterwards "3"
        // stands at 6.
        _grid->RemoveAndAddElement(3, 7, 0.1f);
    });
    EXPECT_THAT(Seen(), ElementsAre("0", "2", "new", "4", "5", "6", "3", "7", "8"));
}

TEST_F(ScrollGridTest, AnElementThatComesAboveTheWindowPushesTheOthersOn) {
    Fill(301);
    ScrollTo(0.5f);
    EXPECT_EQ(Seen(), Range(143, 159));
    Change([&] {
        _data.insert(_data.begin(), "new");
        _grid->AddElement(0, 0.1f, true);
    });
    // There are still 101 rows, so the window stays at the indices 143 to 159, but each index now
    // holds the text of the one before.
    EXPECT_EQ(Seen(), Range(142, 158));
}

TEST_F(ScrollGridTest, AnotherChangeGoesOnFromWhereTheCellsAre) {
    Fill(6);
    _data.insert(_data.begin(), "new");
    _grid->AddElement(0, 0.1f, true);
    Engine::Step(0.05);
    Change([&] {
        _data.erase(_data.begin() + 3);
        // Comes halfway through the addition. With "new" in front, index 3 is "2".
        _grid->RemoveElement(3, 0.1f, true);
    });
    EXPECT_THAT(Seen(), ElementsAre("new", "0", "1", "3", "4", "5"));
}

TEST_F(ScrollGridTest, ScrollingDuringAChangeLeavesNoCellAtTheWrongPlace) {
    Fill(300);
    _data.insert(_data.begin(), "new");
    _grid->AddElement(0, 0.1f, true);
    Engine::Step(0.05);
    ScrollTo(0.5f);
    const auto seen = Seen();
    EXPECT_EQ(seen.size(), 17);
    Engine::Step(0.1);
    Engine::Step(0.01);
    // The rest of the interrupted animation must not move or hide any of the cells that the
    // scrolling put in place.
    EXPECT_EQ(Seen(), seen);
}

TEST_F(ScrollGridTest, SortingMovesElementsThroughTheWindow) {
    Fill(30);
    Change([&] {  // the other way round
        std::vector<ScrollGrid::SortElement> sorted;
        // Pairs of the old and the new index. The window covers the indices 0 to 9, so its cells
        // leave it and 20 to 29 come in.
        for (int i = 0; i < 30; ++i) sorted.push_back({i, 29 - i});
        std::ranges::reverse(_data);
        _grid->Sort(sorted, 0.1f);
    });
    auto expected = Range(20, 29);
    std::ranges::reverse(expected);
    EXPECT_EQ(Seen(), expected);
}

TEST_F(ScrollGridTest, SortingAfterAnAdditionLeavesOneCellForEachElement) {
    Fill(30);
    Change([&] {
        _data.insert(_data.begin(), "new");
        _grid->AddElement(0, 0.1f, true);
    });
    Change([&] {  // the last element still has a cell, though it is outside of the view
        std::swap(_data[10], _data[5]);
        // Only the elements that move are listed. "9" was pushed to index 10 by the addition and
        // comes back to 5, while "4" goes out of the window.
        _grid->Sort({{10, 5}, {5, 10}}, 0.1f);
    });
    EXPECT_THAT(Seen(), ElementsAre("new", "0", "1", "2", "3", "9", "5", "6", "7", "8"));
}

TEST_F(ScrollGridTest, AListMayRunFromTheBottomUp) {
    const auto list = MakeObject(R"({
        "rect": "100x100", "ScrollRect": {},
        "ScrollVerticalLayout": {"cellSize": [100, 50], "spacing": [0, 10], "reverseOrder": true, "toShow": [0, 2]},
        "children": [{"name": "Content", "rect": "bottom 100x100 pivot 0.5,0"}]
    })")
                          ->GetComponent<ScrollVerticalLayout>();
    list->Initialize<RectTransform>(
        10,
        [](Ref<SceneObject> parent) {
            return SceneObject::Create("Cell", parent)->AddComponent<RectTransform>();
        },
        [](RectTransform&, int) {});
    // Element 0 is the lowest of ten, so nine rows of 60 lie above it, and 25 reaches its middle.
    EXPECT_EQ(list->GetPosition(0).Y, -(9 * 60 + 25));
    // Measured from below, the middle of element 2 is two rows and half a cell up.
    EXPECT_EQ(list->GetFillHeightFromBottom(2), 25 + 120);
    EXPECT_TRUE(list->IsShowed(0));
    list->ScrollRect()->SetVerticalNormalizedPosition(1);
    Engine::Step(0.01);
    EXPECT_TRUE(list->IsShowed(9));
    EXPECT_FALSE(list->IsShowed(0));
}

}  // namespace
}  // namespace ombrik
