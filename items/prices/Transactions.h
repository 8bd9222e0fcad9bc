#pragma once

#include <map>
#include <optional>
#include <vector>

#include "items/prices/ITransaction.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class Timer;

// Prices without currencies.

class FreeTransactionChecker : public PurchasableChecker {
    DESCRIBED_CLASS(FreeTransactionChecker, PurchasableChecker)

public:
    FreeTransactionChecker() { SetPurchasable(true); }
};

// A rewarded video. One can always ask for it: see GrindleHelper::ShowRewardedVideo.
class AdTransaction : public ITransaction {
    DESCRIBED_CLASS(AdTransaction, ITransaction)

public:
    AdTransaction() = default;
    explicit AdTransaction(std::string placement) : _placement(std::move(placement)) {}
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override;
    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override;
    void TransactionShown(TransactionLocation location) override;

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override {
        return std::make_shared<FreeTransactionChecker>();
    }

private:
    std::string _placement;
};

class FreeTransaction : public ITransaction {
    DESCRIBED_CLASS(FreeTransaction, ITransaction)

public:
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override;
    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override {
        if (onComplete) onComplete(PurchasableChecker()->IsPurchasable());
    }

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override {
        return std::make_shared<FreeTransactionChecker>();
    }
};

// Free if a condition was true when the transaction was created.
class ConditionalTransactionChecker : public PurchasableChecker {
    DESCRIBED_CLASS(ConditionalTransactionChecker, PurchasableChecker)

public:
    explicit ConditionalTransactionChecker(bool isPurchasable = false) { SetPurchasable(isPurchasable); }
};
class ConditionalTransaction : public ITransaction {
    DESCRIBED_CLASS(ConditionalTransaction, ITransaction)

public:
    ConditionalTransaction() = default;
    explicit ConditionalTransaction(const std::function<bool()>& condition) : _isPurchasable(condition()) {}
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override { return {}; }
    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override {
        if (onComplete) onComplete(PurchasableChecker()->IsPurchasable());
    }

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override {
        return std::make_shared<ConditionalTransactionChecker>(_isPurchasable);
    }

private:
    bool _isPurchasable = false;
};

// Purchasable while all of its children are, or if it has none.
class CompositeChecker : public PurchasableChecker {
    DESCRIBED_CLASS(CompositeChecker, PurchasableChecker)

public:
    using Child = std::shared_ptr<PurchasableChecker>;

    explicit CompositeChecker(const std::vector<Child>& children = {});
    void Add(const Child& child);  // does nothing if it is there already
    void Remove(const Child& child);
    void Recompute();

private:
    std::vector<std::pair<Child, ScopedConnection>> _children;
};

// Something that becomes available again after some time.
class ITimedFeature {
public:
    virtual ~ITimedFeature() = default;
    virtual std::optional<TimeSpan> GetTimeLeft() const = 0;
};

// Becomes purchasable again some hours after each use; the time goes on while the game is closed.
class AnchoredCooldownChecker : public PurchasableChecker {
    DESCRIBED_CLASS(AnchoredCooldownChecker, PurchasableChecker)

public:
    AnchoredCooldownChecker() = default;
    AnchoredCooldownChecker(const std::string& id, int intervalHours);
    void Consume();  // starts the cooldown
    std::optional<TimeSpan> GetTimeLeft() const;

private:
    void Follow(std::shared_ptr<Timer> timer);
    std::string _tag;
    int _intervalHours = 0;
    std::shared_ptr<Timer> _timer;
    ScopedConnection _end;
};

// A price that wraps another one.
class TransactionDecorator : public ITransaction {
    DESCRIBED_CLASS(TransactionDecorator, ITransaction)

public:
    const std::shared_ptr<ITransaction>& Inner() const { return _inner; }
    std::string GetPriceText(Color purchasable, Color notPurchasable) const final {
        return _inner->GetPriceText(purchasable, notPurchasable);
    }

protected:
    std::shared_ptr<ITransaction> _inner;
};

// Allows the inner price to be paid once in a number of hours.
class AnchoredCooldownTransactionDecorator : public TransactionDecorator, public ITimedFeature {
    DESCRIBED_CLASS(AnchoredCooldownTransactionDecorator, TransactionDecorator)

public:
    AnchoredCooldownTransactionDecorator() = default;
    AnchoredCooldownTransactionDecorator(std::shared_ptr<ITransaction> inner, std::string uniqueId,
                                         int intervalHours);

    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override;
    void TransactionShown(TransactionLocation location) override { _inner->TransactionShown(location); }
    std::optional<TimeSpan> GetTimeLeft() const override;
    // Takes effect with the next use.
    void ModifyCooldown(int intervalHours);

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override;

private:
    int _intervalHours = 12;
    std::string _uniqueId;
    std::weak_ptr<CompositeChecker> _composite;
    std::shared_ptr<AnchoredCooldownChecker> _cooldown;
};

// The innermost price, if it is a T.
template <class T>
std::shared_ptr<T> Unwrap(std::shared_ptr<ITransaction> transaction) {
    while (const auto decorator = std::dynamic_pointer_cast<TransactionDecorator>(transaction)) {
        transaction = decorator->Inner();
    }
    return std::dynamic_pointer_cast<T>(transaction);
}

}  // namespace ombrik
