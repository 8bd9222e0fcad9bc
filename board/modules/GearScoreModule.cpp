/*
 * Adds a gear's own amount to the production value handed along its chain.
 */
#include "board/modules/GearScoreModule.h"

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/modules/GearLockModule.h"

namespace ombrik {

GearScoreModule::GearScoreModule(GearController& gear)
    : AGearModule(gear), _scoreValue(gear.GearData.ProductionAddition) {}

float GearScoreModule::GetScoreValue(float currentScoreValue) {
    // A frozen gear passes the value on: with 3 coming in and an amount of 2, it returns 3, not 5.
    return Gear.LockModule().IsFrozen() ? currentScoreValue : currentScoreValue + _scoreValue;
}

void GearScoreModule::SetScoreValue(float value) {
    _scoreValue = value;
    GearGridController::BoardHasChanged();
}

}  // namespace ombrik
