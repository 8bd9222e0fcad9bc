/*
 * Keeps the last answer of whether a gear's ability can be used: Enable hooks to upgrades and
 * checks at once, each upgrade checks again, and only a changed answer raises OnValueChanged.
 */
#include "actions/perks/gear/UnlockConditions.h"

#include "items/gears/GearService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UnlockByDefaultData)
DESCRIBE(UnlockByRankData, Rank)

void AGearAbilityUnlockCondition::Enable() {
    _hook = Hook();
    SetValue(Check());
}

void AGearAbilityUnlockCondition::Disable() {
    _hook = {};
    SetValue(false);
}

void AGearAbilityUnlockCondition::SetValue(bool value) {
    if (std::exchange(_value, value) != value) OnValueChanged.Raise(value);
}

UnlockByRank::UnlockByRank(int rank, std::shared_ptr<Gear> gear)
    : AGearAbilityUnlockCondition(std::move(gear)), _rank(rank) {
    // Makes Value() right before Enable too; nothing is listening yet.
    SetValue(Check());
}

bool UnlockByRank::Check() const { return _gear->Rank() >= _rank; }

ScopedConnection UnlockByRank::Hook() {
    return GetGearService()->UpgradeSystem().onUpgrade.Add([this](int) { SetValue(Check()); });
}

}  // namespace ombrik
