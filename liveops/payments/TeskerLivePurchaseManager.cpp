/*
 * Receives the store's answers and finds what they belong to: first an unfinished transaction,
 * then a product of the package's shop. A completed purchase is noted by its transaction id, so
 * that a repeated report gives nothing twice. The returned value tells the store side whether the
 * purchase was dealt with and saved.
 */
#include "liveops/payments/TeskerLivePurchaseManager.h"

#include <algorithm>

#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/InventorySystem.h"
#include "liveops/payments/NonConsumablesHelper.h"
#include "liveops/payments/NotedIds.h"
#include "liveops/payments/OneFlush.h"
#include "liveops/payments/TransactionRegistry.h"
#include "liveops/shop/ShopManager.h"
#include "platform/data/Describe.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

DESCRIBE(TeskerLivePurchaseManager)

namespace {
// Purchases that were reported already. If the store didn't notice that one was finished, it reports it
// again, now or much later.
NotedIds handledPurchases("TeskerLive.HandledPurchases", 100);

// Gives all that a product of the package's shop lists, or nothing.
bool Give(Shop::Product& product) {
    // The client's present name for the item wins; the name in the shop entry is used if the
    // client doesn't know the id.
    const auto nameOf = [client = TeskerLive::FeatureClient()](const Shop::RewardItem& entry) {
        const auto item = client->GetItemById(entry.Id);
        return item ? item->Name : entry.Name;
    };
    const auto& items = product.Reward.Items;
    // All entries are checked before any is added, so a refusal leaves neither a partial reward
    // nor a completed product.
    if (!std::ranges::all_of(items, [&](auto& entry) { return InventorySystem::CanKeep(nameOf(entry)); }))
        return false;
    for (const auto& entry : items) InventorySystem::AddItem(nameOf(entry), entry.Quantity);
    product.CompletePurchase();
    return true;
}

}  // namespace

TeskerLivePurchaseManager::TeskerLivePurchaseManager() { Grindle::RegisterIAPListener(Ref<Object>(this)); }

bool TeskerLivePurchaseManager::OnPurchaseComplete(const ProductReceivedInfo& product) {
    // If the helper restores nothing, the report goes on like an ordinary purchase.
    if (product.IsRestorationPurchase && NonConsumablesHelper::TryRestore(product.ProductId))
        return Preferences::Flush();
    // Nothing is given again, but the flush is repeated and its result decides the answer.
    if (handledPurchases.Contains(product.TransactionID)) return Preferences::Flush();
    const auto transaction = TransactionRegistry::GetTransactionBySKU(product.ProductId);
    const auto sold = transaction ? nullptr : TeskerLive::ShopManager()->GetProductByIapId(product.ProductId);
    // The id isn't noted here, so a later report of the same purchase is looked up afresh.
    if (!transaction && !sold) return false;
    // Opened before the id is noted, so that the id and the rewards are written together.
    const OneFlush flush;
    handledPurchases.Add(product.TransactionID);
    if (transaction) transaction->ValidatePayment();
    // `ValidatePayment` gives the rewards within its call, so the result can be read directly
    // afterwards. The local pointer keeps the transaction alive although the registry has let go
    // of it.
    const bool isGiven = transaction ? transaction->IsSuccess() : Give(*sold);
    // Without rewards the note is taken back, or the next report would count as handled.
    if (!isGiven) handledPurchases.Remove(product.TransactionID);
    return isGiven && Preferences::Flush();
}

void TeskerLivePurchaseManager::OnPurchaseFailure(TeskerPurchaseFailureReason,
                                                  const ProductReceivedInfo& product, const std::string&) {
    if (const auto transaction = TransactionRegistry::GetTransactionBySKU(product.ProductId))
        transaction->Fail();
    else if (const auto wanted = TeskerLive::ShopManager()->GetProductByIapId(product.ProductId))
        wanted->StopPurchase();
}

}  // namespace ombrik::Tesker
