/*
 * Swaps the lobby's scenery for that of the chosen boss, and back when the boss page closes. Each
 * mission's scenery is built on its first display and kept in a map, so later visits only switch
 * it on.
 */
#include "lobby/bosses/BossPreGameEnvironmentUpdater.h"

#include "lobby/PreGameFirePitCharacterManager.h"
#include "modes/boss/BossMissionSO.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "run/generation/ChapterSetupController.h"
#include "run/generation/EnvironmentThemeView.h"

namespace ombrik {

DESCRIBE(BossPreGameEnvironmentUpdater)

void BossPreGameEnvironmentUpdater::UpdateEnvironment(const BossMissionSO& mission) {
    // Runs before the new scenery is shown, so that those of two bosses never stand in the same
    // place together.
    HideAll();
    const auto world = ChapterSetupController::Instance();
    if (!world || !mission.PregameEnvironment) return;
    // On a first visit operator[] adds an empty Ref, which the next test takes as the sign to
    // instantiate.
    auto& scenery = _instanciedEnvironments[&mission];
    if (!scenery) {
        scenery = Instantiate(mission.PregameEnvironment, world->EnvironmentThemeContainer());
        scenery->SetAsFirstSibling();
        if (const auto theme = scenery->GetComponent<EnvironmentThemeView>())
            theme->SetCamera(Camera::Main());
    }
    scenery->SetActive(true);
    ShowLobby(false);
}

void BossPreGameEnvironmentUpdater::OnBossCanvasClosed() const {
    HideAll();
    ShowLobby(true);
}

void BossPreGameEnvironmentUpdater::HideAll() const {
    for (const auto& [mission, scenery] : _instanciedEnvironments) {
        if (scenery) scenery->SetActive(false);
    }
}

void BossPreGameEnvironmentUpdater::ShowLobby(bool isShown) {
    if (const auto fire = PreGameFirePitCharacterManager::Instance()) fire->SetEnable(isShown);
    if (const auto world = ChapterSetupController::Instance()) world->SetEnableEnvironment(isShown);
}

}  // namespace ombrik
