#include "framework/screens/MainMenuScreen.h"

#include "framework/screens/UIManager.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(MainMenuScreen, (_screenSystem, Optional))

Ref<MainMenuScreen> GetMainMenuScreen() {
    const auto manager = UIManager::Instance();
    return manager ? manager->GetScreen<MainMenuScreen>() : nullptr;
}

}  // namespace ombrik
