/*
 * Describes the _assets member of both registries to the reflection layer.
 */
#include "framework/Registries.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(PopupRegistry, _assets)
DESCRIBE(ScreenRegistry, _assets)

}  // namespace ombrik
