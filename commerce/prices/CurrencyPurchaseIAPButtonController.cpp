/*
 * Labels a purchase button with an amount of currency and, once the purchase completes, can let
 * that currency fly from a chosen spot. The label is built once, on the first frame, after the
 * base class has done its part: an amount of 500 gives "500 " and the translated description.
 */
#include "commerce/prices/CurrencyPurchaseIAPButtonController.h"

#include "common/localization/Localization.h"
#include "items/currencies/CurrencySO.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(CurrencyPurchaseIAPButtonController, _collectionType, _currency,
         (_spawnTransformForCurrencyBurst, Optional), _currencyAmount, _iapProductKey, _descriptionText,
         _localizationKeyForDescription)

void CurrencyPurchaseIAPButtonController::OnFirstFrame() {
    IAPButtonController::OnFirstFrame();
    _descriptionText->SetText(std::to_string(_currencyAmount) + " " +
                              Localization::GetTranslation(_localizationKeyForDescription));
}

void CurrencyPurchaseIAPButtonController::PurchaseCompleted() {
    // Without a spawn transform there is no place to start from, so the burst is left out.
    if (_collectionType != CollectionType::CurrencyDisplay || !_spawnTransformForCurrencyBurst) return;
    const Vec3 start = _spawnTransformForCurrencyBurst->Position();
    _currency->Animate(_currencyAmount, {start.X, start.Y});
}

}  // namespace ombrik
