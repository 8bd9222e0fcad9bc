/*
 * Ends a fight for the player's side: ordinary units leave the list, stop, cheer and are killed by
 * a delayed call, while bosses and structures stay, and CheersFor tells how much of that time is
 * left.
 */
#include "battlefield/stage/AllyManager.h"

#include <algorithm>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/CameraManager2D.h"
#include "battlefield/units/TroopAnimationController.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(AllyManager)

float AllyManager::GetSideBound() const { return CameraManager2D::Instance()->GetLeftBound(); }

void AllyManager::OnFightFinished() {
    const auto scene = Owner()->GetScene();
    if (!scene || !scene->IsLoaded()) return;
    CharacterManager::OnFightFinished();
    if (_successSource) _successSource->Play();
    const float seconds = 1.8f + Remains::SecondsToWatch();
    // Runs backwards because Forget erases the entry, which moves only those that have already
    // been visited.
    for (std::size_t i = AllCharacters().size(); i-- > 0;) {
        const auto unit = AllCharacters()[i];
        if (unit && TroopHelper::IsBossOrStructure(*unit)) continue;
        // Also removes the manager's listener, so the later KillThis isn't announced as a loss.
        Forget(i);
        if (!unit) continue;
        _cheersUntil = Clock::UnscaledTime() + seconds;
        if (unit->MovementController) unit->MovementController->AddMovementBlocker(this);
        if (unit->AnimationController) unit->AnimationController->SetBool("Success", true);
        // The units go at slightly different times: a wait of 1.8 s becomes 1.6 to 2 s. CheersFor
        // reckons with the middle of that span.
        Tween::DelayedCall(seconds + Random::Shared().Float(-0.2f, 0.2f),
                           [unit] { unit->HealthController->KillThis(); })
            .SetRealTime()
            .BindTo(unit);
    }
}

double AllyManager::CheersFor() const { return std::max(_cheersUntil - Clock::UnscaledTime(), 0.0); }

}  // namespace ombrik
