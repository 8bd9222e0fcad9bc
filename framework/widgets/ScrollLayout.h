#pragma once

#include <algorithm>
#include <array>
#include <functional>
#include <vector>

#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

class ScrollRect;

// Base of long lists: only the elements near the visible part of a scroll view have a cell, and scrolling
// hands cells on from one end to the other. The list owns the cells and their places; their user makes and
// fills them, and keeps the data by index:
//
//     _list->Initialize<QuestView>(
//         quests.size(), [this](Ref<SceneObject> parent) { return Instantiate(_questTemplate, parent); },
//         [this](QuestView& view, int index) { view.Show(_quests[index]); });
//
class ScrollLayout : public Component {
    DESCRIBED_CLASS(ScrollLayout, Component)

public:
    struct ScrollElement {
        Ref<RectTransform> Rect;
        int Index;
    };

    // Once. T is the component of the cells that is filled.
    template <class T>
    void Initialize(int size, std::function<Ref<T>(Ref<SceneObject> parent)> spawn,
                    std::function<void(T& cell, int index)> set) {
        Start(
            size, [spawn](Ref<SceneObject> parent) { return spawn(parent)->Owner(); },
            [set](SceneObject& cell, int index) { set(*cell.GetComponent<T>(), index); });
    }

    void Rebuild();          // after the data have changed as a whole
    void Refresh();          // fills the same cells again
    void HideAll();          // until the next Rebuild
    void SetSize(int size);  // the cells follow with the next scrolling or Rebuild
    int Size() const { return _size; }

    const std::vector<ScrollElement>& ScrollElements() const { return _showed; }  // with a cell, in no order
    // The same in order, by the component that is filled.
    template <class T>
    std::vector<Ref<T>> Views() const {
        auto cells = _showed;
        std::ranges::sort(cells, {}, &ScrollElement::Index);
        std::vector<Ref<T>> views;
        for (const ScrollElement& cell : cells)
            views.push_back(cell.Rect->Owner()->template GetComponent<T>());
        return views;
    }
    Ref<RectTransform> TryGet(int index) const;  // null when it has no cell
    bool IsShowed(int index) const { return bool(TryGet(index)); }
    int IndexOf(const Ref<RectTransform>& cell) const;  // -1 when it shows nothing
    // It may have a cell.
    bool IsInWindow(int index) const { return index >= _startIndex && index <= _endIndex; }
    virtual Vec2 GetPosition(int index) const = 0;  // of a cell's centre, from the top left corner
    Vec2 CellSize() const { return _cellSize; }
    const Ref<ombrik::ScrollRect>& ScrollRect() const { return _scrollRect; }

    // Hands the cells on to the elements that are near now; without `force` only when a new line has come.
    // Every frame does it, after the view has moved.
    void UpdateShowable(bool force);

    static constexpr int Order = 1;
    void LateUpdate() override;

protected:
    // A line is what lies side by side: one element of a list, one row of a grid.
    virtual int ElementsPerLine() const { return 1; }
    virtual int LastLine() const = 0;  // the current line when the content is scrolled to its end
    virtual Vec2 ContentSize() const = 0;
    virtual bool IsReversed() const { return false; }

    void FindWindow();
    void ShowWindow();

    Ref<RectTransform> SpawnCell() const;  // inactive
    Ref<RectTransform> TakeCell();         // a free one, or else a new one
    void FreeCell(const Ref<RectTransform>& cell);
    void FillCell(const Ref<RectTransform>& cell, int index) const { _setCell(*cell->Owner(), index); }

    std::vector<ScrollElement> _showed;

    Ref<ombrik::ScrollRect> _scrollRect;
    Vec2 _cellSize{100, 100};
    Vec2 _spacing{0, 0};
    Vec2 _padding{0, 0};  // at the sides, and above and below

private:
    using Spawner = std::function<Ref<SceneObject>(Ref<SceneObject> parent)>;
    using Setter = std::function<void(SceneObject& cell, int index)>;
    void Start(int size, Spawner spawn, Setter set);
    bool HasGivenReach() const { return _toShow[0] + _toShow[1] > 0; }
    std::array<int, 2> Reach() const;
    int LineAt(float fromStart) const;  // the first visible line; with `_toShow` the middle one with cells
    float LineHeight() const { return _cellSize.Y + _spacing.Y; }

    // How many elements before and after the middle one have a cell; by default only those in sight have one.
    std::array<int, 2> _toShow{};
    int _preWarm = 0;  // the number of cells; by default as many as these take

    Spawner _spawnCell;
    Setter _setCell;
    std::vector<Ref<RectTransform>> _hidden;  // free cells; the first is used next
    int _size = 0;
    bool _isHidden = false;
    int _currentLine = -1;
    std::array<int, 2> _currentReach{};
    int _startIndex = 0;
    int _endIndex = -1;
};

}  // namespace ombrik
