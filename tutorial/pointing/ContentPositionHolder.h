#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class RectTransform;

// Keeps an element where it is, whatever else moves it.
class ContentPositionHolder : public Component {
    DESCRIBED_CLASS(ContentPositionHolder, Component)

public:
    void LateUpdate() override;

private:
    Ref<RectTransform> t;
    Vec2 pos;
};

}  // namespace ombrik
