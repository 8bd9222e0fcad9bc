/*
 * Fills the daily chest area with one view per slot of the service and keeps the views, the reset
 * countdown and the tooltip up to date. Initialize builds the slot views once and subscribes to
 * the chest events, which lead to UpdateSlots. Update watches for a replaced reset timer, whose
 * ticks then drive UpdateTimer. The tooltip shares that path: OpenTooltipAt records its type, and
 * UpdateTimer rewrites its text while the type is REFRESH_TIMER.
 */
#include "progression/chests/DailyChestView.h"

#include <algorithm>

#include "common/localization/Localization.h"
#include "framework/popups/Popup.h"
#include "framework/popups/ShowUntilTap.h"
#include "persistence/timers/TimerExtension.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Text.h"
#include "progression/chests/DailyChestService.h"
#include "progression/locks/FeatureUnlockerService.h"

namespace ombrik {

DESCRIBE(DailyChestView, _canvasGroup, _slotViewPrefab, _slotContainer, _refreshPlate, _refreshTimer,
         _toolTip, _toolTipText)

void DailyChestView::Initialize() {
    const auto service = GetDailyChestService();
    const bool isShown = service->IsUiEnabled();
    _canvasGroup->SetAlpha(isShown ? 1 : 0);
    _canvasGroup->SetInteractable(isShown);
    _canvasGroup->SetBlocksRaycasts(isShown);
    // The flag is set only once the feature is enabled, so an early call merely sets the
    // visibility and a later one, at the unlock, still builds the slots. Further calls stop here,
    // which prevents double views and subscriptions.
    if (!service->IsFeatureEnabled() || std::exchange(_isInitialized, true)) return;
    service->ClaimChestProgress();
    for (int slot = 0; slot < std::ssize(service->Slots()); ++slot) {
        const auto& view = _slotViews.emplace_back(Instantiate(_slotViewPrefab, _slotContainer));
        view->Initialize(
            slot, [this](ToolTipType type, const RectTransform& place) { OpenTooltipAt(type, place); });
    }
    UpdateSlots();
    service->onChestOpenAtSlot.Add(this, [this](int) { UpdateSlots(); });
    service->onChestUpgradeAtSlot.Add(this, [this](int) { UpdateSlots(); });
    service->onChestGain.Add(this, [this](const std::shared_ptr<Chest>& chest) {
        UpdateSlots();
        for (int slot = 0; slot < std::ssize(_slotViews); ++slot) {
            if (GetDailyChestService()->ChestAt(slot) == chest && _canvasGroup->Alpha() > 0)
                _slotViews[slot]->EnableAttractor();
        }
    });
}

void DailyChestView::OnCreated() {
    GetFeatureUnlockerService()->onFeatureUnlock.Add(this, [this](const std::string& lockId) {
        if (lockId == DailyChestService::FEATURE_LOCK_ID) Initialize();
    });
}

// Follows the service's timer, which is replaced at each reset, and when the network's time is known.
void DailyChestView::Update() {
    const auto timer = GetDailyChestService()->ResetTimer();
    // The exchange comes last, so a timer seen before Initialize isn't remembered, and the first
    // Update afterwards still subscribes to it.
    if (!_isInitialized || !timer || std::exchange(_timer, timer) == timer) return;
    timer->OnUpdate.Add(this, [this](Timer&) { UpdateTimer(); });
    UpdateTimer();
    UpdateSlots();
}

void DailyChestView::UpdateSlots() {
    const auto service = GetDailyChestService();
    const int next = service->GetEmptySlot();
    for (int slot = 0; slot < std::ssize(_slotViews); ++slot) {
        _slotViews[slot]->UpdateView();
        // Progress belongs to the empty slot alone. The others are set back to 0, as that slot
        // changes when chests come and go.
        _slotViews[slot]->SetProgress(slot == next ? service->ChestProgressPercent() / 100 : 0);
    }
}

void DailyChestView::UpdateTimer() {
    const auto timer = GetDailyChestService()->ResetTimer();
    const std::string left = TimerExtension::Format(*timer);
    _refreshPlate->SetActive(timer->TimeLeft() > TimeSpan());  // a reset may wait for the network's time
    // The reset takes chests that nobody has opened.
    const bool isWaiting = GetDailyChestService()->GetFirstChest() >= 0;
    _refreshTimer->SetText(Format(
        Localization::GetTranslation(isWaiting ? "l_open_chests_within" : "l_chest_refresh_in"), left));
    if (_toolTipType == ToolTipType::REFRESH_TIMER)
        _toolTipText->SetText(Format(Localization::GetTranslation("l_new_chest_refresh_in"), left));
}

void DailyChestView::OpenTooltipAt(ToolTipType type, const RectTransform& place) {
    constexpr float TOOL_TIP_POSITION_Y_OFFSET = 30;
    _toolTipType = type;
    _toolTipText->SetText(Localization::GetTranslation("l_play_to_earn_chest"));
    // Must follow the two steps above: for REFRESH_TIMER it replaces the general text with the
    // countdown.
    UpdateTimer();
    const Vec3 above = place.Owner()->Position();
    _toolTip->Owner()->SetPosition(above);
    // Half the spare width keeps the tooltip inside: a view 1000 wide and a tooltip 400 wide give
    // 300, so x stays between -300 and 300. The tooltip must not be wider than the view, since
    // std::clamp needs a lower bound that isn't above the upper one.
    const float room = (Owner()->GetComponent<RectTransform>()->Width() - _toolTip->Width()) / 2;
    _toolTip->SetAnchoredX(std::clamp(_toolTip->AnchoredX(), -room, room));
    _toolTip->SetAnchoredY(_toolTip->AnchoredY() + _toolTip->Height() / 2 + TOOL_TIP_POSITION_Y_OFFSET);
    ShowUntilTap(_toolTip->Owner());
}

}  // namespace ombrik
