/*
 * Declares a milestone's slot on the bar and the tooltip with its rewards. The slot decides
 * nothing about XP or claims: it is told its state and passes taps on through the actions it was
 * given.
 */
#pragma once

#include <functional>

#include "items/views/ARewardView.h"
#include "progression/quests/ActivityTrackConfig.h"

namespace ombrik {

class Button;
class Text;

// Shows the rewards of a milestone.
class MilestoneRewardTooltip : public ARewardView {
    DESCRIBED_CLASS(MilestoneRewardTooltip, ARewardView)

public:
    void SetMilestone(const ActivityMilestone& milestone) { _milestone = milestone; }

protected:
    std::vector<std::shared_ptr<ItemDrop>> GetRewardViews() override;

private:
    // A copy, so the tooltip doesn't depend on the lifetime of the caller's list.
    ActivityMilestone _milestone;
};

DESCRIBED_ENUM(MilestoneSlotState, Locked, Claimable, Claimed)

// A milestone on the bar. A tap claims it, or shows its rewards if it isn't reached.
class MilestoneSlotView : public Component {
    DESCRIBED_CLASS(MilestoneSlotView, Component)

public:
    void Initialize(const ActivityMilestone& milestone);
    void SetState(bool isUnlocked, bool isClaimed);
    MilestoneSlotState State() const { return _currentState; }
    void ShowTooltip();
    void HideTooltip();
    void SetClaimAction(std::function<void()> action) { _onClaimAction = std::move(action); }
    void SetHideAllTooltipsAction(std::function<void()> action) { _hideAllTooltips = std::move(action); }

    void OnCreated() override;

private:
    Ref<Button> _button;
    // After SetState, only the one that fits the state is active.
    Ref<SceneObject> _lockedState, _claimableState, _claimedState;
    Ref<Text> _xpThresholdText;
    Ref<MilestoneRewardTooltip> _rewardTooltip;
    // Written by SetState alone, which keeps it in step with the objects above.
    MilestoneSlotState _currentState{};
    // Either may be empty; both are tested before they are called.
    std::function<void()> _onClaimAction, _hideAllTooltips;
};

}  // namespace ombrik
