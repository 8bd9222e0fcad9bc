#pragma once

#include "framework/screens/Screen.h"

namespace ombrik {

// The lobby's page of gears: the deck, and below it what else the player owns.
class DeckBuildingScreen : public Screen {
    DESCRIBED_CLASS(DeckBuildingScreen, Screen)
};

}  // namespace ombrik
