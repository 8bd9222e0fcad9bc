/*
 * Queues the animation of an opening chest and, behind it, the popup with the rewards. The two are
 * tied together only by their priorities, the lower one coming first. The animation drives the
 * rest: it calls back to swap the closed picture for the open one, and again at its end to close
 * the popup.
 */
#include "progression/chests/DailyChestOpenAnimationPopup.h"

#include "items/flight/FlyingCurrencyService.h"
#include "items/views/RewardPopup.h"
#include "platform/core/Task.h"
#include "platform/data/Describe.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(DailyChestOpenAnimationPopup, _chestIcons, OnAnimationChangeToOpen, OnAnimationComplete)
DESCRIBE(MultiChestOpenAnimationPopup)

void DailyChestOpenAnimationPopup::Present(const DailyChestService::OpenedChest& chest) {
    Popup::New<DailyChestOpenAnimationPopup>()
        .OnOpen([settings = chest.Chest->ChestSO()](DailyChestOpenAnimationPopup& popup) {
            popup.Initialize(settings);
        })
        .SetPriority(0);
    RewardPopup::Present(chest.Rewards).SetPriority(1);
}

// The arguments are taken by value because the coroutine may wait long after its caller has
// returned.
Task<> MultiChestOpenAnimationPopup::PresentInLobby(Ref<ChestSO> chest, std::vector<RewardData> rewards,
                                                    int order) {
    co_await tasks::Until(&RewardPopup::IsInLobby);
    // Each order takes two neighbouring priorities: order 0 gets 1 and 2, order 1 gets 3 and 4. So
    // the rewards of a chest come before the animation of the next.
    const int priority = 1 + 2 * order;
    Popup::New<MultiChestOpenAnimationPopup>()
        .OnOpen([chest](MultiChestOpenAnimationPopup& popup) { popup.Initialize(chest); })
        .SetPriority(priority);
    Popup::New<CustomizableOfferRewardPopup>()
        .OnOpen([all = FlyingCurrencyService::AggregateRewards(rewards)](
                    CustomizableOfferRewardPopup& popup) { popup.Initialize(all, true); })
        .SetPriority(priority + 1);
}

void DailyChestOpenAnimationPopup::Initialize(const Ref<ChestSO>& chest) {
    _chestSO = chest;
    for (const auto& icon : _chestIcons) icon->SetSprite(chest->Icon);
}

void DailyChestOpenAnimationPopup::OnAnimationChangeToOpen() {
    for (const auto& icon : _chestIcons) icon->SetSprite(_chestSO->OpenedState);
}

}  // namespace ombrik
