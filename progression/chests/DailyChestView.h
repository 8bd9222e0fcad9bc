#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

// The chests of the day, on the lobby's home.
class DailyChestView : public Component {
    DESCRIBED_CLASS(DailyChestView, Component)

public:
    void Initialize();  // it isn't seen without the feature
};

}  // namespace ombrik
