#pragma once

#include "items/prices/IAPTransaction.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Text;

// Base of the buttons that sell one product for real money. Whoever grants it hears of it from the IAPPurchaseHandler, also when
// the button has gone; the button only shows what was bought.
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
    virtual void PurchaseCompleted() = 0;  // it is granted already
    virtual void InitializationCompleted(bool works);

    bool HasBeenPurchased = false;  // before, for analytics

private:
    void PurchaseConcluded(ProductReceivedInfo product, bool succeeded);
    IAPTransaction& Transaction();

    Ref<Text> _costDisplayText;
    ombrik::TransactionLocation _transactionLocation = TransactionLocation::IAPStore;
    OfferType _offerType = OfferType::None;
    std::shared_ptr<IAPTransaction> _transaction;
};

}  // namespace ombrik
