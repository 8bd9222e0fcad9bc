#pragma once

#include "framework/screens/Screen.h"

namespace ombrik {

// The page of one banner.
class SummonScreen : public Screen {
    DESCRIBED_CLASS(SummonScreen, Screen)
};

}  // namespace ombrik
