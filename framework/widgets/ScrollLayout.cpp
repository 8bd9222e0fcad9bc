/*
 * Gives cells only to the elements near the visible part of a scroll view. Start stores the
 * callbacks, sizes the content, fills the pool and shows the first window. From then on LateUpdate
 * turns the scroll position into a line, and UpdateShowable calls ShowWindow when the line or the
 * reach has changed. Cells pass between _showed, where they have an index, and the free ones in
 * _hidden.
 */
#include "framework/widgets/ScrollLayout.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/ui/controls/ScrollRect.h"

namespace ombrik {

DESCRIBE(ScrollLayout, (_scrollRect, Optional), _cellSize, _spacing, _padding, _toShow, _preWarm)

void ScrollLayout::Start(int size, Spawner spawn, Setter set) {
    _spawnCell = std::move(spawn);
    _setCell = std::move(set);
    SetSize(size);
    const auto [before, after] = Reach();
    const int count = _preWarm > 0 ? _preWarm : before + after + 1;
    while (std::ssize(_hidden) < count) _hidden.push_back(SpawnCell());
    UpdateShowable(true);
}

void ScrollLayout::SetSize(int size) {
    _size = size;
    _scrollRect->Content()->SetSize(ContentSize());
}

// By default, the visible lines, of which two may be cut off, and one more below for the case that an element
// is removed.
std::array<int, 2> ScrollLayout::Reach() const {
    if (HasGivenReach()) return _toShow;
    // A view 300 high with lines of 100 gives 4 lines. With 3 columns that makes 1 before and 13
    // after the middle element, so 15 cells: 5 whole rows.
    const int lines = static_cast<int>(std::ceil(_scrollRect->Viewport()->Height() / LineHeight())) + 1;
    const int before = ElementsPerLine() / 2;
    return {before, (lines + 1) * ElementsPerLine() - 1 - before};
}

int ScrollLayout::LineAt(float fromStart) const {
    if (HasGivenReach()) return RoundToInt(fromStart * static_cast<float>(LastLine()));
    const float hidden = _scrollRect->Content()->Height() - _scrollRect->Viewport()->Height();
    return static_cast<int>(std::max(fromStart * hidden - _padding.Y, 0.0f) / LineHeight());
}

void ScrollLayout::LateUpdate() {
    // Before Start there is no setter, and so nothing to show.
    if (_setCell) UpdateShowable(false);
}

void ScrollLayout::UpdateShowable(bool force) {
    const float position = _scrollRect->VerticalNormalizedPosition();
    // The scroll position is 1 at the top, so it is turned round unless the list begins at the
    // bottom. Clamping keeps the line valid while the view is pulled past its ends.
    const float fromStart = Clamp(IsReversed() ? position : 1 - position, 0.0f, 1.0f);
    const int line = LineAt(fromStart);
    const std::array<int, 2> reach = Reach();  // can change with the size of the view
    if (!force && line == _currentLine && reach == _currentReach) return;
    _currentLine = line;
    _currentReach = reach;
    ShowWindow();
}

void ScrollLayout::FindWindow() {
    const int center = _currentLine * ElementsPerLine() + ElementsPerLine() / 2;
    const auto [before, after] = _currentReach;
    _startIndex = std::max(center - before, 0);
    // With no elements the end is -1, which leaves the window empty.
    _endIndex = std::min(center + after, _size - 1);
}

void ScrollLayout::ShowWindow() {
    if (_isHidden) return;
    FindWindow();
    // Cells that stay in the window keep their element and aren't filled again; the others move to
    // the back of the vector.
    const auto leaving = std::ranges::partition(
        _showed, [this](const ScrollElement& element) { return IsInWindow(element.Index); });
    std::vector<ScrollElement> left(leaving.begin(), leaving.end());  // reused at once for those that come in
    _showed.erase(leaving.begin(), leaving.end());
    for (int index = _startIndex; index <= _endIndex; ++index) {
        if (IsShowed(index)) continue;
        // With _preWarm the number of cells is fixed, so elements for which none is left go
        // without.
        if (left.empty() && _hidden.empty() && _preWarm > 0) break;
        Ref<RectTransform> cell;
        if (left.empty()) {
            cell = TakeCell();
        } else {
            cell = left.back().Rect;
            left.pop_back();
            // These cells bypass TakeCell, so a movement left from their old element has to be
            // stopped here, or it would go on over the new place.
            Tween::KillAll(cell);
        }
        // Listed before it is filled, so that a setter can already find the cell by its index.
        _showed.push_back({cell, index});
        cell->Owner()->SetActive(true);
        cell->SetAnchoredPosition(GetPosition(index));
        FillCell(cell, index);
    }
    for (const ScrollElement& element : left) FreeCell(element.Rect);
}

void ScrollLayout::HideAll() {
    _isHidden = true;
    for (const ScrollElement& element : _showed) FreeCell(element.Rect);
    _showed.clear();
}

void ScrollLayout::Rebuild() {
    HideAll();
    _isHidden = false;
    // Forced, because the line is often the same as before and the window would otherwise stay
    // empty.
    UpdateShowable(true);
}

void ScrollLayout::Refresh() {
    // Goes through a copy, so that the loop stays valid if a setter changes which cells are shown.
    for (const ScrollElement& element : std::vector(_showed)) FillCell(element.Rect, element.Index);
}

Ref<RectTransform> ScrollLayout::TryGet(int index) const {
    const auto found = std::ranges::find_if(
        _showed, [index](const ScrollElement& element) { return element.Index == index; });
    return found == _showed.end() ? nullptr : found->Rect;
}

int ScrollLayout::IndexOf(const Ref<RectTransform>& cell) const {
    const auto found =
        std::ranges::find_if(_showed, [&cell](const ScrollElement& element) { return element.Rect == cell; });
    return found == _showed.end() ? -1 : found->Index;
}

Ref<RectTransform> ScrollLayout::SpawnCell() const {
    const auto object = _spawnCell(_scrollRect->Content()->Owner());
    object->SetActive(false);
    const auto cell = object->GetComponent<RectTransform>();
    cell->SetAnchors({0, 1}, {0, 1});
    cell->SetPivot({0.5f, 0.5f});
    cell->SetSize(_cellSize);
    return cell;
}

Ref<RectTransform> ScrollLayout::TakeCell() {
    if (_hidden.empty()) return SpawnCell();
    const auto cell = _hidden.front();
    _hidden.erase(_hidden.begin());
    Tween::KillAll(cell);  // it may still be moving from its last use
    return cell;
}

void ScrollLayout::FreeCell(const Ref<RectTransform>& cell) {
    cell->Owner()->SetActive(false);
    _hidden.push_back(cell);
}

}  // namespace ombrik
