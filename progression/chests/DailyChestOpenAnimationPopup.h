#pragma once

#include <vector>

#include "framework/popups/Popup.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

class Image;

// A chest falls, trembles and opens. The player owns its contents already; they are shown afterwards.
class DailyChestOpenAnimationPopup : public Popup {
    DESCRIBED_CLASS(DailyChestOpenAnimationPopup, Popup)

public:
    // Shows the animation, and then the popup with the rewards, when no other popup is open.
    static void Present(const DailyChestService::OpenedChest& chest);

    void Initialize(const Ref<ChestSO>& chest);

    // Called by the animation.
    void OnAnimationChangeToOpen();
    void OnAnimationComplete() { Close(); }

private:
    std::vector<Ref<Image>> _chestIcons;
    Ref<ChestSO> _chestSO;
};

// For the chests of an offer: one animation for all equal ones.
class MultiChestOpenAnimationPopup : public DailyChestOpenAnimationPopup {
    DESCRIBED_CLASS(MultiChestOpenAnimationPopup, DailyChestOpenAnimationPopup)

public:
    // Popups with a lower `order` come first. After a late answer of the store they wait until a run is over.
    static Task<> PresentInLobby(Ref<ChestSO> chest, std::vector<RewardData> rewards, int order);
};

}  // namespace ombrik
