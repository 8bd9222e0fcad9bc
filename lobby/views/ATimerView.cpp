/*
 * Shows the timer's object in combat only: a change to any state other than Combat hides it.
 */
#include "lobby/views/ATimerView.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "run/flow/GameStateManager.h"

namespace ombrik {

DESCRIBE(ATimerView)

void ATimerView::SetVisible(bool isVisible) { Owner()->SetActive(isVisible); }
void ATimerView::OnStateChanged(GameState state) { SetVisible(state == GameState::Combat); }

}  // namespace ombrik
