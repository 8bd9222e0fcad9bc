/*
 * Scrolls a view until a target stands at its top. TryScrollToTarget brings the layout up to date,
 * checks whether a movement is needed and possible, and then either finishes at once or animates
 * to the position that PositionBelowTop works out. Both ways end in the same closing step, which
 * calls onComplete and makes the view elastic again.
 */
#include "framework/widgets/ScrollRectExtensions.h"

#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

float ScrollRectExtensions::PositionBelowTop(const ScrollRect& scrollRect, float units) {
    const float hidden = scrollRect.Content()->Height() - scrollRect.Viewport()->Height();
    // With content 1000 high in a view of 400, 600 are hidden, so 150 units below the top give 1 -
    // 150 / 600 = 0.75. Content that fits stays at 1, the top, and avoids a division by zero.
    return hidden <= 0 ? 1 : 1 - Clamp01(units / hidden);
}

bool ScrollRectExtensions::TryScrollToTarget(const Ref<ScrollRect>& scrollRect,
                                             const Ref<RectTransform>& visibleArea,
                                             const Ref<RectTransform>& target,
                                             std::function<void()> onComplete, float offset, bool always) {
    if (!target) return false;
    // Comes before the view is clamped, since the closing step of an earlier scroll would make it
    // elastic again.
    Tween::CompleteAll(scrollRect);
    scrollRect->SetMovementType(MovementType::Clamped);
    // The heights and places read below must be those of the present content.
    Layout::Rebuild(scrollRect->Content());

    const auto arrive = [scrollRect, onComplete = std::move(onComplete)] {
        if (onComplete) onComplete();
        scrollRect->SetMovementType(MovementType::Elastic);
    };
    const bool isVisible = RectContainsAnother(*visibleArea, *target);
    const bool canScroll = scrollRect->Content()->Height() > scrollRect->Viewport()->Height();
    if ((isVisible && !always) || !canScroll) {
        arrive();
        return !isVisible || always;
    }
    // Places below the top are negative: a target at -250 with an offset of 100 lies 350 down.
    Tween::To(scrollRect, &ScrollRect::VerticalNormalizedPosition, &ScrollRect::SetVerticalNormalizedPosition,
              PositionBelowTop(*scrollRect, offset - target->AnchoredY()), 0.25f)
        .SetEase(Ease::InOutSine)
        .OnComplete(arrive);
    return true;
}

bool ScrollRectExtensions::RectContainsAnother(const RectTransform& a, const RectTransform& b) {
    const Rect outer = a.WorldRect(), inner = b.WorldRect();
    return inner.X >= outer.X && inner.Y >= outer.Y && inner.Max().X <= outer.Max().X &&
           inner.Max().Y <= outer.Max().Y;
}

}  // namespace ombrik
