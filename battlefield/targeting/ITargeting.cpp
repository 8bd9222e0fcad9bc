/*
 * Describes the base of the targeting nodes, which has no fields.
 */
#include "battlefield/targeting/ITargeting.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ITargeting)

}  // namespace ombrik
