#pragma once

#include "framework/screens/Screen.h"

namespace ombrik {

// The lobby's page of summons: a bar of banners, and the page of the chosen one.
class GachaScreen : public Screen {
    DESCRIBED_CLASS(GachaScreen, Screen)
};

}  // namespace ombrik
