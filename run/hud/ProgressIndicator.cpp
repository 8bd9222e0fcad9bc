/*
 * Shows how far the run has come: a bar that fills, a text, marks at special fights and an
 * optional arrow. The first frame spawns the marks and applies the current fight; later,
 * transitions apply the next one after a delay. Apply skips a fight it has already handled. Fill
 * and arrow change together in SetFill, while text and marks change together in ShowText.
 */
#include "run/hud/ProgressIndicator.h"

#include <set>

#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(ProgressIndicatorCheckpoint, _fill, (_currentIndicator, Optional))
DESCRIBE(ProgressIndicator, _backgroundImage, _fillImage, _progressText, _hardWaveIndicator,
         (_fillArrow, Optional), (_checkpointPrefab, Optional), (_finalCheckpointPrefab, Optional),
         _progressBarAnimationDelay, _progressBarDuration, _progressBarEase, _fillArrowCheckpointYOffset,
         _fillArrowFinalCheckpointYOffset)

void ProgressIndicatorCheckpoint::Show(bool isReached, bool isCurrent) {
    _fill->SetFillAmount(isReached ? 1 : 0);
    if (_currentIndicator) _currentIndicator->SetActive(isCurrent);
}

void ProgressIndicator::OnCreated() {
    _hardWaveIndicator->SetActive(false);
    // SetFill computes the arrow's height from this base each time, so the checkpoint offsets
    // don't add up.
    if (_fillArrow) _fillArrowBaseY = _fillArrow->LocalPosition().Y;
}

void ProgressIndicator::OnFirstFrame() {
    const auto bus = GetNotificationService();
    bus->Subscribe(NotificationGameplay::TransitionStarted, this, &ProgressIndicator::TransitionStarted);
    bus->Subscribe(NotificationGameplay::WaveStarted, this, &ProgressIndicator::WaveStarted);
    // Must come before Apply, which without a delay updates the checkpoints at once.
    SpawnCheckpoints();
    Apply(false);
    SetFill(0);
}

void ProgressIndicator::WaveStarted(NotificationEventData) {
    // exchange returns the old value, so only the first wave gets through; even then Apply does
    // nothing if the first frame has already handled this fight.
    if (!std::exchange(_hasHandledFirstWaveStarted, true)) Apply(false);
}

// The place on the bar where its fill ends, relative to the middle of the background.
float ProgressIndicator::XOf(float fill) const {
    const Rect area = _backgroundImage->Area();
    const bool isFromRight = _fillImage->Fill() == FillShape::FromRight;
    // With X = -200 and Width = 400, a fill of 0.25 ends at -100, or at 100 if the bar fills from
    // the right.
    return area.X + area.Width * (isFromRight ? 1 - fill : fill);
}

void ProgressIndicator::SpawnCheckpoints() {
    const auto progress = GameProgressManager::Instance();
    const int count = progress->FightCount(), last = count - 1;
    // Without fights there is no last one to mark, and the division below would be by zero.
    if (count == 0) return;
    const auto structures = progress->AllStructureIndices();
    // A set, so that a last fight with a structure gets one mark and not two.
    std::set<int> marked(structures.begin(), structures.end());
    marked.insert(last);
    for (const int fight : marked) {
        // Without a final prefab the last fight gets the ordinary one; with neither, it is
        // skipped.
        const auto& look =
            fight == last && _finalCheckpointPrefab ? _finalCheckpointPrefab : _checkpointPrefab;
        if (!look) continue;
        const auto checkpoint = Instantiate(look, _backgroundImage->Owner());
        const Vec3 place = checkpoint->Owner()->LocalPosition();
        // The mark stands where the fight ends: fight 4 of 10 is at 0.5, and the last one, 9, at
        // the end of the bar.
        const float x = XOf(static_cast<float>(fight + 1) / static_cast<float>(count));
        checkpoint->Owner()->SetLocalPosition({x, place.Y, place.Z});
        _checkpoints.emplace_back(fight, checkpoint);
    }
    // Later siblings are drawn over earlier ones, so this has to follow the spawning.
    if (_fillArrow) _fillArrow->SetAsLastSibling();
}

void ProgressIndicator::Apply(bool isDelayed) {
    const auto progress = GameProgressManager::Instance();
    // A second call for the same fight would throw the bar back to its start and play the
    // animation again. The initial -1 lets fight 0 pass.
    if (progress->FightIndex() == _lastAppliedFightIndex) return;
    _lastAppliedFightIndex = progress->FightIndex();
    const auto mode = CurrentMode();
    const auto module = mode->TryGetModuleOfType<IProgressIndicatorModeModule>();
    const auto [from, to] = module->GetProgressPercent();
    const float delay = isDelayed ? _progressBarAnimationDelay : 0;
    SetFill(from);
    // Two running tweens would both write the fill.
    _fillTween.Kill();
    _fillTween = Tween::Value(from, to, _progressBarDuration, [this](float fill) { SetFill(fill); });
    _fillTween.SetEase(_progressBarEase).SetDelay(delay).BindTo(this);
    _hardWaveIndicator->SetActive(progress->IsCurrentFightHard());
    if (delay <= 0) return ShowText(module->GetProgressText());
    // The text is taken now but shown when the bar begins to move, together with the marks.
    Tween::DelayedCall(delay, [this, text = module->GetProgressText()] { ShowText(text); })
        .SetRealTime()
        .BindTo(this);
}

void ProgressIndicator::ShowText(const std::string& text) {
    _progressText->SetText(text);
    UpdateCheckpoints();
}

void ProgressIndicator::UpdateCheckpoints() {
    const auto progress = GameProgressManager::Instance();
    const int current = progress->FightIndex();
    // Falls back to the base height unless the current fight has a checkpoint.
    _arrowOffset = 0;
    for (const auto& [fight, checkpoint] : _checkpoints) {
        // A mark fills as soon as its fight is the current one, not only when it is won.
        checkpoint->Show(current >= fight, current == fight);
        if (current == fight)
            _arrowOffset = fight == progress->FightCount() - 1 ? _fillArrowFinalCheckpointYOffset
                                                               : _fillArrowCheckpointYOffset;
    }
    // Leaves the fill as it is and only moves the arrow to its new height.
    SetFill(_fillImage->FillAmount());
}

void ProgressIndicator::SetFill(float fill) {
    _fillImage->SetFillAmount(fill);
    if (_fillArrow) _fillArrow->SetLocalPosition({XOf(fill), _fillArrowBaseY + _arrowOffset, 0});
}

}  // namespace ombrik
