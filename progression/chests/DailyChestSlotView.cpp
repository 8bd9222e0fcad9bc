/*
 * Shows one slot of the lobby and answers taps on it. UpdateView reads the slot's state from the
 * service and switches the matching parts on, then lets MarkUpgrade decide whether to show that a
 * boss gem could be used. It runs at the start, when a flying chest has arrived and when the
 * chest's popup closes. Initialize has to come first, since it sets the slot, the tooltip function
 * and the subscriptions.
 */
#include "progression/chests/DailyChestSlotView.h"

#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/motion/Particles.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "progression/chests/DailyChestPopup.h"

namespace ombrik {

DESCRIBE(DailyChestAttractor)
DESCRIBE(DailyChestSlotView, _icon, _button, _locked, _empty, _consumed, _chestWithUpgradeAvailable,
         _attractor, _progressRoot, _progressFill, _progressText, OnClick)

void DailyChestAttractor::OnFirstFrame() {
    TabElementAttractorBase::OnFirstFrame();
    GetAttractor()->ParticleArrived.Add(this, [this] { onAttracted.Raise(); });
}

std::vector<ItemNames> DailyChestAttractor::GetTargetedItems() const {
    std::vector<ItemNames> chests;
    for (const auto& chest : GetDailyChestService()->Settings().Chests) chests.push_back(chest->Id);
    return chests;
}

void DailyChestSlotView::Initialize(int slotIndex, OpenToolTip openToolTipAt) {
    _slotIndex = slotIndex;
    _openToolTipAt = std::move(openToolTipAt);
    _attractor->onAttracted.Add(this, [this] {
        _attractor->Owner()->SetActive(false);
        UpdateView();
    });
    // A changed number of gems affects just the upgrade mark. While the game is being reloaded,
    // the mark is left alone.
    GetDailyChestService()->Settings().UpgradeCurrency->onAmountChanged().Add(this, [this](double) {
        if (!NakamaManager::ReloadingGame()) MarkUpgrade();
    });
    UpdateView();
}

void DailyChestSlotView::UpdateView() {
    const auto service = GetDailyChestService();
    const auto& slots = service->Slots();
    // A view beyond the saved slots looks locked.
    const auto status = _slotIndex < std::ssize(slots) ? slots[_slotIndex].Status : SlotStatus::Locked;
    // Opened chests are returned too, so their icon stays and changes to the opened picture.
    const auto chest = service->ChestAt(_slotIndex);
    const bool isOpened = status == SlotStatus::Consumed;
    _locked->SetActive(status == SlotStatus::Locked);
    _empty->SetActive(status == SlotStatus::Unlocked && !chest);
    _consumed->SetActive(isOpened);
    _icon->Owner()->SetActive(bool(chest));
    if (chest) _icon->SetSprite(isOpened ? chest->ChestSO()->OpenedState : chest->ChestSO()->MiniIcon);
    // Has to follow the change of the icon, whose active state it reads.
    MarkUpgrade();
}

void DailyChestSlotView::MarkUpgrade() {
    const auto service = GetDailyChestService();
    _chestWithUpgradeAvailable->SetActive(_icon->Owner()->IsActive() &&
                                          service->CanUpgradeChestAtSlot(_slotIndex) &&
                                          service->Settings().UpgradeCurrency->Amount() >= 1);
}

void DailyChestSlotView::SetEmpty() {
    // Changes the display alone, so the next UpdateView brings the real state back.
    for (const auto& shown : {_locked, _consumed, _icon->Owner(), _chestWithUpgradeAvailable})
        shown->SetActive(false);
    _empty->SetActive(true);
}

void DailyChestSlotView::SetProgress(float normalized) {
    _progressRoot->SetActive(normalized > 0);
    _progressFill->SetFillAmount(normalized);
    _progressText->SetText(Format("{0:0}%", normalized * 100));
}

void DailyChestSlotView::EnableAttractor() { _attractor->Owner()->SetActive(true); }

void DailyChestSlotView::OnClick() {
    const auto& slots = GetDailyChestService()->Slots();
    if (_slotIndex >= std::ssize(slots) || slots[_slotIndex].Status == SlotStatus::Locked) return;
    const auto place = RectTransform::Of(*Owner());
    // Has to come before the check for a chest, because ChestAt still returns an opened one and
    // the popup would show for it.
    if (slots[_slotIndex].Status == SlotStatus::Consumed)
        return _openToolTipAt(ToolTipType::REFRESH_TIMER, *place);
    if (!GetDailyChestService()->ChestAt(_slotIndex))
        return _openToolTipAt(ToolTipType::PLAY_TO_EARN, *place);
    Popup::New<DailyChestPopup>()
        .OnOpen([slot = _slotIndex](DailyChestPopup& popup) { popup.Initialize(slot); })
        .OnClose([self = Ref(this)](DailyChestPopup&) {
            // The popup may have upgraded or opened the chest, and the view may be gone by then.
            if (self) self->UpdateView();
        })
        .SetBackdrop(BackdropUsage::TriggerEvent);
}

}  // namespace ombrik
