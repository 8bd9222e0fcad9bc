#pragma once

#include <functional>
#include <vector>

#include "common/utility/Singleton.h"
#include "framework/screens/ScreenSystem.h"

namespace ombrik {

class CanvasGroup;
class CanvasScaler;
class PopupSystem;

// The root of the game's own UI: its screens, its popups and the developers' overlay. It comes and goes with
// the main scene, so content has to put it below another object: a root survives scene changes, and a restart
// would keep the old one.
class UIManager : public Singleton<UIManager> {
    DESCRIBED_CLASS(UIManager, Singleton<UIManager>)

public:
    // Shortcuts to the screen system, which has more and tells which screens come and go.
    template <class T>
    Ref<T> GetScreen() const {
        return _screenSystem->GetScreen<T>();
    }
    template <class T>
    bool IsScreenOpened() const {
        return _screenSystem->IsScreenOpened<T>();
    }
    template <class T>
    Ref<T> Open() {
        return _screenSystem->Open<T>();
    }
    Ref<ombrik::ScreenSystem> ScreenSystem() const { return _screenSystem; }
    Ref<ombrik::PopupSystem> PopupSystem() const { return _popupSystem; }

    // Where rewards start to fly that have no place of their own: in pixels, the middle of the screen unless
    // somebody sets it.
    static Vec3 ScreenCenter;

    // Fades all that lies below the popups. At 0 it takes no input.
    void SetCanvasGroupAlpha(float alpha);
    void EnableCheatOverlay(bool enable);  // made when it is first shown
    void ApplyToCanvasScaler(const std::function<void(CanvasScaler&)>& apply) const;

    void OnCreated() override;
    void Update() override;

private:
    Vec2 _screenSize;
    Ref<CanvasGroup> _canvasGroup;
    Ref<ombrik::ScreenSystem> _screenSystem;
    Ref<ombrik::PopupSystem> _popupSystem;
    Ref<SceneObject> _cheatOverlay;
    std::vector<Ref<CanvasScaler>> _canvasScalers;
};

}  // namespace ombrik
