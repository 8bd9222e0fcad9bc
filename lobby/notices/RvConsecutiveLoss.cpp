/*
 * Offers chests for watched videos and keeps the lobby's sequence waiting while the offer is open.
 * The sequence item shows the popup, a click requests a video, and the video's callback raises a
 * counter in the placement service. That counter decides whether the popup only refreshes or the
 * chest is claimed and the popup hidden. The popup holds no counts itself and reads them again
 * from the service for each refresh.
 */
#include "lobby/notices/RvConsecutiveLoss.h"

#include "commerce/ads/RvPlacementService.h"
#include "framework/views/UIService.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "progression/chests/DailyChestService.h"
#include "sdk_bridge/GrindleHelper.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(RvConsecutiveLossPopUp, _woodChest, _steelChest, _woodChestCounterText, _steelChestCounterText,
         OnWoodChestClicked, OnSteelChestClicked)

void RvConsecutiveLossPopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                                  const Action& onShowCompleted) {
    // The counters are filled in before the base class shows the popup, so it doesn't appear with
    // old texts.
    ShowCounters();
    BasePopUp::Show(data, onShowStarted, onShowCompleted);
}

void RvConsecutiveLossPopUp::ShowCounters() {
    auto counters = GetRvPlacementService()->GetConsecutiveRvCounters();
    const auto show = [&](ItemNames chest, const Ref<SceneObject>& view, const Ref<Text>& text) {
        const auto [watched, required] = counters[chest];
        text->SetText(Format("{0}/{1}", watched, required));
        // A chest disappears once its count is reached: 2 of 3 still shows it, 3 of 3 hides it.
        view->SetActive(watched < required);
    };
    show(ItemNames::ChestWood, _woodChest, _woodChestCounterText);
    show(ItemNames::ChestSteel, _steelChest, _steelChestCounterText);
}

void RvConsecutiveLossPopUp::RequestVideo(ItemNames chest) {
    GrindleHelper::WatchVideo(
        chest == ItemNames::ChestSteel ? "consecutive_loss_steel" : "consecutive_loss_chest",
        [self = Ref(this), chest](bool isEarned) {
            if (isEarned) CountVideo(self, chest);
        });
}

// Static, since a watched video counts even if the popup has been closed meanwhile.
void RvConsecutiveLossPopUp::CountVideo(const Ref<RvConsecutiveLossPopUp>& self, ItemNames chest) {
    const auto placements = GetRvPlacementService();
    const auto [watched, required] = placements->IncreaseConsecutiveRvCounter(chest);
    // Only the video that reaches the number exactly gives the chest. With 3 required, the first
    // two just refresh the counters and the third goes on to the claim.
    if (watched != required) {
        if (self) self->ShowCounters();
        return;
    }
    if (placements->IsConsecutiveRvCapped())
        placements->SetNextClaimTime(RvPlacementService::PLACEMENT_CONSECUTIVE_LOSS_KEY);
    DailyChestOpenAnimationPopup::Present(
        GetDailyChestService()->ClaimChest(chest, TransactionLocation::DailyChestOpen));
    if (self) GetUIService()->HidePopUp(self->Id());
}

Task<> RvConsecutiveLossSequenceItem::StartAsync() {
    const auto placements = GetRvPlacementService();
    // If one of these conditions fails, the step finishes at once without a popup, so the sequence
    // isn't held up.
    if (TutorialHelpers::IsTutorialCompleted(TutorialId::DailyChest) && placements->CurrentLevel != -1 &&
        placements->IsConsecutiveRvAvailable()) {
        placements->SetConsecutiveRvLevelFailed();
        const auto popup = co_await GetUIService()->ShowPopUp<RvConsecutiveLossPopUp>();
        // An empty reference counts as closed too; otherwise the wait wouldn't end for a popup
        // that is already destroyed.
        co_await tasks::Until([popup] { return !popup || !popup->IsVisible(); }, Cancellation);
    }
    IsSequenceFinished = true;
}

}  // namespace ombrik
