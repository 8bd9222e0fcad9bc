/*
 * Places the elements of a grid in rows of _constraintCount cells and animates how they are added,
 * removed and sorted. _showed pairs cells with the index of their element. A change stops the
 * running motions, renumbers these pairs and lets the cells glide to their new places; removing
 * and sorting also call for a delayed ShowWindow. The tweens carry the grid as their id, so the
 * next change can stop them all.
 */
#include "framework/widgets/ScrollGrid.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ScrollGrid, _constraintCount)

Vec2 ScrollGrid::ContentSize() const {
    // Rounds up: 7 elements in 3 columns need (7 + 2) / 3 = 3 rows, and no elements need none.
    const int rows = (Size() + _constraintCount - 1) / _constraintCount;
    const auto length = [](float cell, float spacing, int count) {
        // There is one gap fewer than cells: 3 cells of 100 with a spacing of 10 take 320. The
        // maximum keeps an empty grid from getting a negative gap.
        return cell * static_cast<float>(count) + spacing * static_cast<float>(std::max(count - 1, 0));
    };
    return {_padding.X + length(_cellSize.X, _spacing.X, _constraintCount) + _padding.X,
            _padding.Y + length(_cellSize.Y, _spacing.Y, rows) + _padding.Y};
}

// Gives the centre of the cell, with y going down from 0. With 3 columns, cells of 100, a spacing
// of 10 and no padding, index 4 is in column 1 and row 1, at (160, -160).
Vec2 ScrollGrid::GetPosition(int index) const {
    const int column = index % _constraintCount, row = index / _constraintCount;
    return {_padding.X + (_cellSize.X + _spacing.X) * static_cast<float>(column) + _cellSize.X / 2,
            -(_padding.Y + (_cellSize.Y + _spacing.Y) * static_cast<float>(row) + _cellSize.Y / 2)};
}

// A cell that waits for its appearance is shown now, since nothing else would do it.
void ScrollGrid::StopMoving() {
    // Ends glides, delayed appearances and a waiting ShowWindow alike.
    Tween::KillAll(this);
    for (const ScrollElement& element : _showed) element.Rect->Owner()->SetActive(true);
}

void ScrollGrid::Shift(int firstIndex, int by) {
    for (ScrollElement& element : _showed) {
        if (element.Index >= firstIndex) element.Index += by;
    }
}

Tween ScrollGrid::Glide(const Ref<RectTransform>& cell, int toIndex, float time) {
    return Tween::AnchoredMove(cell, GetPosition(toIndex), time).SetEase(Ease::OutQuad).SetId(this);
}

void ScrollGrid::GlideToPlaces(float time) {
    for (const ScrollElement& element : std::vector(_showed)) {
        // Filled again even if it doesn't move, since its index may have changed.
        FillCell(element.Rect, element.Index);
        if (Distance(element.Rect->AnchoredPosition(), GetPosition(element.Index)) > 1e-5f)
            Glide(element.Rect, element.Index, time);
    }
}

void ScrollGrid::ShowLater(const Ref<RectTransform>& cell, float time) {
    cell->Owner()->SetActive(false);
    const auto show = [this, cell] {
        if (IndexOf(cell) >= 0) cell->Owner()->SetActive(true);  // its element may have left the window
    };
    Tween::DelayedCall(time, show).SetId(this).BindTo(this);
}

// The new cell appears when the others have made room.
void ScrollGrid::Insert(int index, float time) {
    const Ref<RectTransform> cell = TakeCell();
    _showed.push_back({cell, index});
    FillCell(cell, index);
    cell->SetAnchoredPosition(GetPosition(index));
    ShowLater(cell, time);
}

void ScrollGrid::Release(int index) {
    if (const Ref<RectTransform> cell = TryGet(index)) {
        std::erase_if(_showed, [&cell](const ScrollElement& element) { return element.Rect == cell; });
        FreeCell(cell);
    }
}

