/*
 * Damages the units of one side that stand on a strip along X around this object, in ticks or at a
 * call of ApplyBaseDamage. Both ways lead through Hit, which picks the units by position and
 * passes an attack to TroopCombatController. Update also counts the lifetime and destroys the
 * object at its end. SlowEffect works apart from this and puts a timed multiplier on a unit's
 * movement.
 */
#include "battlefield/effects/GroundAOEEffect.h"

#include <limits>

#include "battlefield/effects/Ticks.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "common/components/AudioSourceVariable.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GroundAOEEffect, _doesTick, _halfWidth, _knockback, _hitEnemies, (_impactSource, Optional),
         _knockbackAmount, _timeBetweenTicks, _doMultiplyDamageByTimeBetweenTicks, _aliveTimer, _damage,
         _structureDamage, ApplyBaseDamage)
DESCRIBE(SlowEffect, _slowFactor, _slowDuration, ApplySlow)

void GroundAOEEffect::SetDamageInformation(double damage, double structureDamage, float knockback,
                                           float critMultiplier) {
    _damage = damage;
    _structureDamage = structureDamage;
    _critMultiplier = critMultiplier;
    SetKnockback(knockback);
}

void GroundAOEEffect::SetVisualScale(float multiplier) {
    // Multiplies the present scale, so calls add up: 2 and then 3 give 6.
    if (multiplier > 0) Owner()->SetLocalScale(Owner()->LocalScale() * multiplier);
}

void GroundAOEEffect::OnCreated() {
    // Minus infinity stays the same whatever is added, so the timer never reaches -1; starting
    // from 0 it would be past it at once.
    if (_aliveTimer == -1) _timer = -std::numeric_limits<float>::infinity();
}

void GroundAOEEffect::Update() {
    _timer += static_cast<float>(Clock::DeltaTime());
    // Nothing returns here, so a tick due in this last frame still hits.
    if (_timer >= _aliveTimer) Destroy(Owner());
    // With 10 damage per second and a tick each 0.5 seconds, a tick deals 5.
    if (_doesTick && IsTickDue(_tickTimer, _timeBetweenTicks))
        Hit(_doMultiplyDamageByTimeBetweenTicks ? _timeBetweenTicks : 1);
}

void GroundAOEEffect::Hit(double share) {
    const float left = Owner()->Position().X - _halfWidth, right = left + 2 * _halfWidth;
    const auto hit = [&](TroopController& troop) {
        if (_impactSource) _impactSource->Play();
        TroopCombatController::ApplyAttack(
            &troop, {.Damage = (troop.IsStructureKind() ? _structureDamage : _damage) * share,
                     .CritMultiplier = _critMultiplier,
                     .Knockback = {.Distance = _knockback ? _knockbackAmount : 0}});
    };
    const auto stands = [&](TroopController& troop) {
        const float x = troop.Owner()->Position().X;
        // The right edge is left out, so a unit on the border of two adjoining strips belongs to
        // one of them.
        return x >= left && x < right;
    };
    TroopHelper::ApplyOnTroops(!_hitEnemies, TroopSide::ALLY, hit, stands);
}

void SlowEffect::ApplySlow(Ref<TroopController> troop) {
    if (!troop || !troop->MovementController) return;
    troop->MovementController->ValueMultiplierHelper.AddMultiplier(
        this, _slowFactor, OverwriteInstructions::OverwriteIfLongerTimer, _slowDuration);
}

}  // namespace ombrik
