#include "board/input/SpellRangeIndicatorController.h"

#include "battlefield/spells/SpellRangeIndicator.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/targeting/TargetingService.h"
#include "battlefield/units/TroopHelper.h"
#include "board/input/GearInputController.h"
#include "board/production/GearSpawnerController.h"
#include "platform/data/Describe.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SpellRangeIndicatorController, _gearInputController, _indicatorTemplate)

bool SpellRangeIndicatorController::IsShownFor(const GearController& gear,
                                               const TargetingService& targeting) {
    const GameState state = GameStateManager::Instance()->CurrentGameState();
    if ((state != GameState::Combat && state != GameState::Store) || !targeting.IsSpellBelow()) return false;
    const auto* spawner = dynamic_cast<const GearSpawnerController*>(&gear);
    return spawner && spawner->IsTargetedSpell();
}

void SpellRangeIndicatorController::OnCreated() {
    _indicator = Instantiate(_indicatorTemplate);
    _indicator->Hide();
}

void SpellRangeIndicatorController::OnEnabled() {
    _press = _gearInputController->OnGearPressed.Add(this, &SpellRangeIndicatorController::OnGearPressed);
}

void SpellRangeIndicatorController::OnDestroyed() {
    if (_indicator) Destroy(_indicator->Owner());
}

void SpellRangeIndicatorController::OnGearPressed(GearController& gear) {
    const auto targeting = GetTargetingService();
    if (!IsShownFor(gear, *targeting)) return;
    _trackedGear = &gear;
    _rangeHalfWidth = targeting->SpellBelowRangeDistance();
    Refresh();
}

void SpellRangeIndicatorController::LateUpdate() {
    if (!_indicator || !_indicator->IsShown()) return;
    if (_trackedGear && Input::IsPointerHeld())
        Refresh();
    else
        Hide();
}

void SpellRangeIndicatorController::Refresh() {
    const Vec3 gear = _trackedGear->Owner()->Position();
    const float bottom = TroopHelper::GetCharacterManager(false)->YSpawnRange().X;
    _indicator->Show(gear.X, bottom, gear.Y, _rangeHalfWidth);
}

void SpellRangeIndicatorController::Hide() {
    _trackedGear = nullptr;
    if (_indicator) _indicator->Hide();
}

}  // namespace ombrik
