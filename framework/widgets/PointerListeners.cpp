/*
 * Describes both listeners; of their members only Clickable's event is named.
 */
#include "framework/widgets/PointerListeners.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Clickable, Clicked)
DESCRIBE(UIDragListener)

}  // namespace ombrik
