/*
 * Shows the chest of one slot, lets the player try to upgrade it, and opens it. The popup keeps
 * only the index of the slot and asks the service for the chest each time, since a new day can
 * remove it. An attempt, paid for or earned by a video, is decided in the service first;
 * PlayUpgrade then shows the outcome and redraws everything through UpdateView. Opening closes
 * this popup and passes the chest and its rewards on to the animation.
 */
#include "progression/chests/DailyChestPopup.h"

#include <algorithm>

#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "framework/popups/ShowUntilTap.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/StarsView.h"
#include "items/ItemService.h"
#include "items/NumberExtension.h"
#include "items/prices/CurrencyTransactions.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/motion/Tween.h"
#include "platform/ui/Image.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "progression/chests/RvDailyChest.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/views/QuestPopup.h"

namespace ombrik {

DESCRIBE(DailyChestUpgradeStatusView, _buyUpgrade, Video, _owned, _failed, _empty, _emptyMax)
DESCRIBE(DailyChestPopup, _upgrades, _chestIcon, _background, _chestName, _gemCount, _infoText, _stars,
         _starPrefab, _starAnimSpeed, _failAnimDelay, _openButton, _questCTAContainer, _toolTip, _toolTipText,
         OpenChest, GoToQuests, GoToShop)

// An attempt

void DailyChestUpgradeStatusView::Initialize(int slot, std::function<void(bool isPaid)> onUpgrade) {
    _buyUpgrade->Initialize(GetDailyChestService()->GetUpgradeTransaction(slot), std::move(onUpgrade),
                            TransactionLocation::ChestUpgrade);
}

void DailyChestUpgradeStatusView::UpdateView(ChestUpgradeStatus status, bool isNext, bool isBest,
                                             float chance) {
    // Formatted in two passes: the doubled braces leave a {0} for the button to fill in later.
    // With sprite 7 and a chance of 0.5, the button receives "{0} <sprite=7>" and, on the next
    // line, "50%" in smaller type.
    _buyUpgrade->SetFormatting(Format("{{0}} <sprite={0}>\n<size=70%>{1}%</size>",
                                      GetDailyChestService()->Settings().UpgradeCurrency->SpriteIndex,
                                      RoundToInt(100 * chance)));
    // An untried attempt shows one of three things: the button if it is next, the sign for the
    // maximum if it is next but the chest can't be upgraded, or the empty sign if others come
    // before it.
    SetCanPurchase(isNext && !isBest);
    SetUpgradeAtEmpty(status == ChestUpgradeStatus::None && !isNext);
    SetUpgradeAtEmptyMax(isNext && isBest);
    _failed->SetActive(status == ChestUpgradeStatus::Fail);
    _owned->SetActive(status == ChestUpgradeStatus::Succeed);
}

void DailyChestUpgradeStatusView::SetUpgradeAtEmpty(bool isShown) { _empty->SetActive(isShown); }
void DailyChestUpgradeStatusView::SetUpgradeAtEmptyMax(bool isShown) { _emptyMax->SetActive(isShown); }
void DailyChestUpgradeStatusView::SetCanPurchase(bool isShown) { _buyUpgrade->Owner()->SetActive(isShown); }
bool DailyChestUpgradeStatusView::IsMaxEnabled() const { return _emptyMax->IsActive(); }
const Ref<Button>& DailyChestUpgradeStatusView::Button() const { return _buyUpgrade->Button(); }

// The popup

void DailyChestPopup::Initialize(int slotIndex) {
    _slotIndex = slotIndex;
    const int sign = GetDailyChestService()->Settings().UpgradeCurrency->SpriteIndex;
    _infoText->SetText(
        Format(Localization::GetTranslation("l_dailychest_upgrade_info"), Format("<sprite={0}>", sign)));
    _toolTipText->SetText(
        Format(Localization::GetTranslation("l_play_to_earn_gems"), Format("<sprite={0}>", sign)));
    _questCTAContainer->SetActive(GetActivityService()->QuestsEnabled);
    // Each callback keeps its own copy of `attempt`, so that a button reports its own place and
    // not the loop's last value.
    for (int attempt = 0; attempt < std::ssize(_upgrades); ++attempt)
        _upgrades[attempt]->Initialize(slotIndex,
                                       [this, attempt](bool isPaid) { OnUpgrade(attempt, isPaid); });
    UpdateView();
}

// Closes the popup if a new day has removed the chest.
void DailyChestPopup::Update() {
    if (IsOpen() && !GetDailyChestService()->ChestAt(_slotIndex)) Close();
}

void DailyChestPopup::GoToQuests() {
    Close();
    Popup::New<QuestPopup>();
}

void DailyChestPopup::GoToShop() {
    Close();
    // Outside the main menu there is no tab to switch to, and the popup just closes.
    if (const auto menu = GetMainMenuScreen()) menu->SimulateClickOnTab(TabId::IAPShop, true);
}

void DailyChestPopup::UpdateView() {
    const auto service = GetDailyChestService();
    const auto chest = service->ChestAt(_slotIndex);
    // PlayUpgrade may get here after the chest has gone. The old picture then stays until Update
    // closes the popup.
    if (!chest) return;
    const auto& settings = *chest->ChestSO();
    _chestIcon->SetSprite(settings.Icon);
    _background->SetColor(settings.Rarity->Colors.CardColor);
    _chestName->SetText(settings.Name());
    _stars->SetLevel(service->GetChestIndex(settings));
    const auto& gems = *service->Settings().UpgradeCurrency;
    _gemCount->SetText(
        Format(Localization::GetTranslation("l_boss_gem_amount"),
               Format("{0} <sprite={1}>", NumberExtension::Format(gems.Amount()), gems.SpriteIndex)));
    const auto& statuses = service->Slots().at(static_cast<std::size_t>(_slotIndex)).UpgradeStatuses;
    for (int attempt = 0; attempt < std::ssize(_upgrades); ++attempt) {
        // There may be more views than attempts. With 5 views and 4 statuses the last view is
        // hidden, and skipped below because it has no status to read.
        _upgrades[attempt]->Owner()->SetActive(attempt < std::ssize(statuses));
        if (attempt >= std::ssize(statuses)) continue;
        const bool isNext = attempt == NextAttempt();
        // The chance belongs to the slot, so all attempts receive the same number, though only the
        // next one can show its button.
        _upgrades[attempt]->UpdateView(statuses[attempt], isNext, !service->CanUpgradeChestAtSlot(_slotIndex),
                                       service->UpgradeChanceAtSlot(_slotIndex));
        // The slot is copied into the callback, because the popup it would be read from may be
        // gone when the video ends.
        _upgrades[attempt]->Video->UpdateView(
            gems.Amount(), isNext,
            [self = Ref(this), slot = _slotIndex](bool) { OnVideoWatched(self, slot); });
    }
}

int DailyChestPopup::NextAttempt() const {
    const auto& statuses =
        GetDailyChestService()->Slots().at(static_cast<std::size_t>(_slotIndex)).UpgradeStatuses;
    // With {Fail, Succeed, None, None} this gives 2. Once all attempts are used it gives the
    // number of statuses, which is no valid index, so callers must check it before use.
    return static_cast<int>(std::ranges::find(statuses, ChestUpgradeStatus::None) - statuses.begin());
}

void DailyChestPopup::OnUpgrade(int attempt, bool isPaid) {
    if (!isPaid) return ShowTooltip();
    // The result is settled before the animation starts, so closing the popup during it can't
    // change the outcome.
    const bool isBetter =
        GetDailyChestService()->UpgradeChestAtSlot(_slotIndex) == ChestUpgradeStatus::Succeed;
    StartRoutine(PlayUpgrade(attempt, isBetter));
}

// Explains how to get gems, above the next attempt.
void DailyChestPopup::ShowTooltip() {
    constexpr float TOOL_TIP_POSITION_Y_OFFSET = 30;
    // With no attempt left to point at, the tooltip stays where it was.
    if (NextAttempt() < std::ssize(_upgrades)) {
        // The position has to be set anew before the shift, or the tooltip would climb with each
        // call. A height of 100 lifts it by 50 + 30 = 80 above the middle of the attempt.
        _toolTip->Owner()->SetPosition(_upgrades[NextAttempt()]->Owner()->Position());
        _toolTip->SetAnchoredY(_toolTip->AnchoredY() + _toolTip->Height() / 2 + TOOL_TIP_POSITION_Y_OFFSET);
    }
    ShowUntilTap(_toolTip->Owner());
}

// Static, since the popup may have been closed meanwhile.
void DailyChestPopup::OnVideoWatched(const Ref<DailyChestPopup>& self, int slotIndex) {
    // Read before the upgrade, which fills in a status and so moves NextAttempt on. The 0 is never
    // used, since nothing is animated without the popup.
    const int attempt = self ? self->NextAttempt() : 0;
    const auto chests = GetDailyChestService();
    if (!chests->CanUpgradeChestAtSlot(slotIndex)) {  // a new day has begun during the video
        // The video can no longer pay for an attempt, so the player gets one piece of the upgrade
        // currency for it.
        GetItemService()->Reward().Claim(chests->Settings().UpgradeCurrency, 1,
                                         TransactionLocation::ChestUpgrade);
        return;
    }
    // A rate of 1 makes the attempt after a video certain. The earlier override must come back
    // right after it, or later attempts bought with gems would use this rate too.
    const float before = chests->SetOverrideUpgradeRate(1);
    const bool isBetter = chests->UpgradeChestAtSlot(slotIndex) == ChestUpgradeStatus::Succeed;
    chests->SetOverrideUpgradeRate(before);
    if (self && isBetter) self->StartRoutine(self->PlayUpgrade(attempt, true));
}

// After a success a star flies from the attempt into the chest; after a failure the chest shakes.
Routine DailyChestPopup::PlayUpgrade(int attempt, bool isBetter) {
    // Blocks taps until the routine ends, so that no second attempt starts while this one is still
    // being shown.
    SetInteractable(false);
    Tween::CompleteAll(_chestIcon->Owner());  // it may still move from the last attempt
    if (isBetter) {
        const auto star = Instantiate(_starPrefab, Owner());
        star->SetPosition(_upgrades[attempt]->Owner()->Position());
        // Only the star's flight is waited for. The punch below runs on while the view is redrawn,
        // and the shake after a failure gets _failAnimDelay instead.
        co_await Tween::Move(star, _chestIcon->Owner()->Position(), _starAnimSpeed).SetEase(Ease::InOutCubic);
        Destroy(star);
        Tween::Scale(_chestIcon->Owner(), 0.25f, 0.4f).AsPunch();
    } else {
        Tween::LocalRotate(_chestIcon->Owner(), {0, 0, 12}, 0.4f).AsShake();
        co_await wait::Seconds(_failAnimDelay);
    }
    // Redrawn only now, so that the new chest and the next button don't give the result away
    // before the star has landed.
    UpdateView();
    SetInteractable(true);
}

void DailyChestPopup::OpenChest() {
    const auto chest = GetDailyChestService()->ChestAt(_slotIndex);
    // Ignores a second tap that arrives once the popup is closing, which would otherwise open the
    // slot again.
    if (!chest || !IsOpen()) return;
    Close();
    // Comes after Close, because the animation waits until no other popup is open. The chest was
    // fetched before OpenChest runs, so the animation has it whatever becomes of the slot.
    DailyChestOpenAnimationPopup::Present(
        {chest, GetDailyChestService()->OpenChest(_slotIndex, TransactionLocation::DailyChestOpen)});
}

}  // namespace ombrik
