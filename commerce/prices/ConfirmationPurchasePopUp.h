#pragma once

#include "framework/views/BaseView.h"
#include "items/prices/TransactionSO.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

class FirstOpUpController;
class Image;
class ItemSO;
class PurchaseButton;
class Text;

struct ConfirmationPurchaseOverlayViewData : IViewData {
    void Show(const ItemSO& goods, const std::string& amount);

    std::string Title, Description, Amount, Price;
    Ref<Sprite> Icon;
    Ref<TransactionSO> PurchaseTransaction;
    std::function<void()> OnPurchaseButtonClick;           // if set, pays instead of the overlay's own button
    Ref<ombrik::FirstOpUpController> FirstOpUpController;  // the bonus that comes with the purchase, or null
    Vec2 FlyingCurrencyPosition;
    ombrik::TransactionLocation TransactionLocation{};
    int ParentPopUpId = -1;
    // The amounts in a bundle, one for each item.
    std::vector<std::string> Amounts;
    std::vector<Ref<Sprite>> Icons;
};

// Shows what the player is about to buy, and has the button that buys it. It closes if something else is sold there
// meanwhile: at midnight deals change.
class ConfirmationPurchaseOverlay : public BaseOverlay {
    DESCRIBED_CLASS(ConfirmationPurchaseOverlay, BaseOverlay)

public:
    std::string Name() const override { return "ConfirmationPurchasePopUp"; }
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void OnBackClicked();  // closes it without buying
    void Update() override;
    ombrik::TransactionLocation TransactionLocation() const { return _transactionLocation; }

private:
    void OnConfirmClicked();

    ombrik::TransactionLocation _transactionLocation{};  // the kind of purchase that it confirms
    Ref<Image> _icon;
    Ref<Text> _titleText, _descriptionText, _amountText, _priceText, _firstOpText;  // each may be null
    Ref<PurchaseButton> _confirmButton;
    Ref<Button> _purchaseButton;  // for purchases that other code pays
    ScopedConnection _start;
    std::shared_ptr<ITransactionResult> _goods;  // that it shows
};

class ConfirmationPurchaseBundleOverlay : public ConfirmationPurchaseOverlay {
    DESCRIBED_CLASS(ConfirmationPurchaseBundleOverlay, ConfirmationPurchaseOverlay)

public:
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;

private:
    std::vector<Ref<Image>> _icons;
    std::vector<Ref<Text>> _amountTexts;
};

struct ConfirmationPurchasePopUpViewData : IViewData {
    Ref<TransactionSO> PurchaseTransaction;
    TransactionLocation OverlayCurrency{};  // decides which overlay is shown
    std::shared_ptr<ConfirmationPurchaseOverlayViewData> ConfirmationOverlayData;
    bool IsBundle = false;
};

// Asks before a purchase. It closes if the store refuses.
class ConfirmationPurchasePopUp : public BasePopUp {
    DESCRIBED_CLASS(ConfirmationPurchasePopUp, BasePopUp)

public:
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void Hide(const Action& onHideStarted = {}, const Action& onHideCompleted = {}) override;
    Ref<ConfirmationPurchaseOverlay> GetConfirmationOverlay(TransactionLocation overlayCurrency) const;

private:
    void OnPurchaseError(ProductReceivedInfo product);
    Ref<ConfirmationPurchaseOverlay> ChooseOverlay(const ConfirmationPurchasePopUpViewData& data) const;

    Ref<ConfirmationPurchaseBundleOverlay> _bundleConfirmationOverlay;
};

}  // namespace ombrik
