/*
 * Runs the popup in which players choose a number of items to go with a fixed reward. OnOpen
 * filters the configured rewards and fills the tiles, and a press on a tile goes through
 * OnSelectPressed to Refresh. The tiles' states are the only record of the choice: Picks() reads
 * them whenever it is needed. Refresh then binds the purchase button to a new transaction with the
 * current picks, and Update counts down and closes the popup after a purchase.
 */
#include "commerce/offers/CustomizableOfferPopup.h"

#include <algorithm>

#include "commerce/offers/IOfferService.h"
#include "commerce/prices/NotedTransaction.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/localization/Localization.h"
#include "common/utility/UsefulExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/views/RewardView.h"
#include "items/views/RewardViewProvider.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(SelectableOfferItemView, _button, _rewardContainer, _selectIndicator, _rewardSize)
DESCRIBE(CustomizableOfferPopup, _timerText, _hint, _baseRewardContainer, _purchaseButton, _selectableItems)

namespace {

void ShowReward(const IReward& reward, const Ref<SceneObject>& container, float size) {
    const auto view = GetItemService()->RewardViewProvider().GetView(reward, container);
    view->SetSize(size, size);
    view->SetInteractable(false);
}

// What this player may choose from.
CustomizableOfferRewards AllowedPart(CustomizableOfferRewards rewards) {
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    // The parameter is a copy, so the filter leaves the shared config as it was.
    std::erase_if(rewards.SelectableRewards, [&](const auto& reward) {
        return ages->IsItemRestricted(reward.Reward->Id) || !GetWallet()->HasUse(reward.Reward->Id);
    });
    // Has to follow the removal. If 3 picks are asked for and 2 items are left, 2 picks are
    // enough. Otherwise Refresh would block the purchase for good.
    rewards.SelectionAmount = std::min(rewards.SelectionAmount, ToInt(rewards.SelectableRewards.size()));
    return rewards;
}

}  // namespace

// The items to choose from

void SelectableOfferItemView::OnCreated() {
    _button->Clicked.Add([this] { SelectPressed.Raise(); });
}

void SelectableOfferItemView::Initialize(const RewardAmountPair& reward) {
    _reward = reward;
    ShowReward(reward, _rewardContainer, _rewardSize);
    SetState(SelectableItemState::Deselected);
}

void SelectableOfferItemView::SetState(SelectableItemState state) {
    _state = state;
    _selectIndicator->SetActive(state == SelectableItemState::Selected);
    // A selected tile stays pressable, so that the pick can be taken back.
    _button->SetInteractable(state != SelectableItemState::Disabled);
}

// The offer

void CustomizableOfferPopup::OnOpen() {
    FlyingCurrencyService::Instance()->ForceSideInventory = true;  // this popup covers the counters
    const auto& config = BaseGameContext::Get<OfferPackConfigService>()->GetOfferConfig(OFFER_TYPE);
    _offerRewards = AllowedPart(config.CustomizableOfferRewards.value_or(CustomizableOfferRewards()));
    // The end is worked out once here, and Update counts down to it.
    _endTime = IOfferService::TryGetTimedOfferEnd(OFFER_TYPE);
    ShowReward(_offerRewards.BaseReward, _baseRewardContainer, 190);
    for (std::size_t i = 0; i < _selectableItems.size(); ++i) {
        const auto& item = _selectableItems[i];
        // Tiles beyond the number of rewards are hidden and get no handler, so they can't become
        // picks.
        const bool isThere = i < _offerRewards.SelectableRewards.size();
        item->Owner()->SetActive(isThere);
        if (!isThere) continue;
        item->Initialize(_offerRewards.SelectableRewards[i]);
        // The handler holds its own reference to the tile, as the loop's variable is gone by the
        // time of a press.
        item->SelectPressed.Add(this, [this, item] { OnSelectPressed(item); });
    }
    IOfferService::MarkAsShown(OFFER_TYPE);
    Refresh();
}

void CustomizableOfferPopup::OnDisabled() {
    // The service may already be gone when the popup is disabled. The flag is shared, so leaving
    // it set would affect what comes after this popup.
    if (const auto flight = FlyingCurrencyService::Instance()) flight->ForceSideInventory = false;
}

void CustomizableOfferPopup::OnSelectPressed(const Ref<SelectableOfferItemView>& item) {
    const bool wasSelected = item->State() == SelectableItemState::Selected;
    // With a full choice, a press can still take a pick back but can't add one.
    if (!wasSelected && std::ssize(Picks()) >= _offerRewards.SelectionAmount) return;
    item->SetState(wasSelected ? SelectableItemState::Deselected : SelectableItemState::Selected);
    // Counted again, since the press has just changed the picks. With a SelectionAmount of 2, the
    // second pick disables the remaining tiles, and taking one back enables them again.
    const bool isFull = std::ssize(Picks()) >= _offerRewards.SelectionAmount;
    for (const auto& other : _selectableItems)
        if (other->State() != SelectableItemState::Selected)
            other->SetState(isFull ? SelectableItemState::Disabled : SelectableItemState::Deselected);
    Refresh();
}

// The picks come in the order of the tiles, not in the order of the presses.
std::vector<RewardAmountPair> CustomizableOfferPopup::Picks() const {
    std::vector<RewardAmountPair> picks;
    for (const auto& item : _selectableItems)
        if (item->State() == SelectableItemState::Selected) picks.push_back(item->Reward());
    return picks;
}

void CustomizableOfferPopup::Refresh() {
    // With a SelectionAmount of 3 and one pick, 2 are missing: the hint asks for 2 more and the
    // purchase stays blocked.
    const int missing = _offerRewards.SelectionAmount - static_cast<int>(Picks().size());
    _hint->SetText(missing > 0 ? Format(Localization::GetTranslation("l_pick_more"), missing)
                               : Localization::GetTranslation("l_picked_all"));
    BindPrice();
    _purchaseButton->ForceBlockPurchase(missing > 0);
}

void CustomizableOfferPopup::BindPrice() {
    // The picks are copied into the transaction, so the button must be bound again after each
    // change, or it would save an earlier choice. The fixed reward is added because SavePicks
    // replaces the whole saved content.
    auto rewards = Picks();
    rewards.push_back(_offerRewards.BaseReward);
    const auto& config = BaseGameContext::Get<OfferPackConfigService>()->GetOfferConfig(OFFER_TYPE);
    _purchaseButton->Initialize(
        std::make_shared<NotedTransaction>(
            config.ProductKey, OFFER_TYPE, IOfferService::TryGetPurchaseDate(OFFER_TYPE).has_value(),
            [rewards = std::move(rewards)] { return IOfferService::SavePicks(OFFER_TYPE, rewards); }),
        [self = Ref(this)](bool isBought) {
            // The answer may come after the popup is gone.
            if (isBought && self) self->Close();
        },
        IOfferService::GetTransactionLocation(OFFER_TYPE));
}

void CustomizableOfferPopup::Update() {
    // The store may answer to a press in an earlier window.
    if (IOfferService::WasPurchasedInCurrentPeriod(OFFER_TYPE)) return Close();
    // An offer without an end has no countdown, and its button stays.
    if (!_endTime) return;
    // Kept from going below zero, so the timer stops at zero instead of showing negative time.
    const TimeSpan left = std::max(*_endTime - Realtime::UtcNow(), TimeSpan());
    _timerText->SetText(UsefulExtensions::ToTimerString(left));
    // When time is up, only the button goes. The popup stays open, and the check above can still
    // close it if a purchase comes through.
    if (left <= TimeSpan()) _purchaseButton->Owner()->SetActive(false);
}

}  // namespace ombrik
