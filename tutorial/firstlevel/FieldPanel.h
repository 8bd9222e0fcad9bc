#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// A canvas in the world that stands at the lower right of what is seen of the battlefield, as large as that
// allows. Its parent shifts it.
class FieldPanel : public Component {
    DESCRIBED_CLASS(FieldPanel, Component)

public:
    void LateUpdate() override;

private:
    float _mostWidth = 0.95f, _mostHeight = 0.37f;  // parts of the picture
    float _margin = 0.4f;                           // units
};

}  // namespace ombrik
