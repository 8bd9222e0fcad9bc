#include "lobby/chests/ChestView.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "framework/screens/MainMenuScreen.h"
#include "items/ItemSO.h"
#include "items/RaritySO.h"
#include "items/rewards/RewardOptions.h"
#include "lobby/rewards/BigChestRewardPopup.h"
#include "lobby/tower/TowerModeScreen.h"
#include "modes/boss/BossChestMenuRewardView.h"
#include "modes/tower/TowerModeService.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/battlepass/BattlePassService.h"

namespace ombrik {

DESCRIBE(ChestGraphicsRaritySet, Rarity, ClosedChestSprite, OpenChestSprite)
DESCRIBE(ChestViewConfig, ChestsGraphicsRaritySets, ChestLevelBackgroundColorForPreviousLevel,
         ChestLevelBackgroundColorForCurrentLevel, ChestLevelBackgroundColorForNextLevel)
DESCRIBE(ChestView, _chestViewConfig, _bossChestRewardView, _rewardButton, _levelText, _openChestImage,
         _closedChestImage, _openedView, _closedView, _levelTextBackground, _currentChestRewardOpeningDelay)
DESCRIBE(TowerChestView)

void ChestView::OnCreated() { _rewardButton->Clicked.Add(this, &ChestView::OnButtonClicked); }

void ChestView::Initialize(const std::vector<IReward>& rewards, int currentProgression, bool isCurrentLevel,
                           bool isLastChest, int associatedLevel, bool isOpened) {
    _rewards = rewards;
    _nextLevel = currentProgression + 1;
    _associatedLevel = associatedLevel;
    _isLastChest = isLastChest;
    _levelText->SetText(std::to_string(associatedLevel));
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
        const auto item = GetItemSo(reward);
        if (const auto option = TryGetOption<RarityOption>(reward.Options))
            rarest = option->Rarity;
        else if (item->Rarity && item->Rarity->Order > (rarest ? rarest->Order : 0))
            rarest = item->Rarity;
    }
    return rarest;
}

const ChestGraphicsRaritySet& ChestView::GetGraphicsConfig(const Ref<RaritySO>& rarity) const {
    const auto& sets = _chestViewConfig->ChestsGraphicsRaritySets;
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

void ChestView::OnButtonClicked() {
    RewardButtonClickEvent.Raise();
    if (_isLastChest)
        OnLastChestButtonClicked();
    else
        _bossChestRewardView->Owner()->SetActive(true);
}

void ChestView::OnLastChestButtonClicked() {
    if (std::exchange(_isOpen, true)) return;
    Popup::New<BigChestRewardPopup>()
        .OnOpen([rewards = _rewards](BigChestRewardPopup& popup) { popup.AnimateRewards(rewards, false); })
        .OnClose([self = Ref(this)](BigChestRewardPopup&) {
            if (self) self->_isOpen = false;
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

void TowerChestView::Initialize(const std::vector<IReward>& rewards, int currentProgression,
                                bool isCurrentLevel, bool isLastChest, int associatedLevel, bool isOpened) {
    ChestView::Initialize(rewards, currentProgression, isCurrentLevel, isLastChest, associatedLevel,
                          isOpened);
    const auto tier = BaseGameContext::Get<BattlePassService>()->GetTierValue("tower", associatedLevel - 1);
    if (tier) LevelText()->SetText(std::to_string(*tier));
    _scrollEverything.reset();
}

int TowerChestView::GetCheckpointIndex(int checkpoint) {
    const auto& floors = GetTowerModeService()->GetCurrentChapterData().Floors;
    for (int floor = 0; floor < std::ssize(floors); ++floor) {
        if (floors[floor].IsCheckpoint && checkpoint-- == 0) return floor;
    }
    return 0;
}

void TowerChestView::OnLastChestButtonClicked() {
    if (_scrollEverything && _scrollEverything->IsActive()) return;
    const auto menu = GetMainMenuScreen();
    const auto tower = menu ? menu->ScreenSystem()->TryGetScreen<TowerModeScreen>() : nullptr;
    if (_scrollEverything || !tower) return ChestView::OnLastChestButtonClicked();
    _scrollEverything = tower->ScrollEverything([self = Ref(this)] {
        if (self) self->ChestView::OnLastChestButtonClicked();
    });
}

}  // namespace ombrik
