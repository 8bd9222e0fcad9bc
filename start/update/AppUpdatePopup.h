#pragma once

#include <functional>
#include <string>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"
#include "start/update/GameVersionConfig.h"

namespace ombrik {

class Button;
class CanvasGroup;

// Asks the player to update the game. It is shown during the start, when the popup system doesn't exist yet.
class AppUpdatePopup : public Component {
    DESCRIBED_CLASS(AppUpdatePopup, Component)

public:
    void Open(UpdateRequestType updateRequestType);  // a forced update cannot be closed
    // Plays the closing animation, calls `onCompleted`, and destroys the popup.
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
    std::string _storePage;  // the address of the new version
};

}  // namespace ombrik
