/*
 * Adds experience to the season's save, stores it, then announces the change.
 */
#include "progression/battlepass/BattlePassProgress.h"

#include "platform/data/Numbers.h"

namespace ombrik {

void MainBattlePassProgressProvider::AddProgress(int amount) {
    if (amount < 1) return;
    // An int sum could overflow, so it is made in double.
    _save->AccumulatedXP = ToInt(double(_save->AccumulatedXP) + amount);
    _saveAction();
    OnValueChanged.Raise();
}

}  // namespace ombrik
