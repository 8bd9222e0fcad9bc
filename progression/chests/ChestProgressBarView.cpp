/*
 * Moves the bar from the old percentage to the new one, and reveals the sign of an unlocked chest
 * only when the movement has ended.
 */
#include "progression/chests/ChestProgressBarView.h"

#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

DESCRIBE(ChestProgressBarView, _fillImage, _progressText, _animationDuration, _chestUnlockedElement)

void ChestProgressBarView::Show(const ChestProgressResult& result) {
    Owner()->SetActive(result.EarnedProgress > 0);
    if (result.EarnedProgress <= 0) return;
    _chestUnlockedElement->SetActive(false);
    ShowPercent(result.PreviousProgress);
    // A movement left from an earlier call would go on writing to the same bar.
    _change.Kill();
    _change = Tween::Value(result.PreviousProgress, result.NewProgress, _animationDuration,
                           [this](float percent) { ShowPercent(percent); });
    // `isAwarded` is copied because `result` may be gone by then.
    _change.SetDelay(0.5f).BindTo(this).OnComplete(
        [this, isAwarded = result.ChestAwarded] { _chestUnlockedElement->SetActive(isAwarded); });
}

void ChestProgressBarView::ShowPercent(float percent) {
    // The fill runs from 0 to 1, so 45 percent becomes 0.45.
    _fillImage->SetFillAmount(percent / 100);
    _progressText->SetText(Format("{0}%", RoundToInt(percent)));
}

}  // namespace ombrik
