/*
 * Declares the popup for an offer with self-chosen items, and the tile it uses for each choice. A
 * tile knows its reward and state and reports presses, while the popup decides which state the
 * tiles get.
 */
#pragma once

#include <optional>
#include <vector>

#include "commerce/offers/OfferPackConfigService.h"
#include "framework/popups/Popup.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class Button;
class PurchaseButton;
class Text;

// Disabled means that the choice is full. Items that the player may not have don't get a tile in
// the first place.
DESCRIBED_ENUM(SelectableItemState, Disabled, Deselected, Selected)

// One of the items to choose from.
class SelectableOfferItemView : public Component {
    DESCRIBED_CLASS(SelectableOfferItemView, Component)

public:
    void Initialize(const RewardAmountPair& reward);
    void SetState(SelectableItemState state);
    SelectableItemState State() const { return _state; }

    const RewardAmountPair& Reward() const { return _reward; }
    // Raised for a press on the tile, which leaves its own state alone. The popup answers with
    // SetState.
    Event<> SelectPressed;

    void OnCreated() override;

private:
    Ref<Button> _button;
    Ref<SceneObject> _rewardContainer, _selectIndicator;
    float _rewardSize = 150;
    RewardAmountPair _reward;
    SelectableItemState _state{};
};

// An offer that players put together: it has a fixed part, and a number of items that they pick themselves.
class CustomizableOfferPopup : public Popup {
    DESCRIBED_CLASS(CustomizableOfferPopup, Popup)

public:
    static constexpr OfferType OFFER_TYPE = OfferType::CUSTOMIZABLE_OFFER;

    void OnDisabled() override;
    void Update() override;

protected:
    void OnOpen() override;

private:
    void OnSelectPressed(const Ref<SelectableOfferItemView>& item);
    void Refresh();
    std::vector<RewardAmountPair> Picks() const;
    void BindPrice();

    Ref<Text> _timerText, _hint;
    Ref<SceneObject> _baseRewardContainer;
    Ref<PurchaseButton> _purchaseButton;
    // The tile at an index shows the selectable reward at the same index.
    std::vector<Ref<SelectableOfferItemView>> _selectableItems;
    // Holds what is left after filtering for this player, with SelectionAmount lowered to match.
    CustomizableOfferRewards _offerRewards;
    std::optional<DateTime> _endTime;
};

}  // namespace ombrik
