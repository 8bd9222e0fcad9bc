#pragma once

#include "items/rewards/Rewards.h"
#include "items/views/ItemView.h"

namespace ombrik {

class CanvasGroup;
class Text;

// A reward as all screens show it: its item on a background that tells how rare it is, how much of it, and marks.
// Screens get it from the RewardViewProvider, and give it back with Despawn:
//
//     const auto view = GetItemService()->RewardViewProvider().GetView(reward, row);
//     view->SetSize(200, 240).SetAmountActive(false);
class RewardView : public Component, public IViewRoot {
    DESCRIBED_CLASS(RewardView, Component)

public:
    Ref<RaritySO> Rarity;
    Ref<SceneObject> Background;  // from a pool of its own

    Ref<SceneObject> Root() const override { return _itemView->Root(); }
    const Ref<ombrik::ItemView>& ItemView() const { return _itemView; }
    const std::string& AmountFormatting() const { return _amountFormating; }
    int DecimalFormatting() const { return _decimals; }

    RewardView& SetItem(const Ref<ItemSO>& item);
    RewardView& SetItem(const Item& item);  // for an item that somebody owns
    RewardView& SetIcon(const Ref<Sprite>& icon);
    RewardView& SetRarity(const Ref<RaritySO>& rarity, const Ref<SceneObject>& background);
    RewardView& SetMultiplayableActive(bool isActive);
    RewardView& SetAmount(const std::string& text);
    RewardView& SetAmountWithFormatting(double amount);
    RewardView& SetAmountActive(bool isActive);
    RewardView& SetSize(float width, float height);

    void SetClaimed(bool isClaimed);
    void SetClaimable(bool isClaimable);
    void SetLocked(bool isLocked);
    void SetInteractable(bool isInteractable);
    void Despawn();

private:
    Ref<ombrik::ItemView> _itemView;
    // These may be null.
    Ref<SceneObject> _isMultiplayable, _claimed, _claimable, _locked;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Text> _amount;
    std::string _amountFormating = "{0}";
    int _decimals = 1;
};

// A reward without a background, created by the screen itself.
class LegacyRewardView : public Component, public IViewRoot {
    DESCRIBED_CLASS(LegacyRewardView, Component)

public:
    virtual void Initialize(const RewardData& reward, ItemView::OnSelect onSelect = nullptr);
    virtual void Initialize(const PendingReward& reward, ItemView::OnSelect onSelect = nullptr);

    void SetAmount(const std::string& text);
    void SetAmountActive(bool isActive);
    Ref<SceneObject> Root() const override { return _itemView->Root(); }
    const Ref<ombrik::ItemView>& ItemView() const { return _itemView; }

private:
    Ref<ombrik::ItemView> _itemView;
    std::string _amountFormating = "{0}";
    Ref<Text> _amount;  // may be null
    int _decimals = 1;
};

}  // namespace ombrik
