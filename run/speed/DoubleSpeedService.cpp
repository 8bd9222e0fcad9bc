/*
 * Turns a concluded store purchase of the double speed into a saved record and answers whether the
 * player owns it. Initialization subscribes to the purchase handler; a matching success is then
 * written to the offers, noted in the wallet and announced through Bought.
 */
#include "run/speed/DoubleSpeedService.h"

#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(DoubleSpeedService, _nakamaManager)

Task<> DoubleSpeedService::InitializeAsync() {
    IAPPurchaseHandler::OnPurchaseConcluded().Add(this, &DoubleSpeedService::OnPurchaseConcluded);
    return Service::InitializeAsync();
}

// The purchase counts if either the player's records or the store know it.
bool DoubleSpeedService::IsOwned() const {
    const auto offers = _nakamaManager->GetData<IapOfferSave>();
    return (offers && offers->Offers.contains(OfferType::SPEED_X2)) ||
           GrindleHelper::HasPurchasedProduct(PRODUCT) ||
           GrindleHelper::HasPurchasedProduct(DISCOUNTED_PRODUCT);
}

void DoubleSpeedService::OnPurchaseConcluded(ProductReceivedInfo product, bool succeeded) {
    if (!succeeded || (product.ProductId != PRODUCT && product.ProductId != DISCOUNTED_PRODUCT)) return;
    const auto offers = _nakamaManager->GetData<IapOfferSave>();
    const auto wallet = _nakamaManager->GetData<CurrencySave>();
    // Both records are required before anything is written, so a purchase is never recorded by
    // halves.
    if (!offers || !wallet) return;  // the store will deliver it again when the records are loaded
    // A repeated delivery overwrites the entry, so the amount stays 1.
    offers->Offers[OfferType::SPEED_X2] = {.ClaimedAmount = 1, .PurchaseDate = Realtime::UtcNow()};
    offers->Save();
    // A restoration still grants the speed and raises Bought, but isn't noted as a purchase.
    if (!product.IsRestorationPurchase) wallet->NotePurchase(product.TransactionID, product.ProductId);
    // Comes after the record is set, so that listeners who ask IsOwned get true.
    Bought.Raise();
}

Ref<DoubleSpeedService> GetDoubleSpeedService() { return BaseGameContext::Get<DoubleSpeedService>(); }

}  // namespace ombrik
