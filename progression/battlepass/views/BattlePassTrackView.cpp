/*
 * Builds the tiers of a track and marks each one as claimed, claimable or locked. The track view
 * creates a tier view for each entry of the track's rewards, gives them all the same claim
 * callback and then pushes states into them through Refresh. The states come from StateOf, which
 * reads the range in the save. Nothing here listens for changes, so Refresh has to be called again
 * after a claim or a purchase.
 */
#include "progression/battlepass/views/BattlePassTrackView.h"

#include <algorithm>

#include "items/views/RewardView.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassSave.h"

namespace ombrik {

DESCRIBE(BattlePassTierView, _button, _lock, _claimed, _rewardsContainer, _separator, _goldSeparator,
         _plainSeparator, _rewardViewsSize, _sizeOfTwo)
DESCRIBE(BattlePassTierVisualView, _index, _lock, _claimed, _separator, _goldSeparator, _plainSeparator)
DESCRIBE(BattlePassTrackView, _tierViewPrefab, _lock)

UIStateId StateOf(const ABattlePass& pass, int track, int tier) {
    // Both ends belong to the claimable range. With Start 2 and End 4, tiers 0 and 1 are claimed,
    // 2 to 4 can be claimed, and 5 is locked. With End below Start nothing can be claimed.
    const TrackRange& range = pass.Save().TrackRanges.at(track);
    if (tier < range.Start) return UIStateId::CLAIMED;
    return tier <= range.End ? UIStateId::UNLOCKED : UIStateId::LOCKED;
}

// A tier of a track

void BattlePassTierView::OnCreated() {
    // The delegate is looked up at the click, so Initialize may set or replace it after this.
    _button->Clicked.Add(this, [this] { _claimAllDelegate(); });
}

void BattlePassTierView::Initialize(const std::vector<PendingReward>& rewards,
                                    std::function<void()> claimAll) {
    _claimAllDelegate = std::move(claimAll);
    _rewardViewsHandles.Release();
    const Vec2 size = rewards.size() > 2 ? _rewardViewsSize : _sizeOfTwo;
    for (const IReward reward : rewards) _rewardViewsHandles.Add(reward, _rewardsContainer, size);
}

void BattlePassTierView::SetState(UIStateId state, bool isAvailable, bool isNext) {
    _lock->SetActive(isAvailable && state == UIStateId::LOCKED);  // otherwise each reward has one
    _claimed->SetActive(state == UIStateId::CLAIMED);
    _button->SetInteractable(state == UIStateId::UNLOCKED);
    for (const auto& view : _rewardViewsHandles.Items()) {
        view->SetClaimed(state == UIStateId::CLAIMED);
        view->SetClaimable(state == UIStateId::UNLOCKED);
        view->SetLocked(!isAvailable && state == UIStateId::LOCKED);
    }
    _separator->SetSprite(isNext ? _goldSeparator : _plainSeparator);
}

// Its number

void BattlePassTierVisualView::Initialize(const ABattlePass& pass, int index) {
    const UIStateId state = StateOf(pass, 0, index);
    _index->SetText(std::to_string(index + 1));
    for (const auto& each : _lock) each->SetActive(state == UIStateId::LOCKED);
    for (const auto& each : _claimed) each->SetActive(state == UIStateId::CLAIMED);
    const bool isFirstToClaim = index == pass.Save().TrackRanges.at(0).Start;
    _separator->SetSprite(isFirstToClaim ? _goldSeparator : _plainSeparator);
}

// The track

void BattlePassTrackView::Initialize(const Ref<ABattlePass>& pass, int track,
                                     const std::function<void()>& claimAllDelegate) {
    _battlePass = pass;
    _track = track;
    const TrackData& data = pass->Config().Tracks.at(track);
    for (int tier = 0; tier < std::ssize(data.TrackRewards); ++tier) {
        _tierViewsInstances.push_back(Instantiate(_tierViewPrefab, Owner()));
        _tierViewsInstances.back()->Initialize(ABattlePass::RewardsOf(data, tier), claimAllDelegate);
    }
    // The tiers have just been added, so the lock goes last again to be drawn over them.
    _lock->SetAsLastSibling();
    Refresh();
}

void BattlePassTrackView::Refresh() {
    if (!_battlePass) return;
    const bool isAvailable = _battlePass->IsAvailable(_battlePass->Config().Tracks.at(_track));
    int next = -1;
    for (int tier = 0; tier < std::ssize(_tierViewsInstances); ++tier) {
        // Without access every tier counts as locked, whatever the save says, which makes tier 0
        // the next one.
        const UIStateId state = isAvailable ? StateOf(*_battlePass, _track, tier) : UIStateId::LOCKED;
        if (state == UIStateId::LOCKED && next < 0) next = tier;
        _tierViewsInstances[tier]->SetState(state, isAvailable, tier == next);
    }
    // If no tier is locked, the last one stands in. A track without tiers gives -1, which is
    // raised to 0 below.
    const int shown = next < 0 ? static_cast<int>(_tierViewsInstances.size()) - 1 : next;
    // Zero counts as unset: the first index above zero stays, and later refreshes don't move it.
    if (_nextLockedElementIndex == 0) _nextLockedElementIndex = std::max(shown, 0);
    _lock->SetActive(!isAvailable);
}

}  // namespace ombrik
