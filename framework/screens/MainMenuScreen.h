#pragma once

#include "framework/screens/ScreenSystem.h"
#include "framework/tabs/TabsController.h"

namespace ombrik {

class AudioSource;

// The lobby. Its own screens are those of a nested system.
class MainMenuScreen : public Screen {
    DESCRIBED_CLASS(MainMenuScreen, Screen)

public:
    Ref<ombrik::ScreenSystem> ScreenSystem() const { return _screenSystem; }
    Ref<ombrik::TabsController> TabsController() const { return _tabsController; }
    TabId CurrentTab() const { return _tabsController ? _tabsController->CurrentId() : TabId::Root; }
    bool IsTabUnlocked(TabId tab) const { return _tabsController->IsTabUnlocked(tab); }
    // Opens it as if it were tapped; `force` passes its lock.
    void SimulateClickOnTab(TabId tab, bool force) { _tabsController->AccessTab(tab, force); }
    void InitializeSubScreens() { _screenSystem->InitializeAllScreens(); }

    void OnFirstFrame() override;

private:
    void TabClicked(TabId);

    Ref<AudioSource> tabChangeSource;  // may be null
    Ref<ombrik::ScreenSystem> _screenSystem;
    Ref<ombrik::TabsController> _tabsController;
};

// Null when there is no lobby.
Ref<MainMenuScreen> GetMainMenuScreen();
// Null also while the lobby isn't the open screen.
Ref<MainMenuScreen> GetOpenMainMenu();

// The lobby's own screen of that class.
template <class T>
Ref<T> GetMainMenuSubScreen() {
    const auto menu = GetMainMenuScreen();
    return menu && menu->ScreenSystem() ? menu->ScreenSystem()->template GetScreen<T>() : nullptr;
}

}  // namespace ombrik
