/*
 * Registers the marker component GlassPane, without any described fields.
 */
#include "board/input/GlassPane.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GlassPane)

}  // namespace ombrik