void ScrollGrid::RemoveElement(int index, float time, bool updateGridSize) {
    if (updateGridSize) SetSize(Size() - 1);
    StopMoving();
    Release(index);
    // The removed element has no cell any more, so the others close up: after removing 3, the
    // elements 4 and 5 become 3 and 4.
    Shift(index, -1);
    GlideToPlaces(time);
    ShowWindowLater(time);
}

void ScrollGrid::AddElement(int index, float time, bool updateGridSize) {
    if (updateGridSize) {
        SetSize(Size() + 1);
        // The window is found anew for the grown grid before the index is checked against it.
        FindWindow();
    }
    if (!IsInWindow(index)) return Refresh();  // above the window it pushes all others on
    StopMoving();
    // Makes the index free before Insert uses it; otherwise two cells would have the same one.
    Shift(index, 1);
    GlideToPlaces(time);
    Insert(index, time);
}

void ScrollGrid::RemoveAndAddElement(int removeIndex, int addIndex, float time) {
    // Only the content changes here: the cell is filled at once, hidden, and appears again after
    // `time`.
    if (removeIndex == addIndex) {
        const Ref<RectTransform> cell = TryGet(addIndex);
        if (!cell) return;
        FillCell(cell, addIndex);
        return ShowLater(cell, time);
    }
    StopMoving();
    Release(removeIndex);
    Shift(removeIndex + 1, -1);
    // `addIndex` counts from before the removal. Removing 2 and adding at 5 turns 3 and 4 into 2
    // and 3, and the new element gets 4, just before the one that was 5. Removing 5 and adding at
    // 2 needs no correction.
    if (removeIndex < addIndex) --addIndex;
    const bool comesIntoSight = IsInWindow(addIndex);
    if (comesIntoSight) Shift(addIndex, 1);
    GlideToPlaces(time);
    if (comesIntoSight) Insert(addIndex, time);
    ShowWindowLater(time);
}

// Cells of elements that leave the window are used for those that come into it.
void ScrollGrid::Sort(const std::vector<SortElement>& sortedElements, float time) {
    StopMoving();
    std::unordered_map<int, int> newIndexes;
    for (const SortElement& element : sortedElements) newIndexes[element.PreviousIndex] = element.NewIndex;

    // Empties _showed and goes through the old cells, so that only those that stay in the window
    // are put back.
    for (ScrollElement& element : std::exchange(_showed, {})) {
        const auto found = newIndexes.find(element.Index);
        // An element that the list doesn't mention keeps its index.
        if (found != newIndexes.end()) element.Index = found->second;
        if (IsInWindow(element.Index)) {
            _showed.push_back(element);
        } else {
            // Before FreeCell, because the copy starts from where this cell is now.
            FlyAway(*element.Rect, element.Index, time);
            FreeCell(element.Rect);
        }
    }
    for (const SortElement& element : sortedElements) {
        if (!IsInWindow(element.NewIndex) || IsShowed(element.NewIndex)) continue;
        const Ref<RectTransform> cell = TakeCell();
        _showed.push_back({cell, element.NewIndex});
        cell->Owner()->SetActive(true);
        // Starts at the element's old place, even outside the window, so that GlideToPlaces lets
        // it come in from there.
        cell->SetAnchoredPosition(GetPosition(element.PreviousIndex));
    }
    GlideToPlaces(time);
    ShowWindowLater(time);
}

// Shows where the element goes, by a cell that exists only for this movement.
void ScrollGrid::FlyAway(const RectTransform& cell, int newIndex, float time) {
    const Ref<RectTransform> copy = SpawnCell();
    const auto destroy = [copy] { Destroy(copy->Owner()); };
    copy->Owner()->SetActive(true);
    copy->SetAnchoredPosition(cell.AnchoredPosition());
    FillCell(copy, newIndex);
    // Destroys the copy also when StopMoving ends the flight early; it isn't in _showed, so
    // nothing else here would remove it.
    Glide(copy, newIndex, time).OnComplete(destroy).OnKill(destroy);
}

// Waits until the glides are over, then lets ShowWindow bring the cells in line with the window.
void ScrollGrid::ShowWindowLater(float time) {
    Tween::DelayedCall(time, [this] { ShowWindow(); }).SetId(this).BindTo(this);
}

}  // namespace ombrik
