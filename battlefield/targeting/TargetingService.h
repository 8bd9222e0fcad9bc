#pragma once

#include <memory>

#include "battlefield/targeting/TargetSelection.h"
#include "battlefield/targeting/TargetingConfig.h"
#include "framework/IService.h"
#include "framework/Inject.h"

namespace ombrik {

class GearController;
enum class GearType : int;
class RemoteConfigService;
class SiegeTowerService;

// Damage that is on its way to a unit. Released when it lands or is given up, at the latest with its owner.
class DamageBooking {
public:
    DamageBooking(const TroopController& target, double amount);
    DamageBooking(const DamageBooking&) = delete;
    ~DamageBooking() { Release(); }
    void Release();

private:
    Ref<TroopHealthController> _health;
    const double _amount;
    const int _lifeGeneration;
};

// The place from which a spell's gear aims. It stays known when the gear is gone.
class SpellCaster {
public:
    explicit SpellCaster(Ref<GearController> gear);
    explicit SpellCaster(float x) : IdealMask(), _lastX(x) {}  // for a spell without a gear
    float X() const;
    const TargetCategory IdealMask;

private:
    const Ref<GearController> _gear;
    mutable float _lastX = 0;
};

// Chooses targets by the rules of the remote configuration. In its usual mode units choose for themselves.
class TargetingService : public Service {
    DESCRIBED_CLASS(TargetingService, Service)

public:
    Task<> InitializeAsync() override;

    bool IsUnitIdeal() const { return _config->UnitTargetingMode == UnitTargetingMode::IDEAL; }
    bool IsSpellIdeal() const { return _config->SpellTargetingMode == SpellTargetingMode::IDEAL; }
    bool IsSpellBelow() const { return _config->SpellTargetingMode == SpellTargetingMode::BELOW; }
    bool IsSpellTargetingActive() const { return _config->SpellTargetingMode != SpellTargetingMode::CONTROL; }
    bool IsOverkillAvoidanceEnabled() const { return _config->IsOverkillAvoidanceEnabled; }
    float SpellBelowRangeDistance() const { return _config->SpellBelowRangeDistance; }

    // Whether the cards of such gears show their preferred targets.
    bool IsIdealTargetingShownFor(GearType type) const;

    const TeamSnapshot& GetSnapshot(bool targetsAllies);

    // Targets of units.
    Ref<TroopController> SelectMovementTarget(const TroopController& unit);
    bool IsMovementTargetStale(const TroopController& unit, const TroopController& target);
    float GetUnitAttackRange(const TroopController& unit) const;
    TargetQuery CreateUnitAttackQuery(const TroopController& attacker, float range, bool allowBehind) const;

    // Targets of spells.
    Ref<TroopController> SelectSpellTarget(const SpellCaster& caster,
                                           const Ref<TroopController>& exclude = nullptr);
    Ref<TroopController> ResolveSpellLock(TargetLock& lock, const SpellCaster& caster);
    bool HasSpellCandidateInRange(const SpellCaster& caster) { return bool(SelectSpellTarget(caster)); }
    float GetCasterTowerX() const;

    // Null when nothing is booked.
    std::unique_ptr<DamageBooking> Book(const Ref<TroopController>& target, double baseDamage) const;

private:
    TargetQuery CreateSpellQuery(const SpellCaster& caster, const Ref<TroopController>& exclude) const;

    Inject<RemoteConfigService> _remoteConfigService;
    Inject<SiegeTowerService> _siegeTowerService;
    Ref<TargetingConfig> _config;
    TeamSnapshot _allies, _enemies;
};

Ref<TargetingService> GetTargetingService();

}  // namespace ombrik
