/*
 * Checks on each call whether the disk is full and the game is in Pregame, and then opens one
 * popup. The flag isTold is shared by all calls and keeps later ones from opening it again until
 * the reset hook clears it.
 */
#include "lobby/notices/FullDiskNotice.h"

#include "battlefield/stage/GameStateManager.h"
#include "common/localization/Localization.h"
#include "framework/popups/InfoPopup.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

bool isTold = false;
const ResetHook reset([] { isTold = false; });

}  // namespace

void FullDiskNotice::Update() {
    if (isTold || !NakamaManager::Instance()->Data()->IsDiskFull() ||
        GameStateManager::Instance()->CurrentGameState() != GameState::Pregame)
        return;
    isTold = true;
    Popup::New<InfoPopup>()
        .OnOpen([](InfoPopup& popup) {
            popup.SetTexts(Localization::GetTranslation("l_disk_full"),
                           Localization::GetTranslation("l_disk_full_description"));
        })
        .SetPriority(0);
}

}  // namespace ombrik
