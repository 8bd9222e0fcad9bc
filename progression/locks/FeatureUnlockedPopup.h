#pragma once

#include <functional>

#include "framework/popups/Popup.h"

namespace ombrik {

class CanvasGroup;
class Image;
class Sprite;
class Text;

// Presents a feature that has just been unlocked: its picture flies to the feature's button.
class FeatureUnlockedPopup : public Popup {
    DESCRIBED_CLASS(FeatureUnlockedPopup, Popup)

public:
    // Ends when the picture has arrived and the popup is closed. Without a sprite the picture is that of `target`.
    Task<> Activate(std::string text, Ref<Image> target, std::function<void()> onComplete,
                    Ref<Sprite> sprite = nullptr);

private:
    Ref<Text> _text;
    Ref<Image> _image;
    Ref<CanvasGroup> _backgroundImage;
    float _jumpHeight = 200;
    float _jumpDuration = 1;
    float _jumpDelayBase = 1;
};

}  // namespace ombrik
