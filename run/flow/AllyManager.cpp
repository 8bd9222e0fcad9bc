/*
 * Ends a fight for the player's units: they leave the list at once, cheer, and are killed a little
 * later, while bosses and structures stay.
 */
#include "run/flow/AllyManager.h"

#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioSource.h"
#include "run/flow/CameraManager2D.h"

namespace ombrik {

DESCRIBE(AllyManager)

float AllyManager::GetSideBound() const { return CameraManager2D::Instance()->GetLeftBound(); }

void AllyManager::OnFightFinished() {
    const auto scene = Owner()->GetScene();
    // While the scene is going away no sound or delayed call should start.
    if (!scene || !scene->IsLoaded()) return;
    CharacterManager::OnFightFinished();
    if (_successSource) _successSource->Play();
    // Runs backwards because Forget takes entries out of the list; those not yet visited keep
    // their index.
    for (std::size_t i = AllCharacters().size(); i-- > 0;) {
        const auto unit = AllCharacters()[i];
        if (unit && TroopHelper::IsBossOrStructure(*unit)) continue;
        Forget(i);
        if (!unit) continue;
        if (unit->AnimationController) unit->AnimationController->SetBool("Success", true);
        // The kill comes after 1.6 to 2 seconds, which leaves time for the cheer and keeps the
        // units from vanishing together.
        Tween::DelayedCall(1.8f + Random::Shared().Float(-0.2f, 0.2f),
                           [unit] { unit->HealthController->KillThis(); })
            .SetRealTime()
            .BindTo(unit);
    }
}

}  // namespace ombrik
