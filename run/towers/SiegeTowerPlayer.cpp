/*
 * Gives the player's tower its health and enters it among the allies; a fight starts with the
 * maximum passed for both values.
 */
#include "run/towers/SiegeTowerPlayer.h"

#include "battlefield/units/TroopHealthController.h"
#include "platform/data/Describe.h"
#include "run/flow/CharacterManagerContainer.h"

namespace ombrik {

DESCRIBE(SiegeTowerPlayer)

void SiegeTowerPlayer::ReviveStructure(double maxHealth, double health) {
    HealthController->Reinitialize(maxHealth, health);
    CharacterManagerContainer::Instance()->AllyManager->AddCharacterToList(*this);
}

}  // namespace ombrik
