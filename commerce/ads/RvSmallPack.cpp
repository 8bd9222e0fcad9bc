/*
 * Switches a shop pack between a video and its usual price. Refresh asks RvPlacementService which
 * of them applies and, during a pause, sets a timer that calls it again at the end. WatchVideo
 * counts the claim, grants the pack and then refreshes the view.
 */
#include "commerce/ads/RvSmallPack.h"

#include "commerce/ads/RvPlacementService.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/Realtime.h"
#include "persistence/timers/Timer.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(RvSmallPack, _placementId, _purchaseButton, _video, _counterText, _objectsToHide, WatchVideo)

void RvSmallPack::Refresh() {
    const auto placements = GetRvPlacementService();
    const bool isOffered = placements->IsIAPRvAvailable(_placementId);
    _video->SetActive(isOffered);
    for (const auto& object : _objectsToHide) object->SetActive(!isOffered);
    _counterText->SetText(Format("{0}", placements->GetPlacementCounter(_placementId)));
    // A timer that still runs is kept, so enabling the pack repeatedly doesn't start a second one.
    if (isOffered || !placements->IsEnabled() || (_timer && !_timer->IsComplete())) return;
    const DateTime next = placements->GetNextClaimTime(_placementId);
    if (!next.IsSet() || Realtime::HasPassed(next)) return;
    _timer = Timer::New(next - Realtime::UtcNow());
    // By then the pause is over, and the availability check in Refresh resets the counter.
    _timer->OnComplete.Add(this, [this](Timer&) { Refresh(); });
}

// The price definition gives the contents and the location, so that the pack can be granted even if the shop is closed.
void RvSmallPack::WatchVideo() {
    GrindleHelper::WatchVideo(
        _placementId, [self = Ref(this), pack = _purchaseButton->Settings(), placement = _placementId,
                       position = _purchaseButton->ScreenPosition()](bool isEarned) {
            if (!isEarned) return;
            GetRvPlacementService()->IncreaseRvCounter(placement);
            pack->Result->OnTransactionCompleted(position, TransactionLocation::Freebies);
            // The claim and the goods are settled by now from copied values; only the view needs
            // the component.
            if (!self) return;
            self->Refresh();
            self->_purchaseButton->AskBeforeNextPurchase();
        });
}

}  // namespace ombrik
