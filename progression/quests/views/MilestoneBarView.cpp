/*
 * Shows a track's XP as a bar with a slot per milestone. Setup does all the work and is called
 * again whenever something changes: it replaces the slots, then sets the bar and the states.
 * Milestones, slots and both callbacks share one index, so _milestones and _spawnedSlots must keep
 * the same length and order.
 */
#include "progression/quests/views/MilestoneBarView.h"

#include "framework/widgets/UIProgressBar.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"
#include "progression/quests/views/MilestoneSlotView.h"

namespace ombrik {

DESCRIBE(MilestoneBarView, (_progressBar, Optional), _slotPrefab, (_lastSlotPrefab, Optional), _slotsParent,
         _firstTooltipDelay, _claimAudioSource)

void MilestoneBarView::Setup(const std::vector<ActivityMilestone>& milestones, int currentXP, int maxXP,
                             std::function<bool(int)> isClaimed, std::function<void(int)> onMilestoneClaim) {
    _milestones = milestones;
    _isClaimed = std::move(isClaimed);
    _onMilestoneClaim = std::move(onMilestoneClaim);
    RebuildSlots();
    SetProgress(currentXP, maxXP);
    RefreshStates(currentXP);
    // Ends a tooltip routine left from an earlier Setup, which would otherwise open a tooltip on
    // the new slots.
    StopAllRoutines();
    if (Owner()->IsActiveInHierarchy()) StartRoutine(ShowFirstUnclaimedTooltip());
}

void MilestoneBarView::RebuildSlots() {
    for (const auto& slot : _slotsParent->GetComponentsInChildren<MilestoneSlotView>(true)) {
        // Hidden first, so old slots don't show beside the new ones whenever Destroy takes effect.
        slot->Owner()->SetActive(false);
        Destroy(slot->Owner());
    }
    _spawnedSlots.clear();
    const int count = static_cast<int>(_milestones.size());
    for (int i = 0; i < count; ++i) {
        const auto slot =
            Instantiate(i == count - 1 && _lastSlotPrefab ? _lastSlotPrefab : _slotPrefab, _slotsParent);
        slot->Owner()->SetActive(true);
        slot->Initialize(_milestones[i]);
        // The sound starts before the callback, since the claim can lead to a new Setup that
        // replaces this slot.
        slot->SetClaimAction([this, i] {
            _claimAudioSource->Play();
            _onMilestoneClaim(i);
        });
        slot->SetHideAllTooltipsAction([this] { HideAllTooltips(); });
        _spawnedSlots.push_back(slot);
    }
}

void MilestoneBarView::SetProgress(int currentXP, int maxXP) {
    if (!_progressBar) return;
    // 150 of 600 XP gives 0.25; dividing the ints would give 0. A maximum below 1 shows an empty
    // bar.
    _progressBar->SetProgress(maxXP < 1 ? 0 : static_cast<float>(currentXP) / static_cast<float>(maxXP));
}

void MilestoneBarView::RefreshStates(int currentXP) {
    for (int i = 0; i < static_cast<int>(_spawnedSlots.size()); ++i)
        _spawnedSlots[i]->SetState(currentXP >= _milestones[i].XPThreshold, _isClaimed(i));
}

Routine MilestoneBarView::ShowFirstUnclaimedTooltip() {
    co_await wait::Seconds(_firstTooltipDelay);
    for (int i = 0; i < static_cast<int>(_spawnedSlots.size()); ++i) {
        // Asked after the wait, so a milestone claimed meanwhile is skipped. The first one left
        // gets the tooltip, reached or not; if all are claimed, none opens.
        if (_isClaimed(i)) continue;
        _spawnedSlots[i]->ShowTooltip();
        co_return;
    }
}

void MilestoneBarView::HideAllTooltips() {
    for (const auto& slot : _spawnedSlots) slot->HideTooltip();
}

}  // namespace ombrik
