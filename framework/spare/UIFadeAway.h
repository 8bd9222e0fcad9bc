#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Image;

// Lets an image dissolve, and hides its object then.
class UIFadeAway : public Component {
    DESCRIBED_CLASS(UIFadeAway, Component)

public:
    void FadeAway();

private:
    Ref<Image> image;
    float fadeRate = 1;  // parts of the image a second
};

}  // namespace ombrik
