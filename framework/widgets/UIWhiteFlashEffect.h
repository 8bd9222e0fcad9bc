#pragma once

#include <string>

#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class Material;

// Lets an image flash white. Others that share its material stay as they are.
class UIWhiteFlashEffect : public Component {
    DESCRIBED_CLASS(UIWhiteFlashEffect, Component)

public:
    void TriggerWhiteFlash();  // ends a flash that is still running

    void OnCreated() override;

private:
    Ref<Image> targetGraphic;
    float flashDuration = 0.3f;
    std::string shaderProperty = "_WhiteOverlayAmount";
    Ref<Material> runtimeMaterial;
    Tween currentTween;
};

}  // namespace ombrik
