#pragma once

#include <functional>

#include "battlefield/effects/Players.h"
#include "battlefield/spells/IGear.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopHelper.h"
#include "common/names/ItemNames.h"
#include "items/balancing/DataProvider.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class GroundAOEEffect;

// What a spell gear releases. It acts by itself, hits as hard as its power and the numbers of its gear say,
// and removes itself in the end. A spell that chooses its target is a SpellTargeting too.
class ASpell : public Component, public IGear, public IAreaOfEffectGear {
    DESCRIBED_CLASS(ASpell, Component)

public:
    double Power() const override { return _power; }
    void SetPower(double power) override { _power = power; }
    float AreaOfEffectMultiplier() const override { return _areaOfEffectMultiplier; }
    void SetAreaOfEffectMultiplier(float multiplier) override { _areaOfEffectMultiplier = multiplier; }

    void AnimationCompleted();  // called by its animation; the spell ends

protected:
    enum class Crit { Never, ByChance };
    // One blow of the spell. Everybody whom it hits gets the same.
    struct Blow {
        double Damage = 0, StructureDamage = 0;
        float CritMultiplier = 1, Knockback = 0;
        double DamageTo(const TroopController& enemy) const;
    };

    explicit ASpell(ItemNames item = NoItem) : _itemId(item) {}

    // The balancing values of its gear.
    template <class T>
    const T& Data() const {
        return GetDataProvider()->Gears().Get<T>(_itemId);
    }
    Blow MakeBlow(Crit crit, float knockback = 0) const;
    void Hit(const Ref<TroopController>& enemy, const Blow& blow);
    // Hits the units in reverse order of their joining.
    void HitAll(const Blow& blow, const TroopHelper::Condition& condition);
    // Hits everybody on a strip of that width around the spell, edges included, and calls `then` for each of them.
    void HitArea(float width, const Blow& blow, const std::function<void(TroopController&)>& then = nullptr);
    void Arm(GroundAOEEffect& effect, float width, const Blow& blow) const;

    static Ref<TroopController> FirstEnemy();  // the living one that has come closest to the player's edge
    // Tells other spells that this enemy is taken care of, until this one hits or ends. Null frees it.
    void Book(const Ref<TroopController>& enemy);

    // Destroys the spell as soon as the combat is over. Returns whether there is a combat now.
    bool EndWithCombat();

private:
    ItemNames _itemId;  // content names it where the class leaves it open
    double _power = -1;
    float _areaOfEffectMultiplier = 1;
    std::unique_ptr<DamageBooking> _booking;
};

// How a spell chooses among the enemies. In some modes the gears of such spells wait until there is a target.
class SpellTargeting : public ITargetedSpell {
public:
    void SetCaster(std::shared_ptr<SpellCaster> caster) override { _caster = std::move(caster); }

protected:
    // Follows the rules of TargetingService while they are in force for the gear, otherwise the spell's own.
    Ref<TroopController> ChooseTarget(const Ref<TroopController>& ignored = nullptr) const;
    // The spell's own choice: any enemy, alive or not. The ignored one only if there is no other.
    virtual Ref<TroopController> SelectControlTarget(const Ref<TroopController>& ignored) const;
    bool UsesTargetingRules() const;
    const SpellCaster& Caster() const { return *_caster; }

private:
    std::shared_ptr<SpellCaster> _caster;
};

}  // namespace ombrik
