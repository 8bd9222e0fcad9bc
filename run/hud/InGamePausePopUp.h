#pragma once

#include "framework/views/BaseView.h"

namespace ombrik {

class Text;

// Pauses the run until the player continues or gives up.
class InGamePausePopUp : public BasePopUp {
    DESCRIBED_CLASS(InGamePausePopUp, BasePopUp)

public:
    void Show(std::shared_ptr<IViewData> data, const Action& onShowStarted = {},
              const Action& onShowCompleted = {}) override;
    void Hide(const Action& onHideStarted = {}, const Action& onHideCompleted = {}) override;

    void OnOkClicked();
    void OnSettingsClicked();  // the settings replace this popup
    void OnEndRunClicked();
    void OnEndRunCancelled();
    void OnEndRunConfirmed();

private:
    static Task<> EndRun();

    Ref<SceneObject> _pausePanel;
    Ref<SceneObject> _confirmationPanel;
    Ref<Text> _question;
};

// The button of the battle screen that opens it.
class PauseButton : public Component {
    DESCRIBED_CLASS(PauseButton, Component)

public:
    void Pause();

private:
    static Task<> Open(Ref<PauseButton> self);

    bool _isOpening = false;
};

}  // namespace ombrik
