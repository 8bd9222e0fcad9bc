/*
 * Registers the description of GemGearsController, which names no fields.
 */
#include "framework/widgets/GemGearsController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GemGearsController)

}  // namespace ombrik
