/*
 * Deals damage over time to the unit it is attached to, until its time is up or the unit dies.
 * Initialize must come before Attach, which compares ids and either joins this effect to the unit
 * or merges it into one already there. Once attached, Update deals the ticks, and OnDestroyed
 * takes the effect off the unit's list.
 */
#include "battlefield/effects/SimpleDOTController.h"

#include <functional>
#include <limits>

#include "battlefield/effects/Ticks.h"
#include "battlefield/units/TroopCombatController.h"
#include "battlefield/units/TroopController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SimpleDOTController, _timeBetweenTicks, _aliveTimer, _damagePerSecond, _stackPower)
DESCRIBE(BeeSwarmController)

int SimpleDOTController::IdOf(std::string_view id) {
    // Equal texts give equal numbers within a run, which is how Attach recognises the same effect.
    return static_cast<int>(std::hash<std::string_view>()(id));
}

void SimpleDOTController::Initialize(const ombrik::DOTComponent& values, double damage, std::string_view id,
                                     bool doStackPower) {
    _dotComponent = values;
    _damagePerSecond = Round(values.DamagePerSecondMultiplier * damage);
    _timeBetweenTicks = values.DamageOverTimeTick;
    _aliveTimer = values.DamageOverTimeDuration;
    _stackPower = doStackPower;
    Id = IdOf(id);
    _timer = 0;
}

void SimpleDOTController::Initialize(const SimpleDOTController& original) {
    _damagePerSecond = original._damagePerSecond;
    _timeBetweenTicks = original._timeBetweenTicks;
    _aliveTimer = original._aliveTimer;
    _stackPower = original._stackPower;
    Id = original.Id;
    _timer = 0;
}

// A unit carries one effect per id. A second one restarts the time of the first and, if power
// stacks, adds its damage: 10 and 10 make 20 per second. It then destroys itself and returns
// false, so the caller must not go on using it.
bool SimpleDOTController::Attach(TroopController& troop) {
    TroopHealthController& health = *troop.HealthController;
    for (const auto& present : health.ManagedDOTs()) {
        if (!present || present->Id != Id) continue;
        present->Refresh();
        if (_stackPower) present->_damagePerSecond += _damagePerSecond;
        Destroy(Owner());
        return false;
    }
    _attachedCharacter = &troop;
    // The effect ends with its unit, even if time is left.
    _death = troop.OnCharacterKilled.Add([this](TroopController&) { Destroy(Owner()); });
    Owner()->SetParent(troop.Owner(), true);
    health.AddManagedDOT(this);
    return true;
}

// Its children only have looks, so they aren't needed without a display.
void SimpleDOTController::OnCreated() {
    if (Display::IsOpen()) return;
    for (const auto& child : Owner()->Children()) child->SetActive(false);
}

void SimpleDOTController::Refresh() {
    // An endless effect gets minus infinity, which no added time can lift to -1.
    _timer = _aliveTimer == -1 ? -std::numeric_limits<float>::infinity() : 0;
}

void SimpleDOTController::Update() {
    _timer += static_cast<float>(Clock::DeltaTime());
    if (_timer >= _aliveTimer) Destroy(Owner());
    // At 6 damage per second and a tick each 0.5 seconds, a tick deals 3.
    if (IsTickDue(_tickTimer, _timeBetweenTicks))
        TroopCombatController::ApplyAttack(_attachedCharacter,
                                           {.Damage = _damagePerSecond * _timeBetweenTicks});
}

void SimpleDOTController::OnDestroyed() {
    // Empty if it was merged into another effect, as it was never on the list then.
    if (_attachedCharacter) _attachedCharacter->HealthController->RemoveManagedDOT(this);
}

void BeeSwarmController::OnCreated() {
    SimpleDOTController::OnCreated();
    // Each bee gets its own offset, so that the swarm doesn't move in step.
    for (const auto& bee : Owner()->GetComponentsInChildren<Animator>(true))
        bee->SetFloat("Motion Offset", Random::Shared().Float(0, 1));
}

}  // namespace ombrik
