#pragma once

#include <functional>

#include "framework/popups/Popup.h"

namespace ombrik {

class CanvasGroup;
class Image;
class Sprite;
class Text;

// Presents a feature that has just opened: its picture flies to the button that leads to it.
class FeatureUnlockedPopup : public Popup {
    DESCRIBED_CLASS(FeatureUnlockedPopup, Popup)

public:
    // Done when it has arrived and the popup is closed. Without a sprite the picture is that of the target.
    Task<> Activate(std::string text, Ref<Image> target, std::function<void()> onComplete,
                    Ref<Sprite> sprite = nullptr);

private:
    Ref<Text> _text;
    Ref<Image> _image;
    Ref<CanvasGroup> _backgroundImage;
    float _jumpHeight = 200;
    float _jumpDuration = 0.8f;
    float _jumpDelayBase = 1;
};

}  // namespace ombrik
