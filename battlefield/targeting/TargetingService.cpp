/*
 * Turns the remote configuration and the state of units, gears and towers into target queries, and
 * runs them on one snapshot per side. Units and spells share the same selection and differ in the
 * query built for them; spells search only the enemy side. Booked damage is reported to the
 * target's health controller until its booking is released. InitializeAsync must come first, as it
 * fetches the configuration that the mode checks read.
 */
#include "battlefield/targeting/TargetingService.h"

#include <cmath>

#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/structures/SiegeTowerPlayer.h"
#include "battlefield/structures/SiegeTowerService.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/gear/GearController.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TargetingService, _remoteConfigService, _siegeTowerService)

DamageBooking::DamageBooking(const TroopController& target, double amount)
    : _health(target.HealthController), _amount(amount), _lifeGeneration(_health->LifeGeneration()) {
    // The initialisers read _health for the life generation, so _health must stay declared before
    // _lifeGeneration.
    _health->AddBookedDamage(amount);
}

void DamageBooking::Release() {
    // Hands back the generation noted at booking, so the amount is tied to the life it was booked
    // in. Clearing _health afterwards makes a second call, such as the destructor's, do nothing.
    if (_health) _health->RemoveBookedDamage(_amount, _lifeGeneration);
    _health = nullptr;
}

// Needs a gear that is not null. The mask is read through the parameter because IdealMask is
// declared before _gear and so is set first.
SpellCaster::SpellCaster(Ref<GearController> gear)
    : IdealMask(GetDataProvider()->Gears().GetIdealTargets(gear->gearName)), _gear(gear) {}

float SpellCaster::X() const {
    // The position is remembered only when asked for, so once the gear is gone this returns the x
    // of the last call and not the gear's final one.
    if (_gear) _lastX = _gear->Owner()->Position().X;
    return _lastX;
}

Task<> TargetingService::InitializeAsync() {
    _config = _remoteConfigService->GetRemoteConfiguration<TargetingConfig>();
    return Service::InitializeAsync();
}

bool TargetingService::IsIdealTargetingShownFor(GearType type) const {
    // Spells follow the spell mode and troops the unit mode; other gear types get false.
    return type == GearType::Spell ? IsSpellIdeal() : type == GearType::Troop && IsUnitIdeal();
}

// The returned reference is to a member that is rebuilt in place in a later frame, so its entries
// must not be kept across frames.
const TeamSnapshot& TargetingService::GetSnapshot(bool targetsAllies) {
    TeamSnapshot& snapshot = targetsAllies ? _allies : _enemies;
    snapshot.EnsureBuilt(TroopHelper::GetAllyTroops(targetsAllies), IsOverkillAvoidanceEnabled());
    return snapshot;
}

TargetQuery TargetingService::CreateUnitAttackQuery(const TroopController& attacker, float range,
                                                    bool allowBehind) const {
    // Designated initialisers must follow the order of the fields in TargetQuery. SkipFrozen and
    // Exclude keep their defaults; SelectMovementTarget sets the former itself.
    return {.TargetsAllies = !attacker.IsAlly(),
            .OriginX = attacker.Owner()->Position().X,
            .OriginHalfWidth = attacker.Data.Width,
            .MaxDistance = range,
            .FrontOnly = !allowBehind,
            .SkipDoomed = IsOverkillAvoidanceEnabled(),
            .IdealMask = attacker.IdealTargetMask};
}

Ref<TroopController> TargetingService::SelectMovementTarget(const TroopController& unit) {
    // An infinite range drops no unit for its distance, which then only decides between units of
    // one tier.
    constexpr float everywhere = std::numeric_limits<float>::infinity();
    TargetQuery query = CreateUnitAttackQuery(
        unit, everywhere, unit.CombatData.TargetEnemiesBehind || TroopHelper::AllowTargetingBehind);
    query.SkipFrozen = unit.CombatData.IgnoreFrozenEnemies;
    TargetTier tier;
    return TargetSelector::Select(GetSnapshot(query.TargetsAllies), query, tier);
}

// A doomed target is stale only while an undoomed unit remains. Otherwise any better tier on the
// side is enough, wherever that unit stands, as range and direction play no part here.
bool TargetingService::IsMovementTargetStale(const TroopController& unit, const TroopController& target) {
    const TeamSnapshot& snapshot = GetSnapshot(!unit.IsAlly());
    const bool skipsDoomed = IsOverkillAvoidanceEnabled();
    if (skipsDoomed && target.HealthController->IsDoomed()) return snapshot.HasLiveCandidates();
    return snapshot.GetBestTierPresent(unit.IdealTargetMask, skipsDoomed) <
           TargetTiers::Of(target.TargetCategory, unit.IdealTargetMask);
}

float TargetingService::GetUnitAttackRange(const TroopController& unit) const {
    // The stat is a multiplier: a base range of 2 with a stat of 1.5 gives 3.
    return unit.Data.AttackRange *
           static_cast<float>(unit.StatsModule->GetStatValue(StatNames::ATTACK_RANGE));
}

float TargetingService::GetCasterTowerX() const {
    const auto tower = _siegeTowerService->PlayerTower();
    // Without a player tower, the left bound of the camera serves as the origin.
    return tower ? tower->Owner()->Position().X : CameraManager2D::Instance()->GetLeftBound();
}

TargetQuery TargetingService::CreateSpellQuery(const SpellCaster& caster,
                                               const Ref<TroopController>& exclude) const {
    TargetQuery query{.SkipDoomed = IsOverkillAvoidanceEnabled(), .Exclude = exclude};
    // In this mode the mask stays empty, so no unit is IDEAL, and reach is limited: with a
    // distance of 3, a unit of half width 1 centred 3.5 away is 2.5 off and qualifies. The other
    // modes aim from the tower without a limit and use the caster's mask.
    if (IsSpellBelow()) {
        query.OriginX = caster.X();
        query.MaxDistance = SpellBelowRangeDistance();
    } else {
        query.OriginX = GetCasterTowerX();
        query.IdealMask = caster.IdealMask;
    }
    return query;
}

Ref<TroopController> TargetingService::SelectSpellTarget(const SpellCaster& caster,
                                                         const Ref<TroopController>& exclude) {
    TargetTier tier;
    // The snapshot's side must match the query, whose TargetsAllies is false by default.
    return TargetSelector::Select(GetSnapshot(false), CreateSpellQuery(caster, exclude), tier);
}

Ref<TroopController> TargetingService::ResolveSpellLock(TargetLock& lock, const SpellCaster& caster) {
    return lock.Resolve(GetSnapshot(false), CreateSpellQuery(caster, nullptr));
}

std::unique_ptr<DamageBooking> TargetingService::Book(const Ref<TroopController>& target,
                                                      double baseDamage) const {
    if (!IsOverkillAvoidanceEnabled() || !target || !target->IsAlive()) return nullptr;
    // The sign of the damage doesn't matter: -20 with a multiplier of 1.5 books 30. A multiplier
    // of 0 books nothing. The caller must keep the returned booking, as destroying it releases the
    // damage.
    const double amount = std::abs(baseDamage) * target->HealthController->GetReceivedDamageMultiplier();
    return amount > 0 ? std::make_unique<DamageBooking>(*target, amount) : nullptr;
}

Ref<TargetingService> GetTargetingService() { return BaseGameContext::Get<TargetingService>(); }

}  // namespace ombrik
