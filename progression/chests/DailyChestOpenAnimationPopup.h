#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

class Image;

// A chest falls, trembles and opens. What was in it is owned already, and is shown afterwards.
class DailyChestOpenAnimationPopup : public Popup {
    DESCRIBED_CLASS(DailyChestOpenAnimationPopup, Popup)

public:
    // The show and then the popup with the rewards, when nothing else is open.
    static void Present(const DailyChestService::OpenedChest& chest);

    void Initialize(const Ref<ChestSO>& chest);

    // Called by the animation.
    void OnAnimationChangeToOpen();
    void OnAnimationComplete() { Close(); }

private:
    std::vector<Ref<Image>> _chestIcons;
    Ref<ChestSO> _chestSO;
};

// The chests of an offer: one show for all that are alike.
class MultiChestOpenAnimationPopup : public DailyChestOpenAnimationPopup {
    DESCRIBED_CLASS(MultiChestOpenAnimationPopup, DailyChestOpenAnimationPopup)

public:
    // Those with a lower `order` come first.
    static void Present(const Ref<ChestSO>& chest, const std::vector<RewardData>& rewards, int order);
};

}  // namespace ombrik
