#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// How merging looks on one sort of gear.
class GearMergeSettings : public Component {
    DESCRIBED_CLASS(GearMergeSettings, Component)

public:
    float IconGridSpacingPercentage = 0.75f;  // of an icon's width
    float IconScaleMultiplier = 1;
};

}  // namespace ombrik
