#include "framework/screens/MainMenuScreen.h"

#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MainMenuScreen, (_screenSystem, Optional), (_tabsController, Optional))

Ref<MainMenuScreen> GetMainMenuScreen() {
    const auto manager = UIManager::Instance();
    return manager ? manager->ScreenSystem()->TryGetScreen<MainMenuScreen>() : nullptr;
}

Ref<MainMenuScreen> GetOpenMainMenu() {
    const auto manager = UIManager::Instance();
    return manager && manager->IsScreenOpened<MainMenuScreen>() ? GetMainMenuScreen() : nullptr;
}

}  // namespace ombrik
