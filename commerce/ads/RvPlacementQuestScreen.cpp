/*
 * Registers the component's description, which lists no fields or methods.
 */
#include "commerce/ads/RvPlacementQuestScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RvPlacementQuestScreen)

}  // namespace ombrik
