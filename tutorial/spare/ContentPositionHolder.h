#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class RectTransform;

// Keeps an element at its place, even if other code moves it.
class ContentPositionHolder : public Component {
    DESCRIBED_CLASS(ContentPositionHolder, Component)

public:
    void LateUpdate() override;

private:
    Ref<RectTransform> t;
    Vec2 pos;
};

}  // namespace ombrik
