#pragma once

#include "items/prices/IAPTransaction.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// Base of the buttons that sell one product for real money. The IAPPurchaseHandler grants the product, even
// if the button has gone in the meantime; the button only shows what was bought.
class IAPButtonController : public Component {
    DESCRIBED_CLASS(IAPButtonController, Component)

public:
    virtual std::string IAPProductKey() const = 0;
    virtual bool CanBePurchased() const = 0;
    void OnPressed();
    Event<> OnPurchaseCompleted;

    void OnFirstFrame() override;
    void OnEnabled() override;

protected:
    virtual void PurchaseCompleted() = 0;  // the product has been granted already
    virtual void InitializationCompleted(bool works);

    bool HasBeenPurchased = false;  // before this purchase; for analytics

private:
    void PurchaseConcluded(ProductReceivedInfo product, bool succeeded);
    IAPTransaction& Transaction();

    Ref<Text> _costDisplayText;
    ombrik::TransactionLocation _transactionLocation = TransactionLocation::IAPStore;
    OfferType _offerType = OfferType::None;
    std::shared_ptr<IAPTransaction> _transaction;
};

}  // namespace ombrik
