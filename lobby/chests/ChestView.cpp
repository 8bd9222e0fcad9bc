/*
 * Shows the chest of one level on a reward track and decides what a tap on it does. Initialize
 * stores the level's data, takes the pictures from the rarest reward and, for the current level,
 * schedules a tap of its own. Both kinds of tap meet in OnButtonClicked, which tries a claim,
 * opens the last chest's popup or shows the bubble with the rewards. TowerChestView replaces the
 * steps for claiming, paid rewards and the last chest, using the tower's battle pass and page.
 */
#include "lobby/chests/ChestView.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemSO.h"
#include "items/RaritySO.h"
#include "items/rewards/RewardLook.h"
#include "lobby/chests/ScrollableChestMissionPanel.h"
#include "lobby/rewards/BigChestRewardPopup.h"
#include "lobby/tower/TowerModeScreen.h"
#include "modes/boss/BossChestMenuRewardView.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/ABattlePass.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassTrackView.h"

namespace ombrik {

DESCRIBE(ChestGraphicsRaritySet, Rarity, ClosedChestSprite, OpenChestSprite)
DESCRIBE(ChestViewConfig, ChestsGraphicsRaritySets, ChestLevelBackgroundColorForPreviousLevel,
         ChestLevelBackgroundColorForCurrentLevel, ChestLevelBackgroundColorForNextLevel)
DESCRIBE(ChestView, _chestViewConfig, _bossChestRewardView, _rewardButton, _levelText, _openChestImage,
         _closedChestImage, _openedView, _closedView, _levelTextBackground, _currentChestRewardOpeningDelay)
DESCRIBE(TowerChestView, _paidRewardView, _claimable, _claimed, _arrow)

void ChestView::OnCreated() { _rewardButton->Clicked.Add(this, &ChestView::OnButtonClicked); }

void ChestView::Initialize(const std::vector<IReward>& rewards, int currentProgression, bool isCurrentLevel,
                           bool isLastChest, int associatedLevel, bool isOpened) {
    _rewards = rewards;
    // The level being worked on: with a progression of 4, chest 5 gets the current color, chest 4
    // the previous one and chest 6 the next one.
    _nextLevel = currentProgression + 1;
    _associatedLevel = associatedLevel;
    _isLastChest = isLastChest;
    _isOpened = isOpened;
    _levelText->SetText(std::to_string(associatedLevel));
    // The last chest keeps the pictures it already has, whatever its rewards are.
    if (!isLastChest) {
        const auto& look = GetGraphicsConfig(GetMostRareItem(rewards));
        _openChestImage->SetSprite(look.OpenChestSprite);
        _closedChestImage->SetSprite(look.ClosedChestSprite);
    }
    _bossChestRewardView->SetRewards(rewards);
    _bossChestRewardView->Initialize();
    _openedView->SetActive(isOpened);
    _closedView->SetActive(!isOpened);
    RefreshLevelTextBackground();
    if (isLastChest || !isCurrentLevel) return;
    // Opens the current chest by itself, on the same path as a tap, so RewardButtonClickEvent is
    // raised here too. The chest may have been hidden during the delay, hence the test.
    Tween::DelayedCall(_currentChestRewardOpeningDelay,
                       [this] {
                           if (Owner()->IsActiveInHierarchy()) OnButtonClicked();
                       })
        .SetRealTime()
        .BindTo(this);
}

Ref<RaritySO> ChestView::GetMostRareItem(const std::vector<IReward>& rewards) {
    Ref<RaritySO> rarest;
    for (const IReward& reward : rewards) {
        const auto rarity = RarityWith(reward.Options, GetItemSo(reward)->Rarity);
        // Rewards without a rarity are passed over, and among equals the first one stays.
        if (rarity && (!rarest || *rarity > *rarest)) rarest = rarity;
    }
    return rarest;
}

const ChestGraphicsRaritySet& ChestView::GetGraphicsConfig(const Ref<RaritySO>& rarity) const {
    const auto& sets = _chestViewConfig->ChestsGraphicsRaritySets;
    // A null rarity normally matches no set and so gets the first one's look. The config needs at
    // least one set, because at(0) throws on an empty list.
    const auto found = std::ranges::find(sets, rarity, &ChestGraphicsRaritySet::Rarity);
    return found == sets.end() ? sets.at(0) : *found;
}

void ChestView::RefreshLevelTextBackground() {
    const auto& config = *_chestViewConfig;
    _levelTextBackground->SetColor(
        _associatedLevel == _nextLevel  ? config.ChestLevelBackgroundColorForCurrentLevel
        : _associatedLevel < _nextLevel ? config.ChestLevelBackgroundColorForPreviousLevel
                                        : config.ChestLevelBackgroundColorForNextLevel);
}

void ChestView::CloseRewardView() { _bossChestRewardView->Owner()->SetActive(false); }

Ref<RectTransform> ChestView::RewardBubble() const {
    return RectTransform::Of(*_bossChestRewardView->Owner());
}

void ChestView::OnButtonClicked() {
    RewardButtonClickEvent.Raise();
    // A successful claim ends the tap. If it fails, as it does in this base class, the rewards are
    // shown as for a closed chest.
    if (_isOpened && TryClaim()) return;
    if (_isLastChest)
        OnLastChestButtonClicked();
    else
        _bossChestRewardView->Owner()->SetActive(true);
}

void ChestView::OnLastChestButtonClicked() {
    // Further taps are ignored until the popup's OnClose clears the flag. The popup may outlive
    // the chest, so that callback tests its Ref first.
    if (std::exchange(_isOpen, true)) return;
    Popup::New<BigChestRewardPopup>()
        .OnOpen([rewards = _rewards, paid = PaidRewards()](BigChestRewardPopup& popup) {
            popup.AnimateRewards(rewards, false);
            popup.AnimateRewards(paid, true);
        })
        .OnClose([self = Ref(this)](BigChestRewardPopup&) {
            if (self) self->_isOpen = false;
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

namespace {

Ref<TowerModeScreen> TowerPage() {
    const auto menu = GetMainMenuScreen();
    return menu ? menu->ScreenSystem()->TryGetScreen<TowerModeScreen>() : nullptr;
}

}  // namespace

void TowerChestView::Initialize(const std::vector<IReward>& rewards, int currentProgression,
                                bool isCurrentLevel, bool isLastChest, int associatedLevel, bool isOpened) {
    // Must come first: it stores the level that PaidRewards reads below, and it writes the plain
    // level number that the tier's value then replaces.
    ChestView::Initialize(rewards, currentProgression, isCurrentLevel, isLastChest, associatedLevel,
                          isOpened);
    // Levels count from 1 and tiers from 0, so the chest of level 3 reads tier 2.
    const auto tier = BaseGameContext::Get<BattlePassService>()->GetTierValue(BattlePassService::TOWER_BP_ID,
                                                                              associatedLevel - 1);
    if (tier) LevelText()->SetText(std::to_string(*tier));
    const auto paid = PaidRewards();
    _paidRewardView->Owner()->SetActive(!paid.empty());
    _paidRewardView->SetRewards(paid);
    _paidRewardView->Initialize();
    // A chest that is set up anew scrolls again before its popup.
    _scrollEverything.reset();
}

std::vector<IReward> TowerChestView::PaidRewards() const {
    const auto pass = BaseGameContext::Get<BattlePassService>()->Get(BattlePassService::TOWER_BP_ID);
    const auto* track = pass && !pass->IsPremiumBought() ? pass->PremiumTrack() : nullptr;
    // Level 0 would give -1, which becomes a huge unsigned number and is caught by the range test
    // below.
    const auto tier = static_cast<std::size_t>(AssociatedLevel() - 1);
    if (!track || tier >= track->TrackRewards.size()) return {};
    const auto rewards = ABattlePass::RewardsOf(*track, AssociatedLevel() - 1);
    return {rewards.begin(), rewards.end()};
}

// The bubble stays on the panel, and its arrow at the chest.
void TowerChestView::LateUpdate() {
    const auto bubble = RewardBubble();
    const auto panel = Owner()->GetComponentInParent<ScrollableChestMissionPanel>();
    if (!bubble->Owner()->IsActive() || !panel) return;
    const Rect room = RectTransform::Of(*panel->Owner())->WorldRect();
    const float half = bubble->WorldRect().Width / 2, chest = Owner()->Position().X;
    // Keeps the bubble's middle half a width from both edges. In a panel from 0 to 1000, a bubble
    // 400 wide over a chest at 950 is centered at 800. If the panel is narrower than the bubble,
    // the outer max wins and their left edges align.
    const float middle = std::max(std::min(chest, room.Max().X - half), room.X + half);
    // The shift is in world units, and dividing by the chest's scale makes it local: -150 becomes
    // -300 at scale 0.5. The arrow gets the opposite shift to stay at the chest.
    bubble->SetAnchoredX((middle - chest) / Owner()->Scale().X);
    _arrow->SetAnchoredX(-bubble->AnchoredX());
}

void TowerChestView::ShowWhetherClaimed() const {
    const auto pass = BaseGameContext::Get<BattlePassService>()->Get(BattlePassService::TOWER_BP_ID);
    _claimed->SetActive(!pass || StateOf(*pass, 0, AssociatedLevel() - 1) == UIStateId::CLAIMED);
}

// Without the tower's page nothing can be claimed, and the tap goes on to show the rewards.
bool TowerChestView::TryClaim() {
    const auto tower = TowerPage();
    return tower && tower->TryClaim();
}

int TowerChestView::GetCheckpointIndex(int checkpoint) {
    const auto& floors = GetTowerModeService()->GetCurrentChapterData().Floors;
    for (int floor = 0; floor < std::ssize(floors); ++floor) {
        // The number is only counted down on checkpoint floors. With checkpoints on floors 2, 5
        // and 9, number 1 drops to 0 at floor 2 and matches at floor 5. A number that is out of
        // range yields floor 0.
        if (floors[floor].IsCheckpoint && checkpoint-- == 0) return floor;
    }
    return 0;
}

void TowerChestView::OnLastChestButtonClicked() {
    // Taps during the scroll do nothing, as its end opens the popup anyway. Once it has finished,
    // the kept tween marks that the way was already shown, and the popup opens directly.
    if (_scrollEverything && _scrollEverything->IsActive()) return;
    const auto tower = TowerPage();
    if (_scrollEverything || !tower) return ChestView::OnLastChestButtonClicked();
    _scrollEverything = tower->ScrollEverything([self = Ref(this)] {
        // Names the base class to get past this override, which would otherwise judge the scroll
        // again.
        if (self) self->ChestView::OnLastChestButtonClicked();
    });
}

}  // namespace ombrik
