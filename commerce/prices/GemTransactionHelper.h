#pragma once

#include <functional>

#include "items/currencies/CurrencySO.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Spends gems for something in the world, such as a revive.
class GemTransactionHelper : public Component {
    DESCRIBED_CLASS(GemTransactionHelper, Component)

public:
    int GemCost() const { return defaultGemCost; }
    void SetAllowDefaultGemsPopup(bool isAllowed) { _allowDefaultGemsPopup = isAllowed; }
    void SetOnPurchaseFailed(std::function<void()> callback) { _onPurchaseFailed = std::move(callback); }
    void PressBuyButton() { TryBuy(defaultGemCost); }
    // Offers gems if the player has too few.
    bool TryBuy(int gemCost);

    Event<> PurchaseSuccessful;

    void OnCreated() override;
    void OnEnabled() override { ShowAvailability(0); }

private:
    void ShowAvailability(double change);

    Ref<CurrencySO> gemCurrency;
    TransactionLocation transactionLocation{};
    int defaultGemCost = 0;
    bool _allowDefaultGemsPopup = true;
    std::function<void()> _onPurchaseFailed;
    Ref<SceneObject> _notPurchasable;  // shown while the player has too few gems; may be null
};

}  // namespace ombrik
