#pragma once

#include "items/currencies/Currency.h"
#include "items/rewards/IKeptAtTimes.h"

namespace ombrik {

// The experience of the season. The wallet keeps none of it: what is added goes to the pass, and is lost if there is none.
// That of a run waits for one: see BattlePassService.
class MainBattlePassXPCurrency : public Currency {
    DESCRIBED_CLASS(MainBattlePassXPCurrency, Currency)

public:
    using Currency::Currency;

    void Add(double amount) override;
    void Add(double amount, Vec2 position) override;
    bool Consume(double amount) override { return amount <= 0; }
};

class MainBattlePassXPCurrencySO : public CurrencySO, public IKeptAtTimes {
    DESCRIBED_CLASS(MainBattlePassXPCurrencySO, CurrencySO)

public:
    bool CanBeGiven() const override;
    std::shared_ptr<Currency> CreateInstance() override {
        return std::make_shared<MainBattlePassXPCurrency>(this);
    }
};

}  // namespace ombrik
