#pragma once

#include <functional>
#include <vector>

#include "common/names/ItemNames.h"
#include "items/flight/TabAttractors.h"
#include "progression/quests/ActivityTrackConfig.h"

namespace ombrik {

class AudioSource;
class MilestoneSlotView;
class UIProgressBar;

// The XP of a track as a bar, with a slot for each milestone. The XP of claimed quests flies here.
class MilestoneBarView : public TabElementAttractorBase {
    DESCRIBED_CLASS(MilestoneBarView, TabElementAttractorBase)

public:
    void Setup(const std::vector<ActivityMilestone>& milestones, int currentXP, int maxXP,
               std::function<bool(int)> isClaimed, std::function<void(int)> onMilestoneClaim);
    const std::vector<Ref<MilestoneSlotView>>& Slots() const { return _spawnedSlots; }

protected:
    std::vector<ItemNames> GetTargetedItems() const override { return {ItemNames::ActivityXP}; }

private:
    void RebuildSlots();
    void SetProgress(int currentXP, int maxXP);
    void RefreshStates(int currentXP);
    Routine ShowFirstUnclaimedTooltip();
    void HideAllTooltips();

    Ref<UIProgressBar> _progressBar;
    Ref<MilestoneSlotView> _slotPrefab, _lastSlotPrefab;
    Ref<SceneObject> _slotsParent;
    float _firstTooltipDelay = 0.5f;
    Ref<AudioSource> _claimAudioSource;  // not on the slot, which is replaced by the claim
    std::vector<Ref<MilestoneSlotView>> _spawnedSlots;
    std::vector<ActivityMilestone> _milestones;
    std::function<bool(int)> _isClaimed;
    std::function<void(int)> _onMilestoneClaim;
};

}  // namespace ombrik
