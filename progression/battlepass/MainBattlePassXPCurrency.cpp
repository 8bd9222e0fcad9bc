#include "progression/battlepass/MainBattlePassXPCurrency.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "progression/battlepass/BattlePassService.h"

namespace ombrik {

DESCRIBE(MainBattlePassXPCurrency)
DESCRIBE(MainBattlePassXPCurrencySO)

bool MainBattlePassXPCurrencySO::CanBeGiven() const {
    const auto passes = BaseGameContext::TryGet<BattlePassService>();
    return passes && passes->GetPhase(BattlePassService::MAIN_BP_ID) != BattlePassPhase::Inactive;
}

void MainBattlePassXPCurrency::Add(double amount) {
    if (!(amount > 0)) return;
    if (const auto passes = BaseGameContext::TryGet<BattlePassService>())
        passes->AddMainProgress(ToInt(amount));
    onAmountChanged.RaiseGuarded("Currency.onAmountChanged", amount);
}

void MainBattlePassXPCurrency::Add(double amount, Vec2 position) {
    Add(amount);
    Animate(ToInt(amount), position);
}

}  // namespace ombrik
