/*
 * Decides whether a video may be offered for a chest upgrade, and reports a watched video to the
 * caller's callback. UpdateView sets the button and, during a pause, starts a timer that calls it
 * again with the same amount. WatchVideo uses the callback stored by the latest UpdateView, so
 * UpdateView has to come first.
 */
#include "progression/chests/RvDailyChest.h"

#include "commerce/ads/RvPlacementService.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "persistence/timers/TimerManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "progression/chests/DailyChestPopup.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(RvDailyChest, _button, _upgradeStatusView, WatchVideo)

namespace {

constexpr const char* Placement = RvPlacementService::PLACEMENT_CHEST_UPGRADE_CHIP_KEY;

}  // namespace

bool RvDailyChest::IsShown() const { return _button->IsActive(); }

void RvDailyChest::UpdateView(double chipAmount, bool enable,
                              std::function<void(bool)> onTransactionSucceed) {
    const auto placements = GetRvPlacementService();
    _onTransactionSucceed = std::move(onTransactionSucceed);
    if (_timer) BaseGameContext::Get<TimerManager>()->RemoveTimer(*_timer);  // it knows an older amount
    // An amount of 0.5 still allows the offer, while 1 rules it out.
    const bool isWanted =
        enable && placements->IsEnabled() && chipAmount < 1 && !_upgradeStatusView->IsMaxEnabled();
    const bool isOffered = isWanted && placements->IsChestUpgradeChipRvAvailable();
    _button->SetActive(isOffered);
    if (isOffered) _upgradeStatusView->SetCanPurchase(false);
    if (isOffered || !isWanted) return;
    const DateTime next = placements->GetNextClaimTime(Placement);
    if (!next.IsSet() || Realtime::HasPassed(next)) return;
    // If it is 12:07 and the next claim time is 12:10, the timer runs for 3 minutes.
    _timer = Timer::New(next - Realtime::UtcNow());
    _timer->OnComplete.Add(
        this, [this, chipAmount](Timer&) { UpdateView(chipAmount, true, _onTransactionSucceed); });
}

void RvDailyChest::WatchVideo() {
    GrindleHelper::WatchVideo(Placement,
                              [self = Ref(this), onWatched = _onTransactionSucceed](bool isEarned) {
                                  if (!isEarned) return;
                                  // Counting and hiding come before the callback, so an UpdateView
                                  // called from it works with the new count and has the last word
                                  // on the button.
                                  GetRvPlacementService()->IncreaseRvCounter(Placement);
                                  if (self) self->_button->SetActive(false);
                                  if (onWatched) onWatched(true);
                              });
}

}  // namespace ombrik
