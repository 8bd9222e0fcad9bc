/*
 * Switches between two buttons for claiming all offers, one paid with a video and one with
 * diamonds. Either may be missing: ButtonFor then returns null and the other methods pass over it.
 */
#include "run/shop/ClaimAllButtonView.h"

#include "commerce/CurrencyTransactionButton.h"
#include "commerce/ads/RewardedADButtonController.h"
#include "framework/screens/GameplayScreen.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/controls/Button.h"
#include "run/shop/offers/ShopOfferPlan.h"

namespace ombrik {

// Call it once, since each call adds the callback to both buttons again.
void ClaimAllButtonView::Initialize(const std::function<void(bool)>& onCompleted) {
    if (_rewardedVideoButton) _rewardedVideoButton->OnRewardedADCompleted->Add(onCompleted);
    if (_diamondsButton) _diamondsButton->TransactionCompleted.Add(onCompleted);
    HideBoth();
}

Ref<SceneObject> ClaimAllButtonView::ButtonFor(bool useDiamonds) const {
    if (useDiamonds) return _diamondsButton ? _diamondsButton->Owner() : nullptr;
    return _rewardedVideoButton ? _rewardedVideoButton->Owner() : nullptr;
}

// Doesn't hide the other button; call HideBoth first when the kind of payment changes.
void ClaimAllButtonView::Show(const ClaimAllOffer& offer, bool canBePressed) {
    const auto button = ButtonFor(offer.UseDiamonds);
    if (!button) return;
    button->SetActive(true);
    button->GetComponent<Button>()->SetInteractable(canBePressed);
    if (!offer.UseDiamonds) return;
    _diamondsButton->Initialize(offer.DiamondPrice);
    // Asks the screen to keep the diamond display for this button until HideBoth withdraws the
    // request.
    if (const auto screen = GameplayScreen::Current()) screen->AddDiamondDisplayEnforcer(_diamondsButton);
}

void ClaimAllButtonView::HideBoth() {
    for (const bool useDiamonds : {false, true}) {
        if (const auto button = ButtonFor(useDiamonds)) button->SetActive(false);
    }
    if (const auto screen = GameplayScreen::Current()) screen->RemoveDiamondDisplayEnforcer(_diamondsButton);
}

bool ClaimAllButtonView::IsShowing(bool useDiamonds) const {
    const auto button = ButtonFor(useDiamonds);
    return button && button->IsActive();
}

// A grayed button stays active, so IsShowing remains true for it, while a hidden one gives false.
void ClaimAllButtonView::MarkSpent(bool useDiamonds, bool graysOutInsteadOfHiding) {
    const auto button = ButtonFor(useDiamonds);
    if (!button) return;
    if (graysOutInsteadOfHiding)
        button->GetComponent<Button>()->SetInteractable(false);
    else
        button->SetActive(false);
}

}  // namespace ombrik
