/*
 * Checks two conditions on each call in Pregame, unless the game is reloading, and opens a popup
 * for each that holds. A full disk is remembered in a variable, the other notice in a stored
 * value.
 */
#include "lobby/notices/ProgressNotices.h"

#include "battlefield/stage/GameStateManager.h"
#include "common/localization/Localization.h"
#include "framework/popups/InfoPopup.h"
#include "persistence/DataReader.h"
#include "persistence/local/LocalValues.h"
#include "persistence/session/NakamaManager.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

bool isFullDiskTold = false;
const ResetHook reset([] { isFullDiskTold = false; });

// The title's key also gives that of the text: "l_disk_full" leads to "l_disk_full_description".
void Tell(const std::string& key) {
    Popup::New<InfoPopup>()
        .OnOpen([key](InfoPopup& popup) {
            popup.SetTexts(Localization::GetTranslation(key),
                           Localization::GetTranslation(key + "_description"));
        })
        .SetPriority(0);
}

}  // namespace

void ProgressNotices::Update() {
    if (NakamaManager::ReloadingGame() ||
        GameStateManager::Instance()->CurrentGameState() != GameState::Pregame)
        return;
    if (!isFullDiskTold && NakamaManager::Instance()->Data()->IsDiskFull()) {
        isFullDiskTold = true;
        Tell("l_disk_full");
    }
    if (LocalValues::GetInt(DataReader::HasLostKey) != 0) {
        // ResumeQuestion::PayChests reads the same value to decide whether a run pays, so it must
        // have run before this clears it.
        LocalValues::SetInt(DataReader::HasLostKey, 0);
        Tell("l_other_device");
    }
}

}  // namespace ombrik
