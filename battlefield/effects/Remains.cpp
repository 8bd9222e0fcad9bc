/*
 * Keeps what has fallen on the field during the fight, and destroys it after a change to a state
 * that no longer belongs to it.
 */
#include "battlefield/effects/Remains.h"

#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Remains)

float Remains::SecondsToWatch() { return Scenes::FindFirst<Remains>() ? FallSeconds : 0; }

void Remains::OnFirstFrame() {
    // Without a manager nothing is subscribed, and the remains stay.
    if (const auto states = GameStateManager::Instance())
        states->OnStateChanged.Add(this, &Remains::OnStateChanged);
}

void Remains::OnStateChanged(GameState state) {
    constexpr double untilOutOfSight = 1;
    if (state != GameState::Combat && state != GameState::Transition && state != GameState::WinGame)
        Destroy(Owner(), untilOutOfSight);
}

}  // namespace ombrik
