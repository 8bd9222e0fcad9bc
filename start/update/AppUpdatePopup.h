#pragma once

#include <functional>
#include <string>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "start/update/GameVersionConfig.h"

namespace ombrik {

class Button;
class CanvasGroup;

// Asks the player to update the game. Shown during the start-up, when there are no other popups yet.
class AppUpdatePopup : public Component {
    DESCRIBED_CLASS(AppUpdatePopup, Component)

public:
    void Open(UpdateRequestType updateRequestType);  // a forced update cannot be closed
    // Destroys the popup after its way out, and calls `onCompleted` just before.
    void Close(std::function<void()> onCompleted = nullptr);
    Event<> ButtonOkClicked;
    Event<> ButtonCancelClicked;

    const std::string& StorePage() const { return _storePage; }

    void OnCreated() override;

private:
    Ref<Button> _okButton;
    Ref<Button> _closeButton;
    Ref<SceneObject> _graphics;
    Ref<CanvasGroup> _canvasGroup;
    std::string _storePage;  // where the new version is
};

}  // namespace ombrik
