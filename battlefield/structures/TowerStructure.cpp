/*
 * Turns health changes into damage events with a cooldown, and a fall into a single destroyed
 * event until Reset arms it again.
 */
#include "battlefield/structures/TowerStructure.h"

#include <utility>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TowerStructure, _spawnOffsetX, _spawnOffsetY, OnDamaged, OnTowerDestroyed, OnReset, OnWaveWon,
         OnWaveStart)

void TowerStructure::OnCreated() {
    TroopStructureController::OnCreated();
    HealthController->OnHealthChanged.Add(this, &TowerStructure::HealthChanged);
}

void TowerStructure::HealthChanged(TroopHealthController& controller, double health) {
    const double time = Clock::Time();
    if (health <= 0 || health >= controller.MaxHealth() || time - _lastDamagedTime < DAMAGED_EVENT_COOLDOWN)
        return;
    _lastDamagedTime = time;
    OnDamaged.Raise();
}

void TowerStructure::Reset(double maxHealth, double health) {
    // Cleared before anything else, so that listeners of OnReset already see a standing tower.
    _destroyedFired = false;
    SetTargetable(true);
    OnReset.Raise();
    HealthController->Reinitialize(maxHealth, health);
}

void TowerStructure::OnKilled(TroopHealthController&) {
    // The flag is set before the events are raised, so a second kill, even one that a listener
    // causes, ends here.
    if (std::exchange(_destroyedFired, true)) return;
    SetTargetable(false);
    RaiseOnCharacterKilled();
    OnTowerKilled();
    OnTowerDestroyed.Raise();
}

}  // namespace ombrik
