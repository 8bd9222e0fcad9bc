/*
 * Takes the revive price for the current fail count from the remote configuration, arms the button
 * with it and waits for the button's transaction event. A failed payment leaves the connection and
 * both callbacks in place, so the player can press again.
 */
#include "run/hud/ABTesting_DiamondSinksAlternativeReviveController.h"

#include <utility>

#include "commerce/CurrencyTransactionButton.h"
#include "framework/RemoteConfigService.h"
#include "items/config/RunSettings.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameProgressManager.h"

namespace ombrik {

DESCRIBE(ABTesting_DiamondSinksAlternativeReviveController, _currencyTransactionButton)

void ABTesting_DiamondSinksAlternativeReviveController::Initialize(std::function<void()> onPurchase,
                                                                   std::function<void()> onPurchaseFailed) {
    const auto variant = GetRemoteConfiguration<ABTesting_DiamondSinksAlternative>();
    const auto price = variant->TryGetRevivePrice(GameProgressManager::Instance()->FailCount());
    // Without a price nothing is stored or activated, and the callbacks passed in are dropped.
    if (!price) return _currencyTransactionButton->Disable();
    _onPurchase = std::move(onPurchase);
    _onPurchaseFailed = std::move(onPurchaseFailed);
    Owner()->SetActive(true);
    _currencyTransactionButton->Initialize(*price);
    _payment = _currencyTransactionButton->TransactionCompleted.Add([self = Ref(this)](bool isPaid) {
        if (self) self->OnTransactionCompleted(isPaid);
    });
}

void ABTesting_DiamondSinksAlternativeReviveController::OnTransactionCompleted(bool isPaid) {
    if (!isPaid) {
        if (_onPurchaseFailed) _onPurchaseFailed();
        return;
    }
    _payment = {};
    // The member is emptied before the call, so one purchase can't continue the run twice, and a
    // callback that calls Initialize again keeps what it sets.
    if (const auto onPurchase = std::exchange(_onPurchase, nullptr)) onPurchase();
}

}  // namespace ombrik
