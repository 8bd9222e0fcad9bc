#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battlefield/units/ITeamAffiliated.h"
#include "platform/core/Announcement.h"
#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class HealthBarController;
class SimpleDOTController;
class TroopAnimationController;
class TroopController;
class ValueMultiplierHelper;
class WorldText;

// A number that rises from a unit. Another one soon after is added to it, and the text pops again.
class FlyingNumber : public Component {
    DESCRIBED_CLASS(FlyingNumber, Component)

public:
    void SetText(double amount);
    void Retrigger();

private:
    Ref<WorldText> _text;
    Ref<Animator> _animator;
};

// The health of a unit, a structure or a tower. All damage ends in DamageThis, all healing in HealThis. At zero it dies:
// its owner removes it a moment later.
class TroopHealthController : public Component {
    DESCRIBED_CLASS(TroopHealthController, Component)

public:
    TroopHealthController();
    ~TroopHealthController() override;

    Announcement<TroopHealthController&> OnKilled;  // once for each death
    // With the new value. If the change kills the unit, this is raised before IsAlive turns false.
    Announcement<TroopHealthController&, double> OnHealthChanged;
    Announcement<TroopHealthController&, double> OnMaxHealthChanged;
    Announcement<TroopHealthController&, double> OnShieldingChanged;
    // Changes incoming damage after the multipliers. Damage is negative.
    std::function<double(double damage, float critMultiplier, Ref<TroopController> attacker)>
        DamageTakenPassthroughOverride;
    std::function<double(double increment)> HealPassthroughOverride;  // replaces every change of health

    double Health() const { return _health; }
    double MaxHealth() const { return _maxHealth; }
    double LastHealth() const { return _lastHealth; }  // before the latest change
    double Shielding() const { return _shielding; }
    double GetHealthPercentage() const { return _health / _maxHealth; }
    bool IsHurt() const { return _health < _maxHealth; }
    bool IsAlive() const { return _isAlive; }
    bool Damageable = true;  // otherwise neither damage nor healing has an effect

    // One hit. The sign of the damage doesn't matter. The attacker may get a part of it back.
    void DamageThis(double damage, float critMultiplier = 1, Ref<TroopController> attacker = nullptr);
    void HealThis(double healing, bool showAnimation, bool showNumber);
    void IncrementHealth(double increment);
    // Kills the unit; OnKilled is raised 0.1 seconds later, or at once.
    virtual void KillThis();
    virtual void InstantKillThis();

    void Initialize(double health);
    // A unit at full health stays at full health, a wounded one keeps its present value.
    void SetMaxHealth(double health);
    // Changes only the maximum, for callers that set the health themselves.
    void SetMaxHealthAlone(double health);
    // Brings a fallen structure back to life.
    void Reinitialize(double health) { Reinitialize(health, health); }
    void Reinitialize(double maxHealth, double health);

    void SetDodge(double percent);
    void AddDamageMultiplier(float multiplier) { _damageMultiplier.push_back(multiplier); }
    void RemoveDamageMultiplier(float multiplier);  // removes one multiplier of this value
    double GetReceivedDamageMultiplier() const;
    void AddDamageReflection(float share, const void* source);
    void RemoveDamageReflection(const void* source);
    void IncrementShield(double increment);
    void ClearShielding();

    // Damage that attackers have announced but not dealt yet. It is 0 after a death.
    double BookedDamage() const { return _bookedDamage; }
    int LifeGeneration() const { return _lifeGeneration; }
    bool IsDoomed() const { return _bookedDamage > 0 && _bookedDamage >= _health + _shielding; }
    void AddBookedDamage(double amount) { _bookedDamage += amount; }
    void RemoveBookedDamage(double amount, int lifeGeneration);

    void AddManagedDOT(Ref<SimpleDOTController> effect);
    void RemoveManagedDOT(Ref<SimpleDOTController> effect) { std::erase(_managedDots, effect); }
    bool ContainsManagedDOT(int id) const;
    const std::vector<Ref<SimpleDOTController>>& ManagedDOTs() const { return _managedDots; }

    // Where the bar and the icons above the unit stand.
    Vec3 TopObjectsOffset() const { return _topObjectsOffset; }
    Ref<HealthBarController> HealthBar() const { return _healthBar; }

    void OnCreated() override;
    void OnFirstFrame() override;

private:
    bool Die();
    void SetHealth(double health);
    bool IsNumber(double amount) const;
    Vec3 EffectPosition() const;
    void ShowHealing(double healing);
    void PlaceHealthBar();

    Vec3 _topObjectsOffset{0, 1.6f, 0};
    bool _doSpawnHealthBar = true;
    Ref<SceneObject> _healthBarPrefabOverride;
    bool _healthBarEnabledByDefault = false;
    Ref<SceneObject> _healthBarRootOverride;

    double _shielding = 0, _health = 0, _maxHealth = 0, _lastHealth = 0;
    bool _isAlive = true;
    double _bookedDamage = 0;
    int _lifeGeneration = 0;
    float _dodge = 0;
    std::vector<float> _damageMultiplier;
    std::unique_ptr<ValueMultiplierHelper> _damageReflection;  // created when somebody first reflects
    std::vector<Ref<SimpleDOTController>> _managedDots;
    Ref<TroopAnimationController> _animationController;
    Ref<ITeamAffiliated> _owner;
    Ref<HealthBarController> _healthBar;

    double _lastHealDisplayTime = -99, _healSum = 0;
    Ref<FlyingNumber> _lastHealText;
};

}  // namespace ombrik
