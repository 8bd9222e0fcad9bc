#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
class ParalaxManager;

// The root of a backdrop.
class EnvironmentThemeView : public Component {
    DESCRIBED_CLASS(EnvironmentThemeView, Component)

public:
    void SetCamera(const Ref<Camera>& camera);  // its layers follow this camera

private:
    Ref<ParalaxManager> paralaxManager;
};

}  // namespace ombrik
