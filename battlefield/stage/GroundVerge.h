#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Scenery in front of those who fight. It lies as much lower as the camera draws them lower.
class GroundVerge : public Component {
    DESCRIBED_CLASS(GroundVerge, Component)

public:
    void OnCreated() override;
    void LateUpdate() override;

private:
    float _height = 0;  // without a fight
};

}  // namespace ombrik
