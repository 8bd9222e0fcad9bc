#pragma once

#include <functional>
#include <vector>

#include "framework/popups/Popup.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

class Image;
class PurchaseButton;
class StarsView;
class Text;

// One attempt to make a chest better: still to be bought, won or lost.
class DailyChestUpgradeStatusView : public Component {
    DESCRIBED_CLASS(DailyChestUpgradeStatusView, Component)

public:
    void Initialize(std::function<void(bool isPaid)> onUpgrade);
    // `isNext`: it can be bought now, or had for a video.
    void UpdateView(ChestUpgradeStatus status, bool isNext, bool isForVideo);

private:
    Ref<PurchaseButton> _buyUpgrade;
    Ref<SceneObject> _watchVideo;
    Ref<SceneObject> _owned, _failed, _empty;
};

// A chest of the day: players spend boss gems here to make it a better one, and open it.
class DailyChestPopup : public Popup {
    DESCRIBED_CLASS(DailyChestPopup, Popup)

public:
    void Initialize(int slotIndex);
    void OpenChest();
    void WatchVideo();  // whoever has no gem gets a better chest for it, for sure

private:
    void OnUpgrade(int attempt, bool isPaid);
    static void OnVideoWatched(const Ref<DailyChestPopup>& self, int slotIndex);
    int NextAttempt() const;
    void UpdateView();
    Routine PlayUpgrade(int attempt, bool isBetter);

    std::vector<Ref<DailyChestUpgradeStatusView>> _upgrades;
    Ref<Image> _chestIcon, _background;
    Ref<Text> _chestName, _gemCount, _infoText;
    Ref<StarsView> _stars;
    Ref<SceneObject> _starPrefab;
    float _starAnimSpeed = 0.25f, _failAnimDelay = 0.25f;
    int _slotIndex = 0;
};

}  // namespace ombrik
