/*
 * Carries the tab chosen on an end screen over to the next lobby. A click stores it in a variable
 * of this file, which outlives the button. The lobby reads it and passes it to RedirectToTab,
 * which makes it the default tab and clears the choice, so it works once.
 */
#include "lobby/GameUpgradeRedirector.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "run/hud/EndGameCanvasController.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

DESCRIBE(GameUpgradeRedirector, _redirectToTab, _lockId, OnButtonClick)

namespace {

std::optional<TabId> selectedTab;
const ResetHook forgetTab([] { selectedTab.reset(); });

}  // namespace

std::optional<TabId> GameUpgradeRedirector::TryGetMainMenuRedirector() { return selectedTab; }

void GameUpgradeRedirector::RedirectToTab(TabId tab) {
    TabsController::SetDefaultTabOverride(tab);
    selectedTab.reset();
}

// The choice is shared by all these buttons, so a click counts only if none of them is enabled
// afterwards.
void GameUpgradeRedirector::OnEnabled() { selectedTab.reset(); }
void GameUpgradeRedirector::OnFirstFrame() { Owner()->SetActive(CheckTabAvailability()); }

bool GameUpgradeRedirector::CheckTabAvailability() const {
    const auto mode = CurrentMode();
    const auto module = mode ? mode->TryGetModuleOfType<IEndRedirectorModeModules>() : nullptr;
    // A module can only refuse: if it agrees, or there is none, the lock still decides.
    if (module && !module->RedirectorActivated(_redirectToTab)) return false;
    if (!_lockId.empty()) return GetFeatureUnlockerService()->IsUnlocked(_lockId);
    Log::Warning("_lockId is null, tab will be hide.");
    return false;
}

void GameUpgradeRedirector::OnButtonClick() {
    // Stored first, so that the choice is in place for whatever OnCollectPressed starts.
    selectedTab = _redirectToTab;
    if (const auto screen = Owner()->GetComponentInParent<EndGameCanvasController>())
        screen->OnCollectPressed();
    else
        Log::Warning("_endGameCanvasController is null.");
}

}  // namespace ombrik
