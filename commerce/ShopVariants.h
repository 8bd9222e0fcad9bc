#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class PurchaseButton;
class TransactionSO;

// The shop of players whose green coins come from levels alone: it sells and gives none.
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
