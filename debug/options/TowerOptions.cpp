/*
 * Puts the tower's debug actions on an options page. The floor is shown and entered as the number
 * of the floor to play next, counted from 1, while the save holds the index of the best floor won,
 * counted from 0; NextFloor and SetFloor convert between the two by adding or subtracting 2.
 */
#include <algorithm>

#include "debug/options/OptionTable.h"
#include "debug/options/TowerModeDebugger.h"
#include "items/gears/GearService.h"
#include "liveops/SaveHandler.h"
#include "modes/tower/TowerModeInstance.h"
#include "modes/tower/TowerModeService.h"

namespace ombrik {

namespace {

constexpr const char* Impossible = "go to floor";

// The floor to play next. Here floors are counted from 1.
int NextFloor() {
    // If the best index is 4, five floors are won and floor 6 is next. -1 is shown while the tower
    // isn't active.
    return TowerModeDebugger::IsActive(Impossible) ? GetTowerModeService()->GetBestFloorIndex() + 2 : -1;
}

// With 50 floors, 99 is limited to 50 and saved as 48, so the last floor is still to be played. 1
// gives -1, no floor won; 0 gives -2, which ends as -1 too.
void SetFloor(int floor) {
    if (TowerModeDebugger::IsActive(Impossible))
        TowerModeDebugger::GoToFloor(std::clamp(floor, 0, GetTowerModeService()->GetFloorCount()) - 2);
}

void RecalibratePowerSnapshot() {
    if (!TowerModeDebugger::IsActive(Impossible)) return;
    const auto& event = GetTowerModeService()->TowerModeInstanceHandle().Instance();
    constexpr int strongest = 8;
    SaveHandler::UpdateLiveSave<TowerModeSave>(event->FeatureDefinition(), [](TowerModeSave& save) {
        // Replaces the saved difficulty with the present total power of the 8 strongest cards.
        save.DifficultySnapshot = GetGearService()->GetTopCardTotalPower(strongest);
    });
}

}  // namespace

void AddTowerOptions(OptionTable& table) {
    table.In("Tower Mode")
        .Button("ResetSave", &TowerModeDebugger::ResetSave)
        .Button("RecalibratePowerSnapshot", &RecalibratePowerSnapshot)
        .Button("SetToLastCheckpoint", &TowerModeDebugger::SetToLastCheckpoint)
        .Value<int>("SetFloor", &NextFloor, &SetFloor)
        .InSteps(1);
}

}  // namespace ombrik
