#pragma once

#include <functional>
#include <memory>
#include <string>

#include "liveops/payments/Transaction.h"

namespace ombrik::Tesker {

// Keeps all purchases that haven't ended, over restarts too. Debit, rewards and the note that they were given reach the
// disk in one step; a purchase that the store reports again is never rewarded twice.
class TransactionRegistry {
public:
    using Rewarding = std::function<bool(const std::shared_ptr<Transaction>&)>;

    // At each start of the package: whatever a former start left goes on. `canReward` is asked before anything is paid.
    static void Initialize(Rewarding rewarding, Rewarding canReward = nullptr);
    static void Start(const std::shared_ptr<Transaction>& transaction);
    static void Restore(const std::shared_ptr<Transaction>& transaction);  // it is paid already
    // Null when none is under way. One that began since this start of the game comes first.
    static std::shared_ptr<Transaction> GetTransactionByPurchaseId(const std::string& purchaseId);
    static std::shared_ptr<Transaction> GetTransactionBySKU(const std::string& productId);
    static Event<std::shared_ptr<TransactionReceipt>, bool>& TransactionCompleted();
};

}  // namespace ombrik::Tesker
