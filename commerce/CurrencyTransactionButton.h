#pragma once

#include "common/names/ItemNames.h"
#include "items/prices/ITransaction.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Text;

// Pays a fixed amount of one currency and then runs a callback. If the player can't pay, a press offers what is missing.
class CurrencyTransactionButton : public Component {
    DESCRIBED_CLASS(CurrencyTransactionButton, Component)

public:
    Event<bool> TransactionCompleted;  // after each press; true when it was paid

    // Can be called again with another price. A cost of 0 is paid at once.
    void Initialize(int cost, std::function<void()> onPurchase = nullptr);
    void OnClick();
    void Disable();
    void UpdateGraphics();
    ItemNames Currency() const { return _currency; }

    void OnCreated() override;

private:
    void Complete(bool paid);
    void SetNotPurchasableState(bool isNotPurchasable);

    ItemNames _currency = ItemNames::Diamonds;
    TransactionLocation _transactionLocation{};
    Ref<Text> _costText;  // may be null, like the button
    Ref<Button> _button;
    Ref<SceneObject> _notPurchasableStateGameObject;
    Color _notPurchasableStateColor{1, 0, 0, 1}, _purchasableStateColor{1, 1, 1, 1};

    int _cost = 0;
    std::function<void()> _onPurchase;
    std::shared_ptr<ITransaction> _transaction;
    ScopedConnection _availability;
};

}  // namespace ombrik
