#pragma once

#include "commerce/prices/IAPButtonController.h"

namespace ombrik {

class CurrencySO;

DESCRIBED_ENUM(CollectionType, CurrencyDisplay, SimpleIncrement)

// Sells an amount of a currency. The product's transaction grants it; the button only shows it flying to its counter.
class CurrencyPurchaseIAPButtonController : public IAPButtonController {
    DESCRIBED_CLASS(CurrencyPurchaseIAPButtonController, IAPButtonController)

public:
    std::string IAPProductKey() const override { return _iapProductKey; }
    // False, with an error in the log, for a product that nothing grants.
    bool CanBePurchased() const override;
    void OnFirstFrame() override;

protected:
    void PurchaseCompleted() override;

private:
    ombrik::CollectionType _collectionType{};
    Ref<CurrencySO> _currency;
    Ref<SceneObject> _spawnTransformForCurrencyBurst;
    int _currencyAmount = 0;
    std::string _iapProductKey;
    Ref<Text> _descriptionText;
    std::string _localizationKeyForDescription;
};

}  // namespace ombrik
