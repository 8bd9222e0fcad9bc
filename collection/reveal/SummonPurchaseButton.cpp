/*
 * Handles a press on the price of a summon: buys when it can be paid, otherwise leads to more gems
 * or another offer and reports failure.
 */
#include "collection/reveal/SummonPurchaseButton.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(SummonPurchaseButton)

void SummonPurchaseButton::Press() {
    if (IsPurchasable()) return ExecutePurchase();
    if (OffersGems() && !BaseGameContext::Get<MinorRestrictionService>()->IsMinor())
        ShowGetMoreGems(TransactionLocation::NotEnoughGemsSummon);
    else
        OfferMore();
    RaiseOnComplete(false);
}

}  // namespace ombrik
