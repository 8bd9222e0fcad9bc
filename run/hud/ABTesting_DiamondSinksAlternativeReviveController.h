#pragma once

#include <functional>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CurrencyTransactionButton;

// Lets a lost run go on for gems, at a price of its own for each death. After the last price there is no button.
class ABTesting_DiamondSinksAlternativeReviveController : public Component {
    DESCRIBED_CLASS(ABTesting_DiamondSinksAlternativeReviveController, Component)

public:
    // `onPurchaseFailed` may be empty, and hears of each press that the player couldn't pay.
    void Initialize(std::function<void()> onPurchase, std::function<void()> onPurchaseFailed = nullptr);

private:
    void OnTransactionCompleted(bool isPaid);

    Ref<CurrencyTransactionButton> _currencyTransactionButton;
    std::function<void()> _onPurchase, _onPurchaseFailed;
    ScopedConnection _payment;
};

}  // namespace ombrik
