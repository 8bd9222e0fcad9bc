#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class PurchaseButton;
class TransactionSO;

// For players who get green coins only from levels: hides everything in the shop that sells or gives them.
class ABTestSkillTree_ShopController : public Component {
    DESCRIBED_CLASS(ABTestSkillTree_ShopController, Component)

public:
    void Setup();

private:
    Ref<SceneObject> _greenCoinSection, _greenCoinFreebies;  // may be null
};

// Gives a small pack its usual price or the tested one.
class ABTesting_SmallPackPriceChangeButtonInitializer : public Component {
    DESCRIBED_CLASS(ABTesting_SmallPackPriceChangeButtonInitializer, Component)

public:
    void OnCreated() override;

private:
    Ref<PurchaseButton> _purchaseButton;
    Ref<TransactionSO> _defaultTransaction, _abTestedTransaction;
};

}  // namespace ombrik
