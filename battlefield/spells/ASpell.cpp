/*
 * Works out what a blow of a spell does, deals it to enemies and chooses whom to aim at. MakeBlow
 * fixes damage, crit and knockback from the power and the gear values, and the Hit methods or an
 * armed ground effect then use that blow. Book reserves an enemy for the expected damage until the
 * spell hits or books again. SpellTargeting asks the targeting service while its rules are active
 * for a caster, and otherwise makes its own choice.
 */
#include "battlefield/spells/ASpell.h"

#include <cmath>

#include "battlefield/effects/GroundAOEEffect.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "common/utility/MiscUtility.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"

namespace ombrik {

DESCRIBE(ASpell, _itemId, AnimationCompleted)

void ASpell::AnimationCompleted() { Destroy(Owner()); }

ASpell::Blow ASpell::MakeBlow(Crit crit, float knockback) const {
    const GearDataProvider& gears = GetDataProvider()->Gears();
    const auto& combat = Data<CombatComponent>();
    // Drawn once per blow and not per unit. With a chance of 0.2 a draw of 0.15 is a crit and 0.3
    // is not. Crit::Never takes no random number.
    const bool isCrit = crit == Crit::ByChance && combat.CritChance >= Random::Shared().Float(0, 1);
    return {.Damage = gears.GetTotalDamage(_itemId, _power, false),
            .StructureDamage = gears.GetTotalDamage(_itemId, _power, true),
            .CritMultiplier = isCrit ? combat.CritMultiplier : 1,
            .Knockback = knockback};
}

double ASpell::Blow::DamageTo(const TroopController& enemy) const {
    return enemy.IsStructureKind() ? StructureDamage : Damage;
}

void ASpell::Hit(const Ref<TroopController>& enemy, const Blow& blow) {
    // Comes before the null check, so the booking is freed even when the enemy is already gone.
    _booking.reset();
    if (!enemy) return;
    TroopCombatController::ApplyAttack(enemy, {.Damage = blow.DamageTo(*enemy),
                                               .CritMultiplier = blow.CritMultiplier,
                                               .Knockback = {.Distance = blow.Knockback}});
}

void ASpell::HitAll(const Blow& blow, const TroopHelper::Condition& condition) {
    TroopHelper::ApplyOnTroops(
        true, TroopSide::ENEMY, [&](TroopController& enemy) { Hit(&enemy, blow); }, condition);
}

void ASpell::HitArea(float width, const Blow& blow, const std::function<void(TroopController&)>& then) {
    // Needed besides the reset in Hit, because the strip may be empty and then Hit is not called.
    _booking.reset();
    // A width of 4 with a multiplier of 1.5 reaches 3 to either side. Only X counts, so height
    // makes no difference.
    const float x = Owner()->Position().X, halfWidth = width * 0.5f * _areaOfEffectMultiplier;
    const auto hit = [&](TroopController& enemy) {
        Hit(&enemy, blow);
        if (then) then(enemy);
    };
    TroopHelper::ApplyOnTroops(true, TroopSide::ENEMY, hit, [=](TroopController& enemy) {
        return std::abs(enemy.Owner()->Position().X - x) <= halfWidth;
    });
}

void ASpell::Arm(GroundAOEEffect& effect, float width, const Blow& blow) const {
    // Scaled here as in HitArea, so callers pass the plain width of the gear.
    effect.SetAOESize(width * _areaOfEffectMultiplier);
    effect.SetDamageInformation(blow.Damage, blow.StructureDamage, blow.Knockback, blow.CritMultiplier);
}

Ref<TroopController> ASpell::FirstEnemy() {
    const auto first = TroopHelper::GetXTroops(
        true, TroopSide::ENEMY, 1, [](TroopController& enemy) { return enemy.IsAlive(); },
        [](TroopController& a, TroopController& b) {
            return a.Owner()->Position().X < b.Owner()->Position().X;
        });
    // Null when no enemy is alive, which callers have to expect.
    return first.empty() ? nullptr : first[0];
}

bool SpellTargeting::UsesTargetingRules() const {
    // The caster is checked first because ChooseTarget dereferences it when this is true.
    return _caster && GetTargetingService()->IsSpellTargetingActive();
}

Ref<TroopController> SpellTargeting::ChooseTarget(const Ref<TroopController>& ignored) const {
    if (UsesTargetingRules()) return GetTargetingService()->SelectSpellTarget(*_caster, ignored);
    return SelectControlTarget(ignored);
}

void ASpell::Book(const Ref<TroopController>& enemy) {
    _booking.reset();
    // Counts the damage without a crit, since the real blow is drawn later.
    if (enemy) _booking = GetTargetingService()->Book(enemy, MakeBlow(Crit::Never).DamageTo(*enemy));
}

Ref<TroopController> SpellTargeting::SelectControlTarget(const Ref<TroopController>& ignored) const {
    TroopHelper::Troops enemies = TroopHelper::GetEnemyTroops(true);
    // Empty entries go first, so that the size below counts real enemies. Of two enemies the
    // ignored one is dropped, while a single one stays and is chosen again.
    std::erase(enemies, nullptr);
    if (enemies.size() > 1) std::erase(enemies, ignored);
    if (enemies.empty()) return nullptr;
    return MiscUtility::GetRandom(enemies);
}

bool ASpell::EndWithCombat() {
    const auto state = GameStateManager::Instance();
    // Listens even if there is no combat now. The spell then stays until the next change to a
    // state other than combat, unless the caller acts on the returned false.
    state->OnStateChanged.Add(this, [this](GameState now) {
        if (now != GameState::Combat) Destroy(Owner());
    });
    return state->CurrentGameState() == GameState::Combat;
}

}  // namespace ombrik
