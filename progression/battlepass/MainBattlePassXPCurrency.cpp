#include "framework/BaseGameContext.h"
#include "items/currencies/Currency.h"
#include "items/rewards/IKeptAtTimes.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "progression/battlepass/BattlePassService.h"

namespace ombrik {

// The experience of the season. The wallet keeps none of it: what is added goes to the pass, and is lost if there is none.
// That of a run waits for one: see BattlePassService.
class MainBattlePassXPCurrency : public Currency {
    DESCRIBED_CLASS(MainBattlePassXPCurrency, Currency)

public:
    using Currency::Currency;

    void Add(double amount) override {
        if (!(amount > 0)) return;
        if (const auto passes = BaseGameContext::TryGet<BattlePassService>())
            passes->AddMainProgress(ToInt(amount));
        onAmountChanged.RaiseGuarded("Currency.onAmountChanged", amount);
    }
    void Add(double amount, Vec2 position) override {
        Add(amount);
        Animate(ToInt(amount), position);
    }
    bool Consume(double amount) override { return amount <= 0; }
};
DESCRIBE(MainBattlePassXPCurrency)

class MainBattlePassXPCurrencySO : public CurrencySO, public IKeptAtTimes {
    DESCRIBED_CLASS(MainBattlePassXPCurrencySO, CurrencySO)

public:
    bool CanBeGiven() const override {
        const auto passes = BaseGameContext::TryGet<BattlePassService>();
        return passes && passes->GetPhase(BattlePassService::MAIN_BP_ID) != BattlePassPhase::Inactive;
    }
    std::shared_ptr<Currency> CreateInstance() override {
        return std::make_shared<MainBattlePassXPCurrency>(this);
    }
};
DESCRIBE(MainBattlePassXPCurrencySO)

}  // namespace ombrik
