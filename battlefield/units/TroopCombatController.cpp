/*
 * Turns attacks into damage and knockback. An attack first collects its victims, then damages,
 * lists and pushes them one after another through their own health and movement controllers.
 * Nothing is kept between calls.
 */
#include "battlefield/units/TroopCombatController.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHealthController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopCombatController)

void TroopCombatController::ApplyDamage(const Ref<TroopController>& target, double damage,
                                        float critMultiplier, const Ref<TroopController>& source) {
    if (target) target->HealthController->DamageThis(damage, critMultiplier, source);
}

void TroopCombatController::ApplyAttack(const Ref<TroopController>& target, const Attack& attack,
                                        const Ref<TroopController>& attacker,
                                        std::vector<Ref<TroopController>>* hitList) {
    // Cleared even without a target, so a caller never reads the victims of an earlier attack; one
    // list cannot gather several attacks.
    if (hitList) hitList->clear();
    if (!target) return;

    // The choice is complete before anybody is damaged, so no death or push alters who counts as
    // in range.
    std::vector<Ref<TroopController>> victims;
    if (attack.DoesCleave) {
        const Vec3 center = target->Owner()->Position();
        for (const auto& troop : TroopHelper::GetAllyTroops(*target)) {
            if (static_cast<int>(victims.size()) >= attack.MaxCleaveNumber) break;
            if (!troop) continue;
            const Vec3 way = troop->Owner()->Position() - center;
            // Measured between positions, without the widths of the units. With a range of 5, a
            // unit 3 away in X and 4 in Y is just out.
            if (std::hypot(way.X, way.Y) < attack.CleaveRange) victims.push_back(troop);
        }
    } else {
        victims.push_back(target);
    }
    // A multiplier below 1 must not weaken the hit. ApplyDamage passes its own on unchanged.
    const float crit = std::max(attack.CritMultiplier, 1.0f);
    for (const auto& victim : victims) {
        if (!victim) continue;
        victim->HealthController->DamageThis(attack.Damage, crit, attacker);
        if (hitList) hitList->push_back(victim);
        ApplyKnockback(victim, attack.Knockback);
    }
}

void TroopCombatController::ApplyKnockback(const Ref<TroopController>& target, const Push& push) {
    if (push.Distance <= 0 || !target) return;
    const auto movement = target->MovementController;
    if (!movement || !movement->IsEnabled()) return;

    const bool isAlly = target->IsAlly();
    Vec3 place = target->Owner()->Position();
    float distance = push.Distance;
    // With From at 2, an ally at 1 is pushed to the left, while one at 3 only hops.
    if (push.OnlyTowardsTheirSide && push.From && (isAlly ? push.From->X < place.X : push.From->X > place.X))
        distance = 0;
    // A push ends one unit inside the bound at the latest. With the left bound at -10, an ally at
    // -8 pushed by 3 lands at -9, and one at -9.5 stays there.
    const auto camera = CameraManager2D::Instance();
    // Whoever stands beyond the edge already is only lifted, not thrown towards his enemies.
    place.X = isAlly ? std::max(place.X - distance, std::min(place.X, camera->GetLeftBound() + 1))
                     : std::min(place.X + distance, std::max(place.X, camera->GetRightBound() - 1));
    const float height = TroopHelper::IsBoss(*target) ? 0 : KNOCKBACK_HEIGHT;  // too heavy to fly: he slides
    movement->ForcedMovement().SetMovementJumpTween(place, KNOCKBACK_DURATION, height,
                                                    {.Ease = Ease::Linear});
}

}  // namespace ombrik
