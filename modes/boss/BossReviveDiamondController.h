#pragma once

#include <functional>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class CurrencyTransactionButton;
class Text;
class TransactionButtonExtraRewardPanel;

// Lets a lost boss run go on for diamonds: dearer each time, perhaps only a few times, perhaps with gold or a gear on top.
class BossReviveDiamondController : public Component {
    DESCRIBED_CLASS(BossReviveDiamondController, Component)

public:
    void Initialize(std::function<void()> onPurchase);

private:
    Ref<CurrencyTransactionButton> _currencyTransactionButton;
    Ref<TransactionButtonExtraRewardPanel> _extraRewardPanel;
    Ref<Text> _remainingText;  // how often it may be done again
};

}  // namespace ombrik
