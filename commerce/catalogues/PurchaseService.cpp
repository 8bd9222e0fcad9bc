/*
 * Finds products by linear search in one config asset, either by their store product or by their
 * own id; a miss is logged and answered with an empty definition in the first case and thrown in
 * the second.
 */
#include "commerce/catalogues/PurchaseService.h"

#include <algorithm>

#include "platform/core/Error.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"

namespace ombrik::Purchases {

DESCRIBE(PurchaseDefinition, Id, IapProductId, Type, BundlesId, Metadata, EditorPrice)
DESCRIBE(PurchaseConfig, Purchases)
DESCRIBE(PurchaseConfigSO, PurchaseConfig)
DESCRIBE(PurchaseService)

PurchaseDefinition PurchaseService::GetLocalDefinition(const std::string& iapProductId) const {
    const auto& purchases = _purchaseConfigSo->PurchaseConfig.Purchases;
    const auto found = std::ranges::find(purchases, iapProductId, &PurchaseDefinition::IapProductId);
    if (found != purchases.end()) return *found;
    Log::Error("No purchase found for productId " + iapProductId);
    return {};
}

const PurchaseDefinition& PurchaseService::GetDefinition(const std::string& id) const {
    const auto& purchases = _purchaseConfigSo->PurchaseConfig.Purchases;
    const auto found = std::ranges::find(purchases, id, &PurchaseDefinition::Id);
    if (found == purchases.end()) throw NotFoundError("No purchase is defined as " + id + ".");
    // The reference points into the config's own vector, so it holds only as long as that vector
    // isn't changed.
    return *found;
}

}  // namespace ombrik::Purchases
