#pragma once

#include <functional>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CurrencyTransactionButton;

// Lets the player continue a lost run for gems. Each death has its own price; after the last price the button is hidden.
class ABTesting_DiamondSinksAlternativeReviveController : public Component {
    DESCRIBED_CLASS(ABTesting_DiamondSinksAlternativeReviveController, Component)

public:
    // `onPurchaseFailed` may be empty. It is called for each press that the player couldn't pay.
    void Initialize(std::function<void()> onPurchase, std::function<void()> onPurchaseFailed = nullptr);

private:
    void OnTransactionCompleted(bool isPaid);

    Ref<CurrencyTransactionButton> _currencyTransactionButton;
    std::function<void()> _onPurchase, _onPurchaseFailed;
    ScopedConnection _payment;
};

}  // namespace ombrik
