#pragma once

#include "common/names/OfferType.h"
#include "items/prices/ITransaction.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {

// Purchasable while the store works.
class IAPAvailability : public PurchasableChecker, public INotPurchasableCallback {
    DESCRIBED_CLASS(IAPAvailability, PurchasableChecker)

public:
    IAPAvailability();
    void OnNotPurchasable() override;  // says that the store can't be reached

private:
    void OnStatusUpdate(IAPStatus status) {
        SetPurchasable(status.iapInitializationState == IAPInitializationState::Initialized);
    }
};

// A price in real money. The store answers later, perhaps only after the next start of the game. The purchase
// is then granted from the TransactionSO of its product.
class IAPTransaction : public ITransaction {
    DESCRIBED_CLASS(IAPTransaction, ITransaction)

public:
    IAPTransaction() = default;
    IAPTransaction(std::string iapProductKey, OfferType offer, bool repeatable)
        : _iapProductKey(std::move(iapProductKey)), _offerType(offer), _repeatable(repeatable) {}
    ~IAPTransaction() override { StopWaiting(); }  // nobody else would let the player go on

    const std::string& ProductId() const { return _iapProductKey; }
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override;
    // Reports false while another purchase waits for the store's answer. If none comes for a minute, the player may go on;
    // the callback still runs when it does. That may show another price, with which this one goes. Goods are granted as
    // IAPPurchaseHandler says.
    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override;
    void TransactionShown(TransactionLocation location) override;

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override {
        return std::make_shared<IAPAvailability>();
    }

private:
    void PurchaseConcluded(const ProductReceivedInfo& product, bool succeeded);
    void StopWaiting();

    std::string _iapProductKey;
    OfferType _offerType = OfferType::None;
    bool _repeatable = false;
    TransactionLocation _location{};
    OnComplete _onComplete;
    std::function<void()> _closeProcessingPopup;  // set while the player waits
    double _endOfPatience = 0;                    // in real time since start-up
    ScopedConnection _conclusion, _deferral;
};

}  // namespace ombrik
