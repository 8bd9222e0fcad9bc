#pragma once

#include "framework/popups/Popup.h"

namespace ombrik {

class Image;
class Sprite;

// Announces a mini-boss, for a moment.
class MiniBossSpottedCanvasController : public Popup {
    DESCRIBED_CLASS(MiniBossSpottedCanvasController, Popup)

public:
    void Initialize(const Ref<Sprite>& head);
    void PlayFeedback() { _feedbackPlayer->SetActive(true); }

    void OnFirstFrame() override;

private:
    Routine CloseLater();

    Ref<Image> _headImage;
    Ref<SceneObject> _feedbackPlayer;  // plays when it is switched on
    float _hideDelay = 3;
};

}  // namespace ombrik
