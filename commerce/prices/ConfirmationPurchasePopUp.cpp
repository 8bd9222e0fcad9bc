/*
 * Fills a confirmation popup with the goods, price and bonus of a purchase, and sees the purchase
 * through until the popup closes. The popup writes its id into the overlay data, picks an overlay
 * and shows it; the overlay later closes the popup through that id. Payment goes one of two ways:
 * the overlay's PurchaseButton runs the transaction, or, if the data brings OnPurchaseButtonClick,
 * a plain button calls that instead. A purchase error closes the popup too, and is listened for
 * only between Show and Hide.
 */
#include "commerce/prices/ConfirmationPurchasePopUp.h"

#include "commerce/offers/FirstOpUp.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/BaseGameContext.h"
#include "framework/views/UIService.h"
#include "items/ItemSO.h"
#include "items/RaritySO.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"

namespace ombrik {

DESCRIBE(ConfirmationPurchaseOverlay, _transactionLocation, (_icon, Optional), (_titleText, Optional),
         (_descriptionText, Optional), (_amountText, Optional), (_priceText, Optional),
         (_firstOpText, Optional), _confirmButton, _purchaseButton, OnBackClicked)
DESCRIBE(ConfirmationPurchaseBundleOverlay, _icons, _amountTexts)
DESCRIBE(ConfirmationPurchasePopUp, _bundleConfirmationOverlay)

namespace {

// Lets overlays leave out the texts that are described as optional.
void SetText(const Ref<Text>& text, const std::string& value) {
    if (text) text->SetText(value);
}

}  // namespace

void ConfirmationPurchaseOverlayViewData::Show(const ItemSO& goods, const std::string& amount) {
    Title = goods.Name();
    // Goods without a rarity leave Description as it was; if it is empty, the overlay hides that
    // text. Price isn't set here, so the caller has to fill it in.
    if (goods.Rarity) Description = goods.Rarity->ColoredLocalizedName();
    Icon = goods.OfferIcon();
    Amount = amount;
}

void ConfirmationPurchaseOverlay::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                                       const Action& onShowCompleted) {
    if (const auto purchase = std::dynamic_pointer_cast<ConfirmationPurchaseOverlayViewData>(data)) {
        if (_icon) _icon->SetSprite(purchase->Icon);
        SetText(_titleText, purchase->Title);
        SetText(_amountText, purchase->Amount);
        SetText(_priceText, purchase->Price);
        SetText(_descriptionText, purchase->Description);
        if (_descriptionText) _descriptionText->Owner()->SetActive(!purchase->Description.empty());
        const auto& bonus = purchase->FirstOpUpController;
        const bool hasBonus = bonus && bonus->IsAvailable();
        if (hasBonus) SetText(_firstOpText, bonus->GetBonusText());
        // Switches the parent of the text, so whatever else sits under that parent disappears
        // along with the bonus.
        if (_firstOpText) _firstOpText->Owner()->Parent()->SetActive(hasBonus);
        // Exactly one of the two buttons is active. Without OnPurchaseButtonClick the data must
        // have a PurchaseTransaction, because the other branch uses it unchecked.
        const bool isPaidElsewhere = bool(purchase->OnPurchaseButtonClick);
        _confirmButton->Owner()->SetActive(!isPaidElsewhere);
        _purchaseButton->Owner()->SetActive(isPaidElsewhere);
        if (isPaidElsewhere) {
            // An overlay can be shown repeatedly. Without this, a second Show would add a second
            // handler, and one click would pay twice.
            _purchaseButton->Clicked.RemoveAll();
            _purchaseButton->Clicked.Add(this, &ConfirmationPurchaseOverlay::OnConfirmClicked);
        } else {
            // Remembered for Update, which closes the popup once the transaction holds another
            // result.
            _goods = purchase->PurchaseTransaction->Result;
            _confirmButton->ShowPopUps(false, true);
            // Assigning to _start drops the listener of the purchase shown before, so only the
            // current bonus is told of a start.
            _start = _confirmButton->OnPurchaseStarted.Add([bonus] {
                if (bonus) bonus->OnPurchaseStarted();
            });
            // The callback compares the data, because this popup may show another purchase when the store answers.
            _confirmButton->Initialize(
                purchase->PurchaseTransaction, true, purchase->ParentPopUpId,
                [self = Ref(this), purchase](bool paid) {
                    // An unpaid result leaves the popup open, so the player can try again. The
                    // check of self covers an overlay that is gone by then.
                    if (paid && self && self->GetViewDataImplementation<IViewData>() == purchase)
                        self->OnBackClicked();
                },
                purchase->FlyingCurrencyPosition, purchase->TransactionLocation);
        }
    }
    BaseOverlay::Show(data, onShowStarted, onShowCompleted);
}

