/*
 * Ties a module to its current window and keeps the visibility flag in the module, so that it
 * outlives each window.
 */
#include "debug/menu/ACheatModule.h"

#include "debug/menu/Window.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ACheatModule)

Color ACheatModule::BackgroundColor() const { return {1, 0.951996f, 0.7688679f, 1}; }

void ACheatModule::Initialize(Cheat::Window& window, const Ref<ModeManager>& modeManager) {
    _window = &window;
    _modeManager = modeManager;
    window.Owner()->SetActive(_showReason);
    InitializeModule(window);
}

void ACheatModule::SetIsShowable(bool isShown) {
    if (isShown == _showReason) return;
    _showReason = isShown;
    // Without a window only the flag changes; Initialize applies it to the next one.
    if (_window) _window->Owner()->SetActive(isShown);
}

}  // namespace ombrik
