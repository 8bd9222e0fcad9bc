#pragma once

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

// An element of the screen that lies over the battlefield. What players want to see there keeps clear of it.
class FieldCover : public Component {
    DESCRIBED_CLASS(FieldCover, Component)

public:
    // How far down an area of the screen has to move until it lies below all of them that are in its way, in pixels.
    static float WayBelow(Rect area);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Rect Area() const;

    float _label = 0;  // so much of it hangs below its rectangle
};

}  // namespace ombrik
