/*
 * Applies and takes back the effects of two statuses on the unit that is passed in. Nothing about
 * the unit is stored here, which lets units share a status.
 */
#include "battlefield/statuses/Status.h"

#include "battlefield/units/TroopController.h"

namespace ombrik {

namespace {

constexpr float NoDamage = 0;

void TurnTo(TroopController& target, bool side) {
    if (target.CanChangeSide(side)) target.ChangeSide(side);
}

}  // namespace

void InvulnerableStatus::Start(TroopController& target) {
    target.HealthController->AddDamageMultiplier(NoDamage);
}
void InvulnerableStatus::End(TroopController& target) {
    target.HealthController->RemoveDamageMultiplier(NoDamage);
}

void PossessionStatus::Start(TroopController& target) { TurnTo(target, _toAlly); }
void PossessionStatus::End(TroopController& target) {
    // The unit itself tells which side it belongs to now, so no earlier side has to be remembered.
    TurnTo(target, target.BelongsToAllies(TroopController::Possession::Any));
}

}  // namespace ombrik
