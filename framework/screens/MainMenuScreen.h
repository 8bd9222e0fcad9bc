#pragma once

#include "framework/screens/ScreenSystem.h"

namespace ombrik {

// The lobby. Its own screens are those of a nested system.
class MainMenuScreen : public Screen {
    DESCRIBED_CLASS(MainMenuScreen, Screen)

public:
    Ref<ombrik::ScreenSystem> ScreenSystem() const { return _screenSystem; }
    void InitializeSubScreens() { _screenSystem->InitializeAllScreens(); }

private:
    Ref<ombrik::ScreenSystem> _screenSystem;
};

// Null while there is no lobby.
Ref<MainMenuScreen> GetMainMenuScreen();

// The lobby's own screen of that class.
template <class T>
Ref<T> GetMainMenuSubScreen() {
    const auto menu = GetMainMenuScreen();
    return menu && menu->ScreenSystem() ? menu->ScreenSystem()->template GetScreen<T>() : nullptr;
}

}  // namespace ombrik
