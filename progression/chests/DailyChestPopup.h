#pragma once

#include <functional>
#include <vector>

#include "framework/popups/Popup.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

class Image;
class PurchaseButton;
class RectTransform;
class RvDailyChest;
class StarsView;
class Text;

// One attempt to upgrade a chest: not made yet, successful or failed.
class DailyChestUpgradeStatusView : public Component {
    DESCRIBED_CLASS(DailyChestUpgradeStatusView, Component)

public:
    void Initialize(int slot, std::function<void(bool isPaid)> onUpgrade);
    // `isNext` is true for the next attempt. It can be bought, unless the chest is the best one already.
    // With the chance of success.
    void UpdateView(ChestUpgradeStatus status, bool isNext, bool isBest, float chance);
    Ref<RvDailyChest> Video;  // the price for players without a gem

    // For tutorials, which show it in a state of their choice.
    void SetUpgradeAtEmpty(bool isShown);
    void SetUpgradeAtEmptyMax(bool isShown);
    void SetCanPurchase(bool isShown);
    bool IsMaxEnabled() const;
    const Ref<ombrik::Button>& Button() const;

private:
    Ref<PurchaseButton> _buyUpgrade;
    Ref<SceneObject> _owned, _failed, _empty, _emptyMax;
};

// A daily chest: here players spend boss gems to upgrade it, and open it.
class DailyChestPopup : public Popup {
    DESCRIBED_CLASS(DailyChestPopup, Popup)

public:
    void Initialize(int slotIndex);
    void OpenChest();
    void GoToQuests();
    void GoToShop();
    int SlotIndex() const { return _slotIndex; }
    int NextAttempt() const;  // the number of attempts if all have been made
    const std::vector<Ref<DailyChestUpgradeStatusView>>& UpgradeViews() const { return _upgrades; }
    const Ref<Button>& OpenButton() const { return _openButton; }

    void Update() override;

private:
    void OnUpgrade(int attempt, bool isPaid);
    static void OnVideoWatched(const Ref<DailyChestPopup>& self, int slotIndex);
    void UpdateView();
    void ShowTooltip();
    Routine PlayUpgrade(int attempt, bool isBetter);

    std::vector<Ref<DailyChestUpgradeStatusView>> _upgrades;
    Ref<Image> _chestIcon, _background;
    Ref<Text> _chestName, _gemCount, _infoText;
    Ref<StarsView> _stars;
    Ref<Button> _openButton;
    Ref<SceneObject> _questCTAContainer;
    Ref<RectTransform> _toolTip;
    Ref<Text> _toolTipText;
    Ref<SceneObject> _starPrefab;
    float _starAnimSpeed = 0.25f, _failAnimDelay = 0.25f;
    int _slotIndex = 0;
};

}  // namespace ombrik
