#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// Marks a button that leads out of something, such as a popup: the Escape key, which stands for a phone's way back, taps the
// front-most of them that a finger could reach.
class BackKey : public Component {
    DESCRIBED_CLASS(BackKey, Component)
};

}  // namespace ombrik
