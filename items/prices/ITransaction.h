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
    // Shared by all who show this price. Whoever shows it for long holds it, and calls DisposeChecker at the end: with the
    // last of them it goes, and the next question makes a new one.
    const std::shared_ptr<ombrik::PurchasableChecker>& PurchasableChecker() {
        if (!_checker) _checker = MakeChecker();
        return _checker;
    }
    void DisposeChecker() {
        if (_checker.use_count() == 1) _checker = nullptr;
    }

    virtual std::string GetPriceText(Color purchasable, Color notPurchasable) const = 0;
    // Currencies are paid inside this call, and `onComplete` runs in it: whoever sells gives the goods there, without a
    // wait in between.
    virtual void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) = 0;
    virtual void TransactionShown(TransactionLocation location) {}

protected:
    virtual std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() = 0;

private:
    std::shared_ptr<ombrik::PurchasableChecker> _checker;
};

// What to offer to somebody who presses a price that they can't pay.
class INotPurchasableCallback {
public:
    virtual ~INotPurchasableCallback() = default;
    virtual void OnNotPurchasable() = 0;
};

}  // namespace ombrik
