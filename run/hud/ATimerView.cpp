/*
 * Ties visibility to the game state through the virtual SetVisible: each reported state other than
 * Combat deactivates the owner.
 */
#include "run/hud/ATimerView.h"

#include "battlefield/stage/GameStateManager.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ATimerView)

void ATimerView::SetVisible(bool isVisible) { Owner()->SetActive(isVisible); }
void ATimerView::OnStateChanged(GameState state) { SetVisible(state == GameState::Combat); }

}  // namespace ombrik
