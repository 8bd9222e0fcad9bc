/*
 * Looks up in the remote configuration what this build's version needs. Unless that is nothing, or
 * an offer that was made before, it opens a popup and suspends the caller until the popup has
 * closed. Only the cancel button completes the awaited task: the OK button opens the store page
 * and quits the game.
 */
#include "start/update/UpdateChecker.h"

#include "framework/RemoteConfigService.h"
#include "persistence/local/SaveGameService.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Build.h"
#include "platform/system/Device.h"
#include "start/update/AppUpdatePopup.h"

namespace ombrik {

Task<> UpdateChecker::CheckForUpdate(Ref<AppUpdatePopup> popupTemplate, Ref<SceneObject> container) {
    if (!Device::IsInternetReachable()) {
        Log::Warning("The player is not connected to the internet.");
        co_await tasks::NextFrame();
    }
    const std::string version = build::Version();
    const UpdateRequestType type = GetRemoteConfiguration<GameVersionConfig>()->GetUpdateType(version);
    if (type == UpdateRequestType::NONE) co_return;
    if (type == UpdateRequestType::FLEXIBLE_UPDATE) {
        // The popup counts as shown from here on, whatever the player does with it.
        const auto saves = GetSaveGameService();
        if (saves->GameVersionSave.HasBeenAlreadySkipped(version)) co_return;
        saves->SaveLocalData();
    }

    const Ref<AppUpdatePopup> popup = Instantiate(popupTemplate, container);
    const TaskSource<> closed;
    popup->ButtonOkClicked.Add([popup] {
        Device::OpenAddress(popup->StorePage());
        Engine::Quit();
    });
    // Completed from the callback of Close and not at the click, so the start goes on when the
    // popup reports that it has closed.
    popup->ButtonCancelClicked.Add([popup, closed] { popup->Close([closed] { closed.TrySetResult(); }); });
    popup->Open(type);
    co_await closed.Task();
}

}  // namespace ombrik
