#pragma once

#include "framework/widgets/ScrollLayout.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// A long grid, filled row by row. Its cells glide when elements come, go or change places. `time` is how long
// that takes, in seconds; another change in the meantime goes on from where the cells are.
class ScrollGrid : public ScrollLayout {
    DESCRIBED_CLASS(ScrollGrid, ScrollLayout)

public:
    struct SortElement {
        int PreviousIndex;
        int NewIndex;
    };

    void RemoveElement(int index, float time, bool updateGridSize);
    void AddElement(int index, float time, bool updateGridSize);
    // Moves one element. The second index counts with the element still at its old place.
    void RemoveAndAddElement(int removeIndex, int addIndex, float time);
    // Moves many elements at once. The list names those that leave the visible part or come into it.
    void Sort(const std::vector<SortElement>& sortedElements, float time);

    Vec2 GetPosition(int index) const override;

protected:
    int ElementsPerLine() const override { return _constraintCount; }
    int LastLine() const override { return Size() / _constraintCount; }
    Vec2 ContentSize() const override;

private:
    void StopMoving();
    void Shift(int firstIndex, int by);  // of the cells from this index on
    void Release(int index);
    void Insert(int index, float time);
    void FlyAway(const RectTransform& cell, int newIndex, float time);
    Tween Glide(const Ref<RectTransform>& cell, int toIndex, float time);
    void GlideToPlaces(float time);
    void ShowLater(const Ref<RectTransform>& cell, float time);
    void ShowWindowLater(float time);

    int _constraintCount = 1;  // columns
};

}  // namespace ombrik
