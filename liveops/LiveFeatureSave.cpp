/*
 * Describes the save classes, with LiveFeatureSaves as a listed field.
 */
#include "liveops/LiveFeatureSave.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(LiveFeatureSave)
DESCRIBE(LiveOpsSave, LiveFeatureSaves)

}  // namespace ombrik
