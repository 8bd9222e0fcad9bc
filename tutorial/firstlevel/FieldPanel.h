#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// A canvas in the world at the lower right of the visible battlefield, as large as possible there. Its parent
// can move it.
class FieldPanel : public Component {
    DESCRIBED_CLASS(FieldPanel, Component)

public:
    void LateUpdate() override;

private:
    float _mostWidth = 0.95f, _mostHeight = 0.37f;  // as parts of the view
    float _margin = 0.4f;                           // in units of the world
};

}  // namespace ombrik
