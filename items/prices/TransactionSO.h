#pragma once

#include "items/currencies/CurrencySO.h"
#include "items/prices/ITransaction.h"
#include "items/rewards/RewardSO.h"

namespace ombrik {

// What a purchase gives.
class ITransactionResult : public Described {
    DESCRIBED_CLASS(ITransactionResult, Described)

public:
    virtual std::vector<std::shared_ptr<ItemDrop>> GetDrops() const = 0;  // everything that it may contain
    // Grants it; `position` is a point of the screen from which it flies.
    virtual void OnTransactionCompleted(Vec2 position, TransactionLocation location) const = 0;
};

class ClaimReward : public ITransactionResult {
    DESCRIBED_CLASS(ClaimReward, ITransactionResult)

public:
    int Amount() const { return _amount; }
    const Ref<ItemSO>& Reward() const { return _reward; }
    std::vector<std::shared_ptr<ItemDrop>> GetDrops() const override;
    void OnTransactionCompleted(Vec2 position, TransactionLocation location) const override;

private:
    Ref<ItemSO> _reward;
    int _amount = 0;
    RewardOptionList _options;
};

// Rolls a table of rewards, grants the result and shows it.
class RewardTransactionResult : public ITransactionResult {
    DESCRIBED_CLASS(RewardTransactionResult, ITransactionResult)

public:
    std::vector<std::shared_ptr<ItemDrop>> GetDrops() const override {
        return _rewards->GetPossibleRewards(_amount);
    }
    void OnTransactionCompleted(Vec2 position, TransactionLocation location) const override;

private:
    Ref<RewardSO> _rewards;
    int _amount = 1;
};

// Gives as much of a currency as the gems are worth at the moment.
class ConvertTransactionResult : public ITransactionResult {
    DESCRIBED_CLASS(ConvertTransactionResult, ITransactionResult)

public:
    std::vector<std::shared_ptr<ItemDrop>> GetDrops() const override;
    void OnTransactionCompleted(Vec2 position, TransactionLocation location) const override;

private:
    int AmountNow() const;  // raises a NotFoundError if gems can't be converted into that currency

    Ref<CurrencySO> _reward;
    double _amount = 0;  // gems
    double _discount = 1;
};

// Something to buy: a price, and what it gives. Products for real money lie below assets/shop.
//
//     {"type": "TransactionSO", "transaction": {"CurrencyTransaction": {"currency": "items/Diamonds", "amount": 10}},
//      "result": {"ClaimReward": {"reward": "items/RankToken", "amount": 5}}}
class TransactionSO : public Asset {
    DESCRIBED_CLASS(TransactionSO, Asset)

public:
    const Ref<Sprite>& ShopIcon() const { return _shopIcon; }
    std::string GetFailedPurchaseLocalizedText() const;
    // Check this before the price is taken. False, with an error in the log, if a part of the result can't be granted.
    bool CanBeGranted() const;

    // Grants the result, which flies from `position`. Call it when the price has been paid.
    void Give(Vec2 position, TransactionLocation location) const;

    // The definition that sells this product of the store, or null.
    static Ref<TransactionSO> OfProduct(std::string_view productId);

    std::shared_ptr<ITransaction> Transaction;
    std::shared_ptr<ITransactionResult> Result;

private:
    Ref<Sprite> _shopIcon;
    std::string _failedPurchaseLocKey;
};

}  // namespace ombrik
