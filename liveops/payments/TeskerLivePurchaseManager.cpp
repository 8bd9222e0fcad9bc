#include "liveops/payments/TeskerLivePurchaseManager.h"

#include "liveops/payments/NonConsumablesHelper.h"
#include "liveops/payments/NotedIds.h"
#include "liveops/payments/OneFlush.h"
#include "liveops/payments/TransactionRegistry.h"
#include "platform/data/Describe.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

DESCRIBE(TeskerLivePurchaseManager)

namespace {
// Purchases that were reported already. If the store didn't notice that one was finished, it reports it
// again, now or much later.
NotedIds handledPurchases("TeskerLive.HandledPurchases", 100);
}  // namespace

TeskerLivePurchaseManager::TeskerLivePurchaseManager() { Grindle::RegisterIAPListener(Ref<Object>(this)); }

bool TeskerLivePurchaseManager::OnPurchaseComplete(const ProductReceivedInfo& product) {
    if (product.IsRestorationPurchase && NonConsumablesHelper::TryRestore(product.ProductId))
        return Preferences::Flush();
    if (handledPurchases.Contains(product.TransactionID)) return Preferences::Flush();
    const auto transaction = TransactionRegistry::GetTransactionBySKU(product.ProductId);
    if (!transaction) return false;
    const OneFlush flush;
    handledPurchases.Add(product.TransactionID);
    transaction->ValidatePayment();
    if (!transaction->IsSuccess()) handledPurchases.Remove(product.TransactionID);
    return transaction->IsSuccess() && Preferences::Flush();
}

void TeskerLivePurchaseManager::OnPurchaseFailure(TeskerPurchaseFailureReason,
                                                  const ProductReceivedInfo& product, const std::string&) {
    if (const auto transaction = TransactionRegistry::GetTransactionBySKU(product.ProductId))
        transaction->Fail();
}

}  // namespace ombrik::Tesker
