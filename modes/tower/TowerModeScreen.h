#pragma once

#include <functional>

#include "framework/screens/Screen.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// The page of the tower.
class TowerModeScreen : public Screen {
    DESCRIBED_CLASS(TowerModeScreen, Screen)

public:
    // The way up to the last chest; `onComplete` follows at its end.
    Tween ScrollEverything(const std::function<void()>& onComplete) { return onComplete(), Tween(); }
};

}  // namespace ombrik
