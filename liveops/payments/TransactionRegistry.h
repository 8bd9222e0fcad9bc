#pragma once

#include <functional>
#include <memory>
#include <string>

#include "liveops/payments/Transaction.h"

namespace ombrik::Tesker {

// Keeps all unfinished purchases, even over restarts. The payment, the rewards and the note that they were
// given reach the disk in one step. A purchase that the store reports again isn't rewarded twice.
class TransactionRegistry {
public:
    using Rewarding = std::function<bool(const std::shared_ptr<Transaction>&)>;

    // Called at each start of the package: continues unfinished purchases. `canReward` is asked before anything is paid.
    static void Initialize(Rewarding rewarding, Rewarding canReward = nullptr);
    static void Start(const std::shared_ptr<Transaction>& transaction);
    static void Restore(const std::shared_ptr<Transaction>& transaction);  // continues a paid purchase
    // Null if there is none. One that began since this start of the game comes first.
    static std::shared_ptr<Transaction> GetTransactionByPurchaseId(const std::string& purchaseId);
    static std::shared_ptr<Transaction> GetTransactionBySKU(const std::string& productId);
    static Event<std::shared_ptr<TransactionReceipt>, bool>& TransactionCompleted();
};

}  // namespace ombrik::Tesker
