/*
 * Describes a currency pack, decides whether its product may be sold, and plays the currency's
 * flight after a purchase. The product key leads to the transaction that says what is given.
 */
#include "commerce/spare/CurrencyPurchaseIAPButtonController.h"

#include "common/localization/Localization.h"
#include "items/prices/TransactionSO.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(CurrencyPurchaseIAPButtonController, _collectionType, _currency,
         (_spawnTransformForCurrencyBurst, Optional), _currencyAmount, _iapProductKey, _descriptionText,
         _localizationKeyForDescription)

void CurrencyPurchaseIAPButtonController::OnFirstFrame() {
    IAPButtonController::OnFirstFrame();
    // The amount is only for show here and in the flight. Nothing compares it with what the
    // product's transaction gives, so change both together.
    _descriptionText->SetText(std::to_string(_currencyAmount) + " " +
                              Localization::GetTranslation(_localizationKeyForDescription));
}

bool CurrencyPurchaseIAPButtonController::CanBePurchased() const {
    const auto offer = TransactionSO::OfProduct(_iapProductKey);
    if (!offer)
        Log::Error("No asset below shop says what " + _iapProductKey + " gives; it isn't sold.", this);
    return offer && offer->CanBeGranted();
}

void CurrencyPurchaseIAPButtonController::PurchaseCompleted() {
    // Leaving here skips the flight alone, as the goods are granted elsewhere.
    if (_collectionType != CollectionType::CurrencyDisplay || !_spawnTransformForCurrencyBurst) return;
    _currency->Animate(_currencyAmount, Vec2::Of(_spawnTransformForCurrencyBurst->Position()));
}

}  // namespace ombrik
