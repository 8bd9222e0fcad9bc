/*
 * Watches the game state and, when combat starts, puts a living structure back into the list of
 * its side.
 */
#include "battlefield/structures/TroopStructureController.h"

#include <algorithm>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopHelper.h"
#include "common/names/ItemNames.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopStructureController)

ItemNames TroopStructureController::ItemID() const { return ItemNames::GearStructure; }

void TroopStructureController::OnFirstFrame() {
    TroopController::OnFirstFrame();
    GameStateManager::Instance()->OnStateChanged.Add(this, &TroopStructureController::JoinSide);
}

void TroopStructureController::JoinSide(GameState state) {
    if (state != GameState::Combat || !IsAlive()) return;  // one that still falls joins no new fight
    const auto side = TroopHelper::GetCharacterManager(IsAlly());
    // A structure may still be listed from the fight before. Without this look it would stand in
    // the list twice, and each walk over the side would meet it twice.
    const bool isListed = std::ranges::find(side->AllCharacters(), this) != side->AllCharacters().end();
    if (!isListed) side->AddCharacterToList(*this);
}

}  // namespace ombrik
