#pragma once

#include <functional>

#include "platform/scene/Component.h"

namespace ombrik {

class CurrencyTransactionButton;
class Text;
class TransactionButtonExtraRewardPanel;

// Lets the player continue a lost boss run for diamonds, dearer
// each time. Revives may be limited, and may give gold or a gear.
class BossReviveDiamondController : public Component {
    DESCRIBED_CLASS(BossReviveDiamondController, Component)

public:
    void Initialize(std::function<void()> onPurchase);

private:
    Ref<CurrencyTransactionButton> _currencyTransactionButton;
    Ref<TransactionButtonExtraRewardPanel> _extraRewardPanel;
    Ref<Text> _remainingText;  // the number of remaining revives
};

}  // namespace ombrik
