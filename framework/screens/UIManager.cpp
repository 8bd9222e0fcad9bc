/*
 * Holds the UI's screen system, popup system and canvas scalers together, and keeps track of the
 * display's size. The object survives scene changes only when it is the singleton's instance and
 * has no parent.
 */
#include "framework/screens/UIManager.h"

#include "framework/popups/PopupSystem.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/CanvasScaler.h"

namespace ombrik {

DESCRIBE(UIManager, _canvasGroup, _screenSystem, _popupSystem, _canvasScalers)

Vec3 UIManager::ScreenCenter;

void UIManager::OnCreated() {
    _screenSize = Display::Size();
    ScreenCenter = _screenSize * 0.5f;
    Singleton::OnCreated();
    if (IsInstance() && !Owner()->Parent()) Owner()->SurviveSceneChanges();
}

void UIManager::Update() {
    // A ScreenCenter set from outside lasts until the display's size changes, which puts it back
    // to the middle.
    if (_screenSize == Display::Size()) return;
    _screenSize = Display::Size();
    ScreenCenter = _screenSize * 0.5f;
}

void UIManager::SetCanvasGroupAlpha(float alpha) {
    _canvasGroup->SetAlpha(alpha);
    _canvasGroup->SetInteractable(alpha > 0);
}

void UIManager::EnableCheatOverlay(bool enable) {
    // Loaded once and then only switched; disabling an overlay that was never shown loads nothing.
    if (enable && !_cheatOverlay) _cheatOverlay = Instantiate(Assets::Load<SceneObject>("debug/Overlay"));
    if (_cheatOverlay) _cheatOverlay->SetActive(enable);
}

void UIManager::ApplyToCanvasScaler(const std::function<void(CanvasScaler&)>& apply) const {
    for (const Ref<CanvasScaler>& scaler : _canvasScalers) apply(*scaler);
}

}  // namespace ombrik
