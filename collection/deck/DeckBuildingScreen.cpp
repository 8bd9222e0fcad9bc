#include "collection/deck/DeckBuildingScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(DeckBuildingScreen)

}  // namespace ombrik
