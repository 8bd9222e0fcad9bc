/*
 * Plays a sound when a tab is clicked, and offers global access to the lobby screen through the
 * UIManager. Both lookups give null instead of failing when there is no manager.
 */
#include "framework/screens/MainMenuScreen.h"

#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(MainMenuScreen, (tabChangeSource, Optional), (_screenSystem, Optional), (_tabsController, Optional))

void MainMenuScreen::OnFirstFrame() {
    if (_tabsController) _tabsController->onTabClicked.Add(this, &MainMenuScreen::TabClicked);
}

void MainMenuScreen::TabClicked(TabId) {
    if (tabChangeSource) tabChangeSource->Play();
}

Ref<MainMenuScreen> GetMainMenuScreen() {
    const auto manager = UIManager::Instance();
    return manager ? manager->ScreenSystem()->TryGetScreen<MainMenuScreen>() : nullptr;
}

Ref<MainMenuScreen> GetOpenMainMenu() {
    const auto manager = UIManager::Instance();
    // The open state is checked separately, because GetMainMenuScreen finds a closed lobby as
    // well.
    return manager && manager->IsScreenOpened<MainMenuScreen>() ? GetMainMenuScreen() : nullptr;
}

}  // namespace ombrik
