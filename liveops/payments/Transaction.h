#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "liveops/offers/Reward.h"
#include "liveops/payments/Payment.h"
#include "platform/core/Announcement.h"

namespace ombrik::Tesker {

// What is bought, its price, and the offer that sells it.
class TransactionReceipt : public Described {
    DESCRIBED_CLASS(TransactionReceipt, Described)

public:
    std::string ToText() const;
    std::string GetAnalyticsName() const;  // "coins-100_gems"
    std::string GetRewardSha256Hash() const;

    std::string PurchaseId;
    std::shared_ptr<IPrice> Price;
    std::vector<ItemToQuantity> Rewards;
    std::string Uuid;
};

// One purchase: it is paid, the game gives the rewards in the same call, and it ends as a success or a
// failure. Create it only with std::make_shared.
class Transaction : public std::enable_shared_from_this<Transaction> {
public:
    // Raise an InvalidOperationError without a price.
    explicit Transaction(std::shared_ptr<TransactionReceipt> receipt);
    Transaction(const std::string& purchaseId, std::shared_ptr<IPrice> price, const Reward& reward);

    // Fails before anything is paid if the rewards can't be given.
    void Start();
    void ValidatePayment();  // called when the store has been paid
    void Fail();

    const std::shared_ptr<TransactionReceipt>& Receipt() const { return _receipt; }
    bool IsSuccess() const { return _isSuccess; }

    Question<bool, std::shared_ptr<Transaction>> CanReward;  // whether the rewards could be given; optional
    Question<bool, std::shared_ptr<Transaction>> RewardingFunc;             // whether the rewards were given
    Announcement<std::shared_ptr<Transaction>, bool> TransactionCompleted;  // once, with the success

private:
    void OnPaymentState(PaymentState state);
    bool RefreshRewards();
    void Complete(bool succeeded);

    std::shared_ptr<IPayment> _payment;
    std::shared_ptr<TransactionReceipt> _receipt;
    ScopedConnection _paymentStates;
    bool _isSuccess = false;
};

}  // namespace ombrik::Tesker
