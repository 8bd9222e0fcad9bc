/*
 * Describes the overlay field that the interaction blocker switches.
 */
#include "tutorial/TutorialUISystem.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TutorialUISystem, _interactionBlockerOverlay)

}  // namespace ombrik
