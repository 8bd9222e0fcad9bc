/*
 * Describes Mask, which has no members that content could set.
 */
#include "platform/ui/Mask.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Mask)

}  // namespace ombrik
