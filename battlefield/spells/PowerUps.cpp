/*
 * Flies a power-up to an ally and applies it on contact. APowerUp does the searching and flying in
 * Update, and the derived classes answer through Has whether an ally already carries the effect
 * and apply it through Give. The target is checked again each frame, so several power-ups in
 * flight can spread over different allies.
 */
#include <algorithm>

#include "battlefield/spells/ASpell.h"
#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

// Flies to the first ally that can use it. If the ally falls or gets another power-up before, it chooses again.
class APowerUp : public ASpell {
    DESCRIBED_CLASS(APowerUp, ASpell)

public:
    void OnFirstFrame() override {
        EndWithCombat();
        _startingPosition = Owner()->Position();
    }

    void Update() override {
        if (!_targetCharacter || !_targetCharacter->IsAlive() || Has(*_targetCharacter)) {
            // A new target means a new flight from _startingPosition, not from where the power-up
            // is now. While nobody qualifies it stays in place and searches again in the next
            // frame.
            _lerp = 0;
            _targetCharacter = FindHungry();
            if (!_targetCharacter) return;
        }
        const Vec3 goal = _targetCharacter->Owner()->Position();
        // The goal moves with the ally. _lerp grows by 4 a second and so reaches 1 after a quarter
        // of a second, whatever the distance; the cap keeps the power-up from flying past.
        Owner()->SetPosition(Lerp(_startingPosition, goal, std::min(_lerp, 1.0f)));
        _lerp += 4 * static_cast<float>(Clock::DeltaTime());
        // Contact is decided by distance and not by _lerp, so an ally who stands within 0.1 of the
        // start is served in the first frame.
        if ((Owner()->Position() - goal).Length() >= 0.1f) return;
        Give(*_targetCharacter);
        LeaveBehind(_collectionSource, 2);
        Destroy(Owner());
    }

protected:
    using ASpell::ASpell;
    // Must be true for an ally once Give has been applied to him, otherwise a second power-up
    // would not look for someone else.
    virtual bool Has(const TroopController& ally) const = 0;
    virtual void Give(TroopController& ally) const = 0;

private:
    Ref<TroopController> FindHungry() const {
        // Takes the first match in the order of the list, not the nearest. Ice walls and
        // structures are left out even though they are among the allies.
        for (const auto& ally : TroopHelper::GetAllyTroops(true)) {
            if (ally && ally->IsTargetable() && ally->IsAlive() && !Has(*ally) &&
                ally->ItemID() != ItemNames::GearIceWall && !TroopHelper::IsStructure(*ally))
                return ally;
        }
        return nullptr;
    }

    Ref<SceneObject> _collectionSource;  // plays the sound
    Ref<TroopController> _targetCharacter;
    Vec3 _startingPosition;
    float _lerp = 0;
};
DESCRIBE(APowerUp, _collectionSource)

class SpellHaunchOfMeatPowerupController : public APowerUp {
    DESCRIBED_CLASS(SpellHaunchOfMeatPowerupController, APowerUp)

public:
    SpellHaunchOfMeatPowerupController() : APowerUp(ItemNames::GearHaunchOfMeat) {}

protected:
    bool Has(const TroopController& ally) const override { return ally.HasMeat; }
    void Give(TroopController& ally) const override {
        const auto& meat = Data<HaunchOfMeatComponent>();
        ally.EatMeat(meat.HealthMultiplier, meat.KnockbackAddition);
    }
};
DESCRIBE(SpellHaunchOfMeatPowerupController)

class SpellStarPowerupController : public APowerUp {
    DESCRIBED_CLASS(SpellStarPowerupController, APowerUp)

public:
    SpellStarPowerupController() : APowerUp(ItemNames::GearStar) {}

protected:
    bool Has(const TroopController& ally) const override { return ally.HasStar; }
    void Give(TroopController& ally) const override {
        const auto& star = Data<StarComponent>();
        // The effect comes entirely from the component's values; the spell's own Power() is not
        // passed on.
        ally.EatStar(star.Duration, star.DamageMultiplier, star.HealthMultiplier, star.SpeedMultiplier);
    }
};
DESCRIBE(SpellStarPowerupController)

}  // namespace ombrik
