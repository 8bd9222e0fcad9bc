#include "run/generation/FightDetail.h"

#include <algorithm>

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(EnemyDetail, Character, Power, Delay, IsBeast)
DESCRIBE(FightDetail, Enemies, Structure, ValueOfFight, ForceBasicShop, _fightIndex, FightGearPower,
         ConfiguredPower, SkipProductionBasedDelayMultiplier, IsEndless, SpawnDelayOffset)

void FightDetail::SetNumberKilled(int number) {
    _numberKilled = std::max(0, number);
    OnNumberKilledChanged.Raise(number);
}

void FightDetail::SetPower(double power) {
    FightGearPower = power;
    for (auto& enemy : Enemies) enemy.Power = power;
}

}  // namespace ombrik
