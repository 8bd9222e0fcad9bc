#pragma once

#include <functional>
#include <memory>
#include <string>

#include "items/prices/PurchasableChecker.h"
#include "items/rewards/TransactionLocation.h"
#include "platform/data/Geometry.h"

namespace ombrik {

using OnComplete = std::function<void(bool paid)>;

// A price of any kind: currencies, a video, real money, a cooldown, or nothing.
class ITransaction : public Described {
    DESCRIBED_CLASS(ITransaction, Described)

public:
    // One checker is shared by all views of this price. A view that shows it for long holds the pointer,
    // releases it at the end, and calls DisposeChecker: that deletes the checker if nobody else holds it.
    const std::shared_ptr<ombrik::PurchasableChecker>& PurchasableChecker() {
        if (!_checker) _checker = MakeChecker();
        return _checker;
    }
    void DisposeChecker() {
        if (_checker.use_count() == 1) _checker = nullptr;
    }

    virtual std::string GetPriceText(Color purchasable, Color notPurchasable) const = 0;
    // Prices in currencies are paid during this call, and `onComplete` runs in it. Give the goods there,
    // without waiting for anything.
    virtual void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) = 0;
    virtual void TransactionShown(TransactionLocation location) {}

protected:
    virtual std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() = 0;

private:
    std::shared_ptr<ombrik::PurchasableChecker> _checker;
};

// Offers help to a player who presses a price that he can't pay.
class INotPurchasableCallback {
public:
    virtual ~INotPurchasableCallback() = default;
    virtual void OnNotPurchasable() = 0;
};

}  // namespace ombrik