void ConfirmationPurchaseOverlay::OnBackClicked() {
    // Reads the id from the data, so it works only after the popup has set ParentPopUpId; the
    // default is -1.
    GetUIService()->HidePopUp(
        GetViewDataImplementation<ConfirmationPurchaseOverlayViewData>()->ParentPopUpId);
}

void ConfirmationPurchaseOverlay::Update() {
    const auto purchase = GetViewDataImplementation<ConfirmationPurchaseOverlayViewData>();
    // Purchases paid by other code are skipped, since Show doesn't set _goods for them.
    if (!purchase || !purchase->PurchaseTransaction || purchase->OnPurchaseButtonClick) return;
    const auto& goods = purchase->PurchaseTransaction->Result;
    // Compares pointers, so a new result object counts as a change even if its contents are equal.
    // The exchange stores it at once, so one change asks for one close and not one in every frame.
    if (std::exchange(_goods, goods) != goods) OnBackClicked();
}

void ConfirmationPurchaseOverlay::OnConfirmClicked() {
    // The payment is started first, while the popup and its data are still in place.
    GetViewDataImplementation<ConfirmationPurchaseOverlayViewData>()->OnPurchaseButtonClick();
    OnBackClicked();
}

void ConfirmationPurchaseBundleOverlay::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                                             const Action& onShowCompleted) {
    if (const auto purchase = std::dynamic_pointer_cast<ConfirmationPurchaseOverlayViewData>(data)) {
        // Goes through the slots, not the goods, so that slots left from a larger bundle are
        // hidden: with five slots and three icons, the last two go.
        for (std::size_t i = 0; i < _icons.size(); ++i)
            _icons[i]->Owner()->Parent()->SetActive(i < purchase->Icons.size());
        Guarded("ConfirmationPurchaseBundleOverlay.Show", [&] {
            for (std::size_t i = 0; i < purchase->Icons.size(); ++i) {
                // With more icons than slots, or fewer amounts than icons, at throws. The guard
                // encloses the whole loop, so the entries before that point stay filled and the
                // base Show below still runs.
                _icons.at(i)->SetSprite(purchase->Icons[i]);
                _amountTexts.at(i)->SetText(purchase->Amounts.at(i));
            }
        });
    }
    ConfirmationPurchaseOverlay::Show(data, onShowStarted, onShowCompleted);
}

void ConfirmationPurchasePopUp::Show(std::shared_ptr<IViewData> data, const Action& onShowStarted,
                                     const Action& onShowCompleted) {
    IAPPurchaseHandler::OnPurchaseError().Add(this, &ConfirmationPurchasePopUp::OnPurchaseError);
    if (const auto purchase = std::dynamic_pointer_cast<ConfirmationPurchasePopUpViewData>(data)) {
        // Must come before the overlay is shown, because Show hands this id on to the confirm
        // button. ConfirmationOverlayData must not be null here.
        purchase->ConfirmationOverlayData->ParentPopUpId = Id();
        if (const auto overlay = ChooseOverlay(*purchase)) overlay->Show(purchase->ConfirmationOverlayData);
    }
    BasePopUp::Show(data, onShowStarted, onShowCompleted);
}

void ConfirmationPurchasePopUp::Hide(const Action& onHideStarted, const Action& onHideCompleted) {
    // Undoes what Show added; otherwise a hidden popup would still react to errors of later
    // purchases.
    IAPPurchaseHandler::OnPurchaseError().Remove(this, &ConfirmationPurchasePopUp::OnPurchaseError);
    BasePopUp::Hide(onHideStarted, onHideCompleted);
}

Ref<ConfirmationPurchaseOverlay> ConfirmationPurchasePopUp::ChooseOverlay(
    const ConfirmationPurchasePopUpViewData& data) const {
    // A bundle takes its own overlay whatever OverlayCurrency says.
    if (data.IsBundle) return _bundleConfirmationOverlay;
    if (const auto overlay = GetConfirmationOverlay(data.OverlayCurrency)) return overlay;
    GetLogger().LogError(Format("No confirmation overlay found for {0}, falling back to {1}",
                                NameOf(data.OverlayCurrency), NameOf(TransactionLocation::IAPGemsPack)),
                         Name());
    // This can be null as well, if the popup has no such overlay, which is why Show checks the
    // result.
    return GetConfirmationOverlay(TransactionLocation::IAPGemsPack);
}

Ref<ConfirmationPurchaseOverlay> ConfirmationPurchasePopUp::GetConfirmationOverlay(
    TransactionLocation overlayCurrency) const {
    for (const auto& overlay : Owner()->GetComponentsInChildren<ConfirmationPurchaseOverlay>(true)) {
        // The first match wins, so two overlays with the same location would leave the second one
        // unreachable.
        if (overlay->TransactionLocation() == overlayCurrency) return overlay;
    }
    return nullptr;
}

void ConfirmationPurchasePopUp::OnPurchaseError(ProductReceivedInfo) { GetUIService()->HidePopUp(Id()); }

}  // namespace ombrik
