/*
 * Applies two remotely configured shop variants: one hides green coin objects, the other chooses
 * the transaction a purchase button is initialized with. The button does this by itself in
 * OnCreated, whereas Setup has to be called, as IAPCanvasController does on its first frame.
 */
#include "commerce/ShopVariants.h"

#include "commerce/prices/PurchaseButton.h"
#include "common/IRemoteConfig.h"
#include "common/config/EconomyVariants.h"
#include "framework/RemoteConfigService.h"
#include "items/prices/TransactionSO.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class ABTesting_SmallPackPriceChange : public IRemoteConfig {
    DESCRIBED_CLASS(ABTesting_SmallPackPriceChange, IRemoteConfig)

public:
    // Stays false unless the configuration sets it, which selects the default transaction.
    bool Enable = false;
};
DESCRIBE(ABTesting_SmallPackPriceChange, Enable)

DESCRIBE(ABTestSkillTree_ShopController, (_greenCoinSection, Optional), (_greenCoinFreebies, Optional))
DESCRIBE(ABTesting_SmallPackPriceChangeButtonInitializer, _purchaseButton, _defaultTransaction,
         _abTestedTransaction)

void ABTestSkillTree_ShopController::Setup() {
    // Without limited rewards the objects keep their present state; nothing here switches them on
    // again.
    if (!GetRemoteConfiguration<ABTestingSkillTreeImprovement>()->EnableLimitedRewards) return;
    for (const auto& object : {_greenCoinSection, _greenCoinFreebies})
        if (object) object->SetActive(false);
}

void ABTesting_SmallPackPriceChangeButtonInitializer::OnCreated() {
    const bool isTested = GetRemoteConfiguration<ABTesting_SmallPackPriceChange>()->Enable;
    _purchaseButton->Initialize(isTested ? _abTestedTransaction : _defaultTransaction);
}

}  // namespace ombrik
