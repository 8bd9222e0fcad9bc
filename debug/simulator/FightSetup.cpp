/*
 * Gives battles for developers one way to add units, to ask whether a side still stands, and to
 * empty the field. The functions keep no state of their own; they work on the character managers
 * of the two sides.
 */
#include "debug/simulator/FightSetup.h"

#include "battlefield/projectiles/ProjectileService.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "framework/BaseGameContext.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

Ref<TroopController> FightSetup::Send(ScriptableTroop& troop, bool isAlly, double power,
                                      std::optional<Vec2> place) {
    const auto side = TroopHelper::GetCharacterManager(isAlly);
    Vec2 position = place ? *place : side->GetSpawnPosition();
    const auto unit =
        troop.InstantiateAndInitializeTroop(isAlly, power, 1, 1, SuperHyperTier::None, position);
    const auto structure = unit->Owner()->GetComponent<EnemyStructureController>();
    if (structure) structure->DropChest = false;
    if (structure || !unit->MovementController) {
        // Replaces X even if a place was given, while Y is kept. With a bound of 10 and a
        // direction of 1 the unit stands at 8.6; with -10 and -1, at -8.6.
        position.X = side->GetSideBound() - side->GetSideDirection() * 1.4f;
        unit->Owner()->SetPosition(position);
    }
    return unit;
}

bool FightSetup::Stands(bool isAlly, const TroopController* fallen) {
    // Both lists are searched, because a possessed unit may be listed with the side that it
    // doesn't lastingly belong to.
    for (const bool side : {true, false}) {
        for (const auto& troop : TroopHelper::GetAllyTroops(side)) {
            if (troop && troop.Get() != fallen && troop->IsAlive() &&
                troop->BelongsToAllies(TroopController::Possession::Lasting) == isAlly)
                return true;
        }
    }
    return false;
}

void FightSetup::Clear() {
    for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
    BaseGameContext::Get<ProjectileService>()->DespawnAll();
}

}  // namespace ombrik
